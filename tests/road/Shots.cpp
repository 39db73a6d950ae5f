#include "tests/road/Shots.h"

#include "engine/io/Files.h"
#include "engine/object/Time.h"
#include "engine/picture/Screen.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <fstream>
#include <gtest/gtest.h>

using engine::TextGraphic;

static std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}
static const std::string& Folder() {
    static const std::string folder = Variable("TOLVAN_SHOTS");
    return folder;
}

void Shots::Prepare(Options& options) {
    options.offscreen = !Folder().empty();
    options.language = Variable("TOLVAN_LANGUAGE");
    if (const std::string size = Variable("TOLVAN_SIZE"); !size.empty()) options.ReadSize(size);
}

void Shots::Frame() {
    if (Folder().empty() || !GUIScreenManager::hasInstance()) return;
    for (auto& screen : GUIScreenManager::Instance()->m_screenStack) {
        if (!screen || !screen->IsOpen() || std::ranges::count(known_, screen)) continue;
        known_.push_back(screen);
        if (screen->ManualClose()) continue; // one of those that are always there
        due_ = screen;
        dueAt_ = engine::Time::RealNow() + 0.9;
    }
    if (engine::Time::RealNow() >= dueAt_ && Tol::inst().num == 0) BeforeAPress();
}

void Shots::BeforeAPress() {
    if (const auto screen = std::exchange(due_, nullptr)) Take(screen->Name());
}

void Shots::Take(const std::string& name) {
    if (Folder().empty()) return;
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    std::string journey = std::string(test->test_suite_name()) + "." + test->name();
    std::ranges::replace(journey, '/', '.');
    const std::string file = Format("{0}/{1:00}-{2}.png", journey, ++count_, name);
    if (count_ == 1) engine::DeleteFolder(Folder() + "/" + journey);
    engine::CreateFolder(Folder() + "/" + journey);
    EXPECT_TRUE(engine::Screen::SavePng(Folder() + "/" + file)) << file;
    for (const std::string& line : BadTexts())
        std::ofstream(Folder() + "/" + journey + "/texts.txt", std::ios::app) << file << ": " << line << "\n";
}

// ---- texts

static bool IsSeen(const TextGraphic& text) {
    if (!text.ActiveAndEnabled() || text.text.empty() || text.color.a < 0.05f || !text.GetCanvas()) return false;
    for (const SceneObject* at = &text.Owner(); at; at = at->Parent())
        if (auto* group = at->Get<engine::Group>(); group && group->alpha < 0.05f) return false;
    return true;
}

static bool Overflows(const TextGraphic& text) {
    constexpr float slack = 4;
    const Vector2 room = text.Rect().Size();
    if (room.x < 1) return false; // it is placed by a point, and has no edges
    if (!text.wrap) return text.PreferredWidth() > room.x + slack;
    return text.LineCount() > 1 && text.PreferredHeight() > room.y + slack;
}

static bool IsOffTheScreen(const TextGraphic& text) {
    for (const SceneObject* at = &text.Owner(); at; at = at->Parent())
        if (at->Get<engine::Mask>()) return false; // lists reach beyond their edges
    Vector3 corners[4];
    text.Rect().WorldCorners(corners);
    const Vector2 middle = engine::Canvas::WorldToScreen(text.Rect(), (corners[0] + corners[2]) * 0.5f);
    return middle.x < 0 || middle.y < 0 || middle.x > engine::Screen::Size().x || middle.y > engine::Screen::Size().y;
}

static bool HasAPlace(const std::string& text) {
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
        if (std::isdigit(uint8_t(text[at + 1]))) return true;
    return false;
}

std::vector<std::string> Shots::BadTexts() {
    std::vector<std::string> lines;
    for (Component* component : engine::ActiveComponents()) {
        const auto* text = dynamic_cast<TextGraphic*>(component);
        if (!text || !IsSeen(*text)) continue;
        const char* fault = HasAPlace(text->text)   ? "has a place that nothing fills"
                            : IsOffTheScreen(*text) ? "lies off the screen"
                            : Overflows(*text)      ? "overflows"
                                                    : nullptr;
        std::string start = text->text.substr(0, text->text.find('\n'));
        if (fault)
            lines.push_back(Format("{0}/{1} {2}: {3}", text->Owner().Parent()->Name(), text->Name(), fault, start));
    }
    return lines;
}
