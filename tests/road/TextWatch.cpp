#include "tests/road/TextWatch.h"

#include "engine/picture/Display.h"
#include "engine/text/Characters.h"
#include "engine/text/TextGraphic.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Mask.h"
#include "engine/ui/widgets/InputField.h"
#include "game/ui/stack/GUIScreen.h"
#include "game/ui/widgets/ButtonStates.h"

using engine::TextGraphic;

static bool IsSeen(const TextGraphic& text) {
    if (!text.ActiveAndEnabled() || text.color.a < 0.05f || !text.GetCanvas()) return false;
    for (const SceneObject* at = &text.Owner(); at; at = at->Parent())
        if (auto* group = at->Get<engine::Group>(); group && group->alpha < 0.05f) return false;
    return true;
}

static bool Overflows(const TextGraphic& text) {
    constexpr float slack = 4;
    const Vector2 room = text.Rect().Size();
    if (room.x < 1) return false; // it is placed by a point, and has no edges
    if (text.ellipsis) return false;
    if (!text.wrap) return text.PreferredWidth() > room.x + slack;
    return text.LineCount() > 1 && text.PreferredHeight() > room.y + slack;
}

// English and Korean lines break between words. Chinese and Japanese ones break anywhere, but no punctuation may be on
// the wrong side of a break, and no character alone on the last line.
static const char* BadBreak(const TextGraphic& text) {
    constexpr size_t longestWord = 30; // what is longer is an address or a code, and may be cut anywhere
    if (!text.wrap || text.LineCount() < 2) return nullptr;
    engine::TextLayout layout;
    layout.Set(text.text, {.font = text.font, .size = text.size, .tags = text.rich});
    const auto& characters = layout.Text().characters;
    const auto isInWord = [&](size_t i) {
        if (i >= characters.size()) return false;
        const char32_t code = characters[i].code;
        return (code > ' ' && code < 128) || (code >= 0xac00 && code < 0xd7a4); // Latin or Korean
    };
    const auto isLetter = [&](size_t i) {
        return characters[i].code > ' ' && engine::MayBeginLine(characters[i].code);
    };
    for (auto& line : layout.Break(text.Rect().Size().x)) {
        if (line.first == 0 || characters[line.first - 1].code <= ' ') continue;
        size_t first = line.first, end = line.first;
        while (isInWord(first - 1)) --first;
        while (isInWord(end)) ++end;
        if (first < line.first && line.first < end) {
            if (end - first > longestWord) continue;
            return "breaks a word";
        }
        if (!isLetter(line.first) || !engine::MayEndLine(characters[line.first - 1].code))
            return "parts a sign from its word";
        const bool isLast = line.end == characters.size() || characters[line.end - 1].code == '\n';
        size_t letters = 0;
        for (size_t i = line.first; i < line.end; ++i) letters += isLetter(i);
        if (isLast && letters == 1) return "leaves a character alone";
    }
    return nullptr;
}

static Vector2 Middle(const TextGraphic& text) {
    Vector3 corners[4];
    text.Rect().WorldCorners(corners);
    return engine::Canvas::WorldToScreen(text.Rect(), (corners[0] + corners[2]) * 0.5f);
}

static bool IsOffTheScreen(const TextGraphic& text) {
    const Vector2 middle = Middle(text), screen = engine::Display::Size();
    if (middle.x >= 0 && middle.y >= 0 && middle.x <= screen.x && middle.y <= screen.y) return false;
    for (const SceneObject* at = &text.Owner(); at; at = at->Parent())
        // Lists reach beyond their edges, and icons wait outside for their turn to slide in.
        if (at->Get<engine::Mask>() || engine::Tween::Playing(at->GetTransform())) return false;
    return true;
}

// The screen, the label's parent and the label.
static std::string NameOf(const SceneObject& label) {
    const std::string name = label.Parent()->Name() + "/" + label.Name();
    for (const SceneObject* at = label.Parent()->Parent(); at; at = at->Parent())
        if (at->Get<GUIScreen>()) return at->Name() + "/" + name;
    return name;
}

