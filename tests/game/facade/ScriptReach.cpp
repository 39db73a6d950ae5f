#include "tests/game/facade/ScriptReach.h"

#include "engine/base/Strings.h"
#include "engine/object/Class.h"
#include "engine/object/SceneBook.h"
#include "engine/object/Secrets.h"
#include "engine/script/Hook.h"

using engine::Object, engine::Type, engine::Value;

static constexpr const char* Notify = "Tol::Notify";

ScriptReach::ScriptReach() {
    engine::hook::Replace(Notify, [known = known_](const std::shared_ptr<engine::hook::Call>& call) {
        known->Tell(std::span(call->args).subspan(1), "a notification");
        call->ownBody = true;
        return Value();
    });
}
ScriptReach::~ScriptReach() { engine::hook::Restore(Notify); }

void ScriptReach::Look() {
    known_->objects.clear();
    known_->records.clear();
    for (const engine::ClassInfo* info : engine::AllClasses()) // "Tol.inst()"
        for (auto& method : info->methods)
            if (method.callStatic && !method.arguments && engine::EqualNoCase(method.name, "inst"))
                known_->Read(method.callStatic({}), info->name + ".inst()");
    for (auto* scene : {&engine::SceneBook::Inst().scene, &engine::SceneBook::Inst().kept})
        for (auto* root : scene->Roots())
            for (auto* object : root->Tree())
                for (auto* component : object->Components()) known_->Read(*component, component->Class().name);
}

std::string ScriptReach::Find(const std::string& text) const {
    for (auto& [value, way] : known_->found)
        if (value.find(text) != value.npos) return way;
    return "";
}

void ScriptReach::Known::Read(Object& object, const std::string& way) {
    if (!objects.insert(&object).second) return;
    auto* component = dynamic_cast<engine::Component*>(&object);
    const engine::ClassInfo* info = component ? &component->Class() : engine::FindClass(typeid(object));
    for (auto* at = info; at; at = at->base)
        for (auto* members : {&at->settings, &at->kept})
            for (auto& member : *members) {
                auto* secret = engine::FindMemberMark<engine::Secret>(*info, member.name);
                if (!secret || !secret->now(object))
                    Read(*member.type, member.at(object), way + "." + std::string(member.name), object.InstanceId());
            }
}

void ScriptReach::Known::Read(const Value& value, const std::string& way) {
    switch (value.GetKind()) {
    case Value::Int: found.emplace(std::to_string(value.To<int64_t>()), way); break;
    case Value::Text: found.emplace(value.To<std::string>(), way); break;
    case Value::Object:
        if (auto* object = value.To<Object*>()) Read(*object, way);
        break;
    case Value::ListKind:
        for (auto& one : value.AsList()) Read(one, way + "[]");
        break;
    case Value::SharedKind: {
        auto& shared = *value.AsShared();
        const Type* type = engine::FindType(*shared.type);
        if (type && type->actual) type = type->actual(shared.what.get());
        if (type && (type->kind == Type::Record || type->element) && records.insert(shared.what.get()).second)
            Read(*type, shared.what.get(), way, 0);
        break;
    }
    default: break;
    }
}

void ScriptReach::Known::Tell(std::span<const Value> told, const std::string& way) {
    records.clear();
    for (const Value& argument : told) Read(argument, way);
}

void ScriptReach::Known::Hear(const Type& actions, void* at, const std::string& way, int owner) {
    if (!heard.emplace(owner, at).second) return;
    Value::Function hear = [known = weak_from_this(), way](std::span<const Value> told) {
        if (auto it = known.lock()) it->Tell(told, way + "()");
        return Value();
    };
    const size_t count = actions.count(at);
    actions.resize(at, count + 1);
    actions.element->set(actions.item(at, count), hear);
}

void ScriptReach::Known::Read(const Type& type, void* at, const std::string& way, int owner) {
    switch (type.kind) {
    case Type::Record:
        if (type.members.size() == 1 && type.members[0].name == "actions")
            return Hear(*type.members[0].type, at, way, owner);
        for (auto& member : type.members)
            Read(*member.type, member.at(at), way + "." + std::string(member.name), owner);
        break;
    case Type::List:
    case Type::Optional:
        for (size_t i = 0; i < type.count(at); ++i) Read(*type.element, type.item(at, i), way + "[]", owner);
        break;
    case Type::Map:
        for (const Value& key : type.keys(at).AsList()) {
            Read(key, way + "[key]");
            Read(*type.element, type.find(at, key, false), way + "[]", owner);
        }
        break;
    default: Read(type.get(at), way); break;
    }
}
