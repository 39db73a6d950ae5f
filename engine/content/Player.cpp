#include "engine/content/Player.h"

#include "engine/base/Log.h"
#include "engine/content/Asset.h"
#include "engine/input/Handlers.h"
#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"
#include "engine/object/World.h"

namespace engine {

namespace {
std::string_view PlainName(std::string_view name) {
    while (name.ends_with("(Clone)")) name.remove_suffix(7);
    return name;
}
bool Named(const SceneObject& object, std::string_view name) {
    return object.Name() == name || PlainName(object.Name()) == name;
}

std::vector<SceneObject*> Roots() {
    World& world = World::Inst();
    std::vector<SceneObject*> roots = world.scene.Roots();
    roots.insert(roots.end(), world.kept.Roots().begin(), world.kept.Roots().end());
    return roots;
}

SceneObject* FindBelow(const std::vector<SceneObject*>& tree, std::string_view path, bool hiddenToo) {
    const auto first = path.substr(0, path.find('/'));
    const auto rest = path.substr(std::min(path.size(), first.size() + 1));
    for (size_t i = tree.size(); i-- > 0;) {
        if (!Named(*tree[i], first)) continue;
        if (rest.empty()) return tree[i];
        auto below = tree[i]->Tree(hiddenToo);
        below.erase(below.begin());
        if (SceneObject* found = FindBelow(below, rest, hiddenToo)) return found;
    }
    return nullptr;
}

struct Found {
    Component* component = nullptr;
    const Setting* setting = nullptr;
};
Found FindSetting(SceneObject* object, std::string_view name) {
    if (object)
        for (SceneObject* one : object->Tree())
            for (Component* component : one->Components())
                if (const Setting* setting = component->Class().FindSetting(name)) return {component, setting};
    return {};
}

template <class Handler, class Call> bool Deliver(SceneObject* object, Call call) {
    for (; object; object = object->Parent()) {
        std::vector<Ref<Component>> handlers;
        for (Component* component : object->Components())
            if (As<Handler>(component) && component->ActiveAndEnabled()) handlers.emplace_back(component);
        for (auto& handler : handlers) {
            try {
                if (handler) call(*As<Handler>(handler.get()));
            } catch (...) { LogException("a tap on " + object->Name()); }
        }
        if (!handlers.empty()) return true;
    }
    return false;
}
} // namespace

SceneObject* Player::Find(std::string_view path, bool hiddenToo) const {
    std::vector<SceneObject*> all;
    for (SceneObject* root : Roots()) {
        auto tree = root->Tree(hiddenToo);
        all.insert(all.end(), tree.begin(), tree.end());
    }
    return FindBelow(all, path, hiddenToo);
}

bool Player::Tap(std::string_view path) const {
    Ref<SceneObject> object = Find(path);
    if (!object) return false;
    PointerEvent event;
    event.under = object;
    event.down = true;
    bool heard = Deliver<PressHandler>(object.get(), [&](PressHandler& one) { one.OnPointerDown(event); });
    event.down = false;
    if (object) heard |= Deliver<PressHandler>(object.get(), [&](PressHandler& one) { one.OnPointerUp(event); });
    if (object && !event.clickCancelled)
        heard |= Deliver<ClickHandler>(object.get(), [&](ClickHandler& one) { one.OnPointerClick(event); });
    return heard;
}

Value Player::Get(std::string_view path, std::string_view setting) const {
    auto [component, found] = FindSetting(Find(path), setting);
    return found ? found->type->get(found->at(*component)) : Value();
}
bool Player::Set(std::string_view path, std::string_view setting, const Value& value) const {
    auto [component, found] = FindSetting(Find(path), setting);
    if (!found) return false;
    found->type->set(found->at(*component), value);
    component->OnSettings();
    return true;
}

std::string Player::Text(std::string_view path) const {
    Value text = Get(path, "text");
    return text ? text.To<std::string>() : "";
}
std::string Player::Sprite(std::string_view path) const {
    Value sprite = Get(path, "sprite");
    return sprite ? sprite.To<Asset*>()->name : "";
}
float Player::Fill(std::string_view path) const {
    Value fill = Get(path, "fill");
    return fill ? fill.To<float>() : 0;
}
bool Player::On(std::string_view path) const {
    Value on = Get(path, "on");
    return on && on.To<bool>();
}

std::vector<std::string> Player::All(std::string_view className) const {
    std::vector<std::string> names;
    for (SceneObject* root : Roots())
        for (SceneObject* object : root->Tree(false))
            if (object->Get(className)) names.emplace_back(PlainName(object->Name()));
    return names;
}

} // namespace engine