// Labels that the code fills are named "lbl_". These may be empty at times.
static constexpr std::string_view mayBeBlank[] = {
    // Nothing is open below the bar, or the battle hasn't begun.
    "MenuPanel//lbl_panelTitle", "battlePanel//lbl_wave", "battlePanel//lbl_round", "lbl_speedValue",
    // There is no end, or it isn't known yet.
    "lbl_buff_round", "lbl_openTime", "lbl_downTime",
    // There are fewer than four heroes, or no team was chosen.
    "leftSelf/lbl_role_3", "rightEnemy/lbl_role_21", "rightEnemy/lbl_role_31", "ActiveShowPanel/Card/lbl_teamName",
    // A picture shows it.
    "SplitModelPanel/btn_wait_", "SplitModelPanel/btn_active_",
    // The text of a letter comes from the web.
    "lbl_maildesc",
    // Nothing fills it.
    "HeroPanel/obj_upwig/lbl_addtalent"};

static bool IsForgotten(const TextGraphic& text) {
    const SceneObject& label = text.Owner();
    if (!text.text.empty() || !label.Name().starts_with("lbl_") || label.Parent()->Get<engine::InputField>())
        return false;
    const std::string name = NameOf(label);
    return std::ranges::none_of(mayBeBlank, [&](auto place) { return name.find(place) != name.npos; });
}

static bool HasAPlace(const std::string& text) {
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
        if (std::isdigit(uint8_t(text[at + 1]))) return true;
    return false;
}

// ---- words on buttons that can't be used

static float Luminance(Color color) {
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

static Color MiddleOf(const engine::Image& image) {
    const engine::Sprite& sprite = *image.sprite;
    const auto at = Vector2(sprite.area.x, sprite.area.y) + sprite.Size() * 0.5f;
    const auto& pixels = sprite.texture->Pixels();
    return Color(pixels.at(size_t(at.y) * size_t(sprite.texture->Width()) + size_t(at.x))) * image.color;
}

// The last image drawn below the text on the same button, if that is grey.
static const engine::Image* GreyBelow(const TextGraphic& text) {
    const SceneObject* button = text.Owner().Parent();
    const engine::Image* ground = button ? button->Get<engine::Image>() : nullptr;
    if (!ground || !ground->sprite || !ground->sprite->name.starts_with("button")) return nullptr;
    for (int i = 0; i < button->ChildCount() && &button->Child(i) != &text.Owner(); ++i)
        if (auto* cover = button->Child(i).Get<engine::Image>();
            cover && cover->ActiveAndEnabled() && cover->sprite && cover->sprite->name.starts_with("button"))
            ground = cover;
    const bool grey = ground->material == TolvanEngine::UIGrayScaleHelper::UIGrayScaleMaterial();
    return grey || ground->sprite->name == "button_disabled" ? ground : nullptr;
}

static bool IsLostOnGrey(const TextGraphic& text) {
    const engine::Image* image = GreyBelow(text);
    if (!image) return false;
    Color below = MiddleOf(*image);
    if (image->sprite->name != "button_disabled") { // made grey as by the shader
        const float grey = 0.269f * below.r + 0.528f * below.g + 0.103f * below.b;
        below = {grey, grey, grey, 1};
    }
    const float ground = Luminance(below), words = Luminance(text.color);
    return (std::max(ground, words) + 0.05f) / (std::min(ground, words) + 0.05f) < 4.5f;
}

static const char* FaultOf(const TextGraphic& text) {
    return text.text.empty()      ? IsForgotten(text) ? "is left blank" : nullptr
           : HasAPlace(text.text) ? "has a place that nothing fills"
           : IsOffTheScreen(text) ? "lies off the screen"
           : Overflows(text)      ? "overflows"
           : IsLostOnGrey(text)   ? "is lost on its grey button"
                                  : BadBreak(text);
}

std::vector<std::string> TextWatch::Frame() {
    constexpr int framesBetweenLooks = 15, looksToBeSure = 3;
    if (++frames_ % framesBetweenLooks != 0) return {};

    std::vector<std::string> found;
    const auto before = std::exchange(suspects_, {});
    for (Component* component : engine::ActiveComponents()) {
        const auto* text = dynamic_cast<TextGraphic*>(component);
        const char* fault = text && IsSeen(*text) ? FaultOf(*text) : nullptr;
        if (!fault) continue;
        const std::string start = text->text.substr(0, text->text.find('\n'));
        const std::string line = Format("{0} {1}: {2}", NameOf(text->Owner()), fault, start);
        const auto known = before.find(line);
        const bool stands = known != before.end() && Distance(known->second.place, Middle(*text)) < 1;
        const auto suspect =
            suspects_.emplace(line, Suspect{Middle(*text), stands ? known->second.looks + 1 : 1}).first;
        if (suspect->second.looks >= looksToBeSure && told_.insert(line).second) found.push_back(line);
    }
    return found;
}
