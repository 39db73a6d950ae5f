#include "engine/object/Copier.h"

#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/object/Type.h"

namespace engine {

Object* Copier::Twin(Object* object) { return object ? object->copy_ : nullptr; }

void Copier::Relink(const Type& type, void* value) {
    switch (type.kind) {
    case Type::Reference:
        if (Object* twin = Twin(type.target(value))) type.point(value, twin);
        break;
    case Type::List:
        for (size_t i = 0, n = type.count(value); i < n; ++i) Relink(*type.element, type.item(value, i));
        break;
    case Type::Record:
        for (auto& member : type.members)
            if (member.type->linked) Relink(*member.type, member.at(value));
        break;
    case Type::Map: {
        const Value keys = type.keys(value);
        for (auto& key : keys.AsList()) Relink(*type.element, type.find(value, key, false));
        break;
    }
    default: break;
    }
}

void Copier::CopySettings(const Component& from, Component& to) {
    to.enabled_ = from.enabled_;
    for (const ClassInfo* info = &from.Class(); info; info = info->base)
        for (const Setting& setting : info->settings) {
            void* target = setting.at(to);
            const void* source = setting.at(const_cast<Component&>(from));
            if (setting.type->plain)
                std::memcpy(target, source, setting.type->size);
            else
                setting.type->assign(target, source);
            if (setting.type->linked) Relink(*setting.type, target);
        }
}

SceneObject& Copier::Copy(const SceneObject& source) {
    // First copy the whole tree, so that references find their twins, then the settings.
    auto sources = source.Tree();
    std::vector<std::pair<Component*, Component*>> pairs;
    for (SceneObject* from : sources) {
        SceneObject& to = SceneObject::MakeDetached(from->name_, from->Rect());
        to.layer_ = from->layer_;
        to.active_ = from->active_;
        from->copy_ = &to;
        from->transform_->copy_ = to.transform_;
        to.transform_->CopyPlace(*from->transform_);
        if (from != &source) {
            auto* parent = static_cast<SceneObject*>(from->Parent()->copy_);
            to.transform_->parent_ = parent->transform_;
            parent->transform_->children_.push_back(to.transform_);
        }
        for (size_t i = 1; i < from->components_.size(); ++i) {
            Component* one = from->components_[i];
            Component& copy = to.Attach(one->Class());
            one->copy_ = &copy;
            pairs.emplace_back(one, &copy);
        }
    }
    for (auto& [from, to] : pairs) CopySettings(*from, *to);
    auto* copy = static_cast<SceneObject*>(source.copy_);
    for (SceneObject* from : sources) {
        from->copy_ = from->transform_->copy_ = nullptr;
        for (Component* one : from->components_) one->copy_ = nullptr;
    }
    copy->name_ += "(Clone)";
    return *copy;
}

SceneObject& SceneObject::Copy(SceneObject* parent) const {
    if (parent) Checked(Ref<SceneObject>(parent).get());
    SceneObject& copy = Copier::Copy(*this);
    copy.transform_->SetParent(parent ? parent->transform_ : nullptr, false);
    return copy;
}
SceneObject& SceneObject::CopyAt(Vector3 position, Quaternion rotation, SceneObject* parent) const {
    if (parent) Checked(Ref<SceneObject>(parent).get());
    SceneObject& copy = Copier::Copy(*this);
    copy.transform_->SetLocalPosition(position);
    copy.transform_->SetLocalRotation(rotation);
    copy.transform_->SetParent(parent ? parent->transform_ : nullptr, true);
    return copy;
}

} // namespace engine
