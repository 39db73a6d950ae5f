#include "game/devtools/Gallery.h"

#include "engine/content/Assets.h"
#include "engine/input/EventTrigger.h"
#include "engine/object/Game.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/text/RichText.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"

using namespace engine;

CLASS(Gallery, Base<Component>);

static constexpr std::pair<const char*, const char*> moves[] = {
    {"Rest", "idle1"}, {"Run", "run1"}, {"Make ready", "ready"}, {"Cheer", "idlewin1"}, {"Tire", "weak1"}};

template <class T> T& Gallery::Find(std::string_view name) const {
    SceneObject* object = Owner().FindInTree(name);
    T* found = object ? object->Get<T>() : nullptr;
    return found ? *found : throw std::runtime_error(Format("the gallery has no \"{0}\"", name));
}

void Gallery::Say(const std::string& news) const { Find<TextGraphic>("news").SetText(news); }

void Gallery::Start() {
    HOOK(this);
    for (Button* button : Owner().GetAllInChildren<Button>(true)) SetUpButton(*button);
    SetUpStage();
    SetUpControls();
}

void Gallery::SetUpStage() {
    hero_ = &Find<FigureRenderer>("hero");
    auto& name = Find<InputField>("player");
    auto call = [this](const std::string& typed) { Find<TextGraphic>("called").SetText(WithoutMarkup(typed)); };
    name.onChanged.Add({this, call});
    call(name.text);

    for (const char* place : {"day", "hall", "night"}) {
        auto turn = [this, place](bool on) {
            Owner().FindInTree(place)->SetActive(on);
            if (on) Say(Format("The stage moves: {0}.", place));
        };
        Find<Toggle>(Format("to_{0}", place)).onChanged.Add({this, turn});
    }
}

void Gallery::SetUpControls() {
    auto& dropdown = Find<Dropdown>("move");
    std::vector<std::string> options;
    for (auto& [label, animation] : moves) options.emplace_back(label);
    dropdown.SetOptions(options);
    move_ = moves[0].second;
    dropdown.onChanged.Add({this, [this](int chosen) {
                                move_ = moves[chosen].second;
                                hero_->GetTracks().Set(0, move_, true);
                                Say(Format("{0} it is.", moves[chosen].first));
                            }});

    auto& speed = Find<Slider>("speed");
    auto set = [this](float value) {
        hero_->GetTracks().speed = value;
        Find<TextGraphic>("rate").SetText(Format("{0:0.0} x", value));
    };
    speed.onChanged.Add({this, set});
    set(speed.value);

    Find<Toggle>("grey").onChanged.Add({this, [this](bool on) {
                                            hero_->materials.clear();
                                            if (on) hero_->materials.push_back(Assets::Load<Material>("grey"));
                                        }});
    Find<Toggle>("glow").onChanged.Add({this, [this](bool on) { Find<ParticleSystem>("sparks").emitting = on; }});
}

void Gallery::Play(const char* animation) {
    hero_->GetTracks().Set(0, animation, false);
    hero_->GetTracks().Add(0, move_, true);
}

// A pressed button is darker. What it does depends on where it is.
void Gallery::SetUpButton(Button& button) {
    SceneObject& object = button.Owner();
    SceneObject* icon = object.Find("icon");
    if (Image* image = object.Get<Image>() ? object.Get<Image>() : icon ? icon->Get<Image>() : nullptr) {
        auto& trigger = object.GetOrAdd<EventTrigger>();
        auto shade = [image = Ref<Image>(image)](float light) {
            return [image, light](PointerEvent&) { image->SetColor({light, light, light, 1}); };
        };
        trigger.Add(PointerKind::Down, shade(0.85f));
        trigger.Add(PointerKind::Up, shade(1));
    }
    const auto shows = [this](const char* animation, const char* news) {
        return [=, this] {
            Play(animation);
            Say(news);
        };
    };
    const std::string& name = object.Name();
    if (name == "back") {
        button.onClick.Add({this, [] { Game::Quit(); }});
    } else if (name == "attack") {
        button.onClick.Add({this, shows("atk1", "A critical hit!")});
    } else if (name == "defend") {
        button.onClick.Add({this, shows("block1", "Nothing gets through.")});
    } else if (SceneObject* chosen = object.Find("chosen")) { // a row of the list
        button.onClick.Add({this, [this, &object, chosen] {
                                for (Button* other : object.Parent()->GetAllInChildren<Button>())
                                    if (SceneObject* mark = other->Owner().Find("chosen"))
                                        mark->SetActive(mark == chosen);
                                Say(Format("Chosen: {0}", object.Find("title")->Get<TextGraphic>()->text));
                            }});
    } else if (SceneObject* label = object.Find("name")) { // a menu item
        button.onClick.Add({this, [this, label] { Say(Format("To: {0}", label->Get<TextGraphic>()->text)); }});
    }
}
