#include "engine/content/Template.h"
#include "engine/input/WindowEvents.h"
#include "engine/picture/Display.h"
#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "tests/engine/ui/widgets/Touched.h"

#include <SDL.h>

using namespace engine;

namespace {

struct Typing : Touched {
    void Type(const char* text) {
        Input::Type(text);
        game.Step(0.02f);
    }
    void Hit(Key key, int times = 1) {
        while (times-- > 0) Input::KeyDown(key), Input::KeyUp(key);
        game.Step(0.02f);
    }
};

TEST_F(Typing, WhatIsTypedGoesToTheFieldThatWasClicked) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    auto& other = Put<InputField>(canvas, "other", {100, 200, 300, 40});
    other.SetPassword(true);
    field.SetFont(Font::Read("font", ""));
    field.SetHint("Name");
    field.onChanged.Add([this](std::string text) { diary += text + "|"; });
    field.onEndEdit.Add([this](std::string text) { diary += "end:" + text + "|"; });
    field.onEnter.Add([this](std::string text) { diary += "enter:" + text + "|"; });
    Type("lost");
    Click({200, 120});
    EXPECT_TRUE(field.hint->Enabled());
    Type("Bo<b>é\n");
    EXPECT_EQ(Read(), "Bo<b>é|");
    EXPECT_EQ(field.label->text, "Bo<b>é");
    EXPECT_FALSE(field.label->rich); // a player's tags are plain text
    EXPECT_FALSE(field.hint->Enabled());

    Hit(Key::Backspace);
    Hit(Key::Left, 3);
    Hit(Key::Delete);
    Type("日");
    Hit(Key::Home);
    Type("-");
    EXPECT_EQ(Read(), "Bo<b>|Bob>|Bo日b>|-Bo日b>|");
    Click({200, 220}); // a press elsewhere ends the edit
    EXPECT_EQ(Read(), "end:-Bo日b>|");
    Type("pass");
    EXPECT_EQ(other.text, "pass");
    EXPECT_EQ(other.label->text, "****");
    Hit(Key::Enter);
    Type("more");
    EXPECT_EQ(other.text, "pass");
    EXPECT_EQ(Read(), "");

    Click({200, 120});
    Hit(Key::Enter);
    EXPECT_EQ(Read(), "end:-Bo日b>|enter:-Bo日b>|");
    Click({200, 120});
    field.Owner().SetActive(false);
    EXPECT_EQ(Read(), "end:-Bo日b>|");
    EXPECT_EQ(Input::Focus(), nullptr);
}

TEST_F(Typing, AFieldTakesWhatItHasRoomForAndTellsOfTheRest) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    int full = 0;
    field.SetRoom(6, [&] { ++full; });
    Click({200, 120});
    Type("ab灯台");
    EXPECT_EQ(std::pair(field.text, full), std::pair(std::string("ab灯台"), 0));
    Type("é");
    EXPECT_EQ(std::pair(field.text, full), std::pair(std::string("ab灯台"), 1));
    Hit(Key::Backspace);
    Type("cde"); // pasted
    EXPECT_EQ(std::pair(field.text, full), std::pair(std::string("ab灯cd"), 2));
    field.SetText("");
    Type("👨\u200d👧❤\ufe0f"); // a joined emoji falls into its parts, and the heart has one letter
    EXPECT_EQ(std::pair(field.text, full), std::pair(std::string("👨👧❤"), 2));
}

TEST_F(Typing, TheCaretStaysInSightAndGoesWhereOneClicks) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 216, 40});
    field.SetFont(Font::Read("font", ""));
    Click({200, 120});
    Type("0123456789012345678901234567890123456789");
    EXPECT_LT(field.label->PreferredWidth(), 201);
    EXPECT_TRUE(field.label->text.ends_with("789"));
    Hit(Key::Home);
    EXPECT_TRUE(field.label->text.starts_with("0123"));
    field.SetText("abcd");
    const float letter = field.label->PreferredWidth() / 4;
    Click({108 + 2.2f * letter, 120});
    Type("X");
    EXPECT_EQ(field.text, "abXcd");
    Click({300, 120});
    Type("Y");
    EXPECT_EQ(field.text, "abXcdY");
}

TEST_F(Typing, AFieldOfSeveralLinesFollowsItsCaretAndTheWheel) {
    SceneObject& view = Put(canvas, "view", {100, 100, 216, 100}).Owner();
    auto& field = Put<InputField>(view, "field", {0, 0, 216, 100});
    field.SetFont(Font::Read("font", ""));
    field.multiLine = true;
    field.label->SetWrap(true), field.label->SetAlignment(TextAlignment::TopLeft);
    UIRect& lines = field.label->Rect();
    lines.SetAnchors({0, 1}, {1, 1}), lines.SetPivot({0.5f, 1}), lines.SetAnchoredPosition({});
    view.Add<ScrollView>().content = &lines;
    Click({200, 120});
    for (const char* line : {"a", "b", "c", "d", "e", "f", "g", "h"}) Type(line), Hit(Key::Enter);
    EXPECT_TRUE(field.Editing());
    const float end = lines.Size().y - 100;
    ASSERT_GT(end, 0);
    EXPECT_NEAR(lines.AnchoredPosition().y, end, 0.1f);

    Hit(Key::Up, 7);
    Type("-");
    EXPECT_EQ(field.text, "a\n-b\nc\nd\ne\nf\ng\nh\n");
    Hit(Key::Up, 3);
    EXPECT_NEAR(lines.AnchoredPosition().y, 0, 0.1f);

    for (auto [notches, hidden] : {std::pair{-0.25f, 20.0f}, {-50.0f, end}, {50.0f, 0.0f}}) {
        Input::Wheel(notches);
        game.Step(0.02f);
        EXPECT_NEAR(lines.AnchoredPosition().y, hidden, 0.1f) << notches;
    }
    Input::Press({110, 190});
    game.Step(0.02f);
    Input::Move({110, 80}); // selects, and takes the caret's line along
    game.Step(0.02f);
    Input::Release();
    EXPECT_GT(lines.AnchoredPosition().y, 0);
    Type("\n");
    EXPECT_EQ(field.text.find('a'), std::string::npos) << field.text;
}

TEST_F(Typing, HomeAndEndStayInTheirLine) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 216, 200});
    field.SetFont(Font::Read("font", ""));
    field.multiLine = true;
    field.label->SetWrap(true);
    const auto with = [this](Key held, Key key) {
        Input::KeyDown(held);
        Hit(key);
        Input::KeyUp(held);
    };
    Click({200, 120});
    Type("one\ntwo\n灯灯灯灯灯灯灯灯灯灯灯灯"); // the last line is longer than the field, and without a space
    with(Key::Control, Key::Home);
    Type("^");
    Hit(Key::End);
    Type("<");
    Hit(Key::Down), Hit(Key::Home);
    Type(">");
    with(Key::Shift, Key::End);
    Type("2");
    with(Key::Control, Key::End);
    Type("$");
    EXPECT_EQ(field.text, "^one<\n>2\n灯灯灯灯灯灯灯灯灯灯灯灯$");

    Hit(Key::Up), Hit(Key::Home);
    const Vector2 first = field.CaretOnScreen().Min();
    Hit(Key::End, 2);
    const Vector2 last = field.CaretOnScreen().Min(); // behind the line's last letter, not before the next one's first
    EXPECT_EQ(last.y, first.y);
    Hit(Key::Left), Hit(Key::Right);
    EXPECT_EQ(field.CaretOnScreen().x, first.x);
    EXPECT_LT(field.CaretOnScreen().y, first.y);
    Click(last + Vector2(0, 5));
    EXPECT_EQ(field.CaretOnScreen().Min(), last);
}

TEST_F(Typing, WhatIsSelectedIsCopiedCutAndTypedOver) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    auto& secret = Put<InputField>(canvas, "secret", {100, 200, 300, 40});
    field.SetFont(Font::Read("font", ""));
    secret.SetPassword(true);
    const auto with = [this](Key held, Key key, int times = 1) {
        Input::KeyDown(held);
        Hit(key, times);
        Input::KeyUp(held);
    };
    Click({200, 120});
    Type("灯 lamp");
    with(Key::Shift, Key::Left, 4);
    with(Key::Control, Key::C);
    Type("L");
    EXPECT_EQ(field.text, "灯 L");
    with(Key::Control, Key::A);
    with(Key::Control, Key::V);
    with(Key::Control, Key::V);
    EXPECT_EQ(field.text, "lamplamp");
    with(Key::Shift, Key::Home);
    Hit(Key::Right); // to the selection's end
    with(Key::Shift, Key::Left, 3);
    with(Key::Control, Key::X);
    EXPECT_EQ(field.text, "lampl");
    Hit(Key::Home);
    with(Key::Control, Key::V);
    EXPECT_EQ(field.text, "amplampl");

    field.SetText("one two");
    const float letter = field.label->PreferredWidth() / 7;
    for (bool second : {false, true}) Click({108 + 5.5f * letter, 120}, second);
    Type("2");
    EXPECT_EQ(field.text, "one 2");
    Input::Press({109, 120});
    game.Step(0.02f);
    Input::Move({390, 60}); // the pointer may leave the field
    game.Step(0.02f);
    Input::Release();
    Type("3");
    EXPECT_EQ(field.text, "3");

    Display::SetClipboard("two\nlines\t\xe9"); // from another program, and in another encoding
    Click({200, 220});
    with(Key::Control, Key::V);
    EXPECT_EQ(secret.text, "twolines");
    for (Key key : {Key::C, Key::X}) with(Key::Control, Key::A), with(Key::Control, key);
    EXPECT_EQ(secret.text, "twolines");
    EXPECT_EQ(Display::Clipboard(), "two\nlines\t\xe9");
}

TEST_F(Typing, ShortcutsWorkInALayoutWithoutLatinLetters) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    const auto types = [](const char* text) {
        SDL_Event event{.type = SDL_TEXTINPUT};
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        WindowEvents::Handle(event);
    };
    const auto press = [&](SDL_Scancode place, char32_t letter, const char* text) {
        SDL_Event event{.type = SDL_KEYDOWN};
        event.key.keysym = {.scancode = place, .sym = SDL_Keycode(letter), .mod = KMOD_LCTRL};
        WindowEvents::Handle(event);
        types(text); // X11 sends it even with Control held
        game.Step(0.02f);
    };
    Click({200, 120});
    Type("фы");
    Input::KeyDown(Key::Control);
    press(SDL_SCANCODE_A, U'ф', "ф");
    press(SDL_SCANCODE_X, U'ö', "ö"); // a Turkish layout has its X elsewhere
    EXPECT_EQ(field.text, "фы");
    types("日"); // composed, and taken by Ctrl+M
    game.Step(0.02f);
    Input::KeyUp(Key::Control);
    Type("л");
    EXPECT_EQ(field.text, "日л");
}

TEST_F(Typing, ControlGoesByWordsAndTheOlderKeysOfTheClipboardWork) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    Click({200, 120});
    struct {
        const char* what;
        Key held, key;
        const char* expected; // with a | typed where the caret is then
    } const cases[] = {
        {"to the beginning of a word", Key::Control, Key::Left, "the old  |lamp"},
        {"over a gap", Key::Control, Key::Left, "the |old  lamp"},
        {"to the end of a word", Key::Control, Key::Right, "the old|  lamp"},
        {"to the text's end", Key::Control, Key::Right, "the old  lamp|"},
        {"a word goes", Key::Control, Key::Backspace, "the old  |"},
        {"nothing is selected", Key::Shift, Key::Delete, "the old  |"},
        {"so nothing was copied", Key::Shift, Key::Insert, "the old  before|"},
    };
    Display::SetClipboard("before");
    field.SetText("the old  lamp");
    for (auto& one : cases) {
        Input::KeyDown(one.held);
        Hit(one.key);
        Input::KeyUp(one.held);
        Type("|");
        EXPECT_EQ(field.text, one.expected) << one.what;
        Hit(Key::Backspace);
    }
    const auto with = [this](std::initializer_list<Key> held, Key key) {
        for (Key one : held) Input::KeyDown(one);
        Hit(key);
        for (Key one : held) Input::KeyUp(one);
    };
    Display::SetClipboard("");
    with({Key::Control, Key::Shift}, Key::Left);
    with({Key::Control}, Key::Insert);
    EXPECT_EQ(Display::Clipboard(), "before");
    with({Key::Shift}, Key::Delete);
    Hit(Key::Home);
    with({Key::Control}, Key::Delete);
    with({Key::Shift}, Key::Insert);
    EXPECT_EQ(field.text, "before old  ");
}

TEST_F(Typing, WhatIsComposedIsShownAtTheCaretAndIsNoTextYet) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    field.SetFont(Font::Read("font", ""));
    field.SetRoom(6, [this] { diary += "full|"; });
    field.onChanged.Add([this](std::string text) { diary += text + "|"; });
    field.onEnter.Add([this](std::string) { diary += "enter|"; });
    const auto compose = [this](const char* text, int caret) {
        Input::Compose(text, caret);
        game.Step(0.02f);
    };
    Click({200, 120});
    Type("ab");
    Hit(Key::Left);
    Read();
    const float before = field.CaretOnScreen().x;
    compose("にほん", 3);
    EXPECT_EQ(field.label->text, "aにほんb");
    EXPECT_GT(field.CaretOnScreen().x, before);
    for (Key key : {Key::Enter, Key::Escape, Key::Backspace, Key::Left}) Hit(key); // they belong to the input method
    EXPECT_EQ(Read(), "");
    Type("日本"); // which ends it, whether the input method says so or not
    EXPECT_EQ(field.label->text, "a日本b");
    EXPECT_EQ(Read(), "a日本b|");
    Hit(Key::Backspace);
    compose("灯", 1);
    Input::LoseFocus(); // for another window
    game.Step(0.02f);
    EXPECT_EQ(Read(), "a日b|a日灯b|");
    Hit(Key::Backspace);
    compose("灯台", 2);
    Click({200, 400}); // a press elsewhere accepts the text as it is
    EXPECT_FALSE(field.Composing());
    EXPECT_EQ(field.label->text, "a日灯b");
    EXPECT_EQ(Read(), "a日b|a日灯b|full|");
}

TEST_F(Typing, EscapeAlsoGoesBackIfNothingIsTyped) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    for (auto [text, composed, goesBack] : {std::tuple("", "", true), {"a", "", false}, {"", "に", false}}) {
        SCOPED_TRACE(std::string(text) + composed);
        field.SetText(text);
        Click({200, 120});
        Input::Compose(composed, 1);
        Hit(Key::Escape);
        EXPECT_EQ(Input::ReleasedNow(Key::Escape), goesBack);
        EXPECT_EQ(field.Editing(), *composed != 0); // there it belongs to the input method
    }
    Put<InputField>(canvas, "other", {100, 200, 300, 40}).SetText("a"); // going back would lose that
    Input::Compose("", 0);
    field.SetText("");
    Click({200, 120});
    Hit(Key::Escape);
    EXPECT_FALSE(Input::ReleasedNow(Key::Escape));
    EXPECT_FALSE(field.Editing());
}

TEST_F(Typing, AKeyThatEndsASyllableComesAfterIt) {
    SDL_version version;
    SDL_GetVersion(&version);
    if (version.patch >= 50)
        GTEST_SKIP() << "This SDL 2 is a layer over SDL 3, which crashes on text events that a program sends.";
    auto& field = Put<InputField>(canvas, "field", {100, 100, 300, 40});
    field.onEnter.Add([this](std::string text) { diary += text; });
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    WindowEvents::Pump();
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    const auto tell = [](uint32_t type, const char* text, SDL_Keycode key = SDLK_UNKNOWN) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_KEYDOWN)
            event.key.keysym.sym = key;
        else
            SDL_strlcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
    };
    // As the input method and SDL send it: first each event in its own frame, then all in one slow frame.
    for (bool slow : {false, true}) {
        field.SetText("");
        field.Edit();
        for (const char* key : {"1", "", "\n"}) {
            tell(SDL_TEXTEDITING, "하");
            if (!slow) WindowEvents::Pump(), game.Step(0.02f);
            if (*key == '\n') tell(SDL_KEYDOWN, "", SDLK_RETURN);
            if (*key == '1') tell(SDL_TEXTINPUT, "1");
            tell(SDL_TEXTEDITING, "");
            tell(SDL_TEXTINPUT, "한");
            if (!slow) WindowEvents::Pump(), game.Step(0.02f);
        }
        WindowEvents::Pump(), game.Step(0.02f);
        EXPECT_EQ(Read(), "한1한한") << slow; // and one Enter has done both
    }
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_F(Typing, TabGoesOnToTheNextFieldThatAClickWouldReach) {
    auto& account = Put<InputField>(canvas, "account", {100, 500, 300, 40});
    Click({200, 520});
    Type("anna");
    Hit(Key::Tab); // there is no other field yet
    Type("\t!");
    EXPECT_EQ(account.text, "anna!");

    auto& hidden = Put<InputField>(canvas, "hidden", {100, 400, 300, 40});
    auto& password = Put<InputField>(canvas, "password", {100, 300, 300, 40});
    auto& covered = Put<InputField>(canvas, "covered", {100, 200, 300, 40});
    auto& recovery = Put<InputField>(canvas, "recovery", {100, 100, 300, 40});
    Put<Button>(canvas, "in front", {100, 200, 300, 40});
    hidden.Owner().SetActive(false);
    password.SetText("old");
    for (const char* text : {"secret", "stair", "bert"}) Hit(Key::Tab), Type(text);
    Input::KeyDown(Key::Shift);
    Hit(Key::Tab, 2);
    Type("lamp");
    EXPECT_EQ(account.text + "|" + password.text + "|" + recovery.text, "bert|lamp|stair");
    EXPECT_EQ(hidden.text + covered.text, "");
}

TEST_F(Typing, AFieldShowsItsTextHoweverNarrowItWas) {
    auto& field = Put<InputField>(canvas, "field", {100, 100, 5, 40});
    field.SetFont(Font::Read("font", ""));
    field.SetText("hero");
    field.Owner().Rect()->SetSizeDelta({200, 40});
    game.Step(0.02f);
    EXPECT_EQ(field.label->text, "hero");
}

TEST_F(Typing, ADropdownOpensItsListAndTakesTheClickedRow) {
    auto& dropdown = Put<Dropdown>(canvas, "dropdown", {100, 400, 200, 40});
    dropdown.caption = &Put<TextMesh>(dropdown.Owner(), "caption", {0, 0, 200, 40});
    SceneObject& list = Put(dropdown.Owner(), "list", {0, -200, 200, 200}).Owner();
    list.Add<VerticalLayout>();
    SceneObject& row = Put(list, "row", {0, 0, 200, 100}).Owner();
    Put<TextMesh>(row, "text", {0, 0, 200, 40}).SetTakesTaps(false);
    dropdown.list = &list, dropdown.row = &row;
    dropdown.OnCreate();
    Put<Button>(canvas, "behind", {100, 200, 200, 100}).onClick.Add([this] { diary += "behind "; });
    dropdown.onChanged.Add([this](int value) { diary += std::to_string(value) + " "; });
    dropdown.SetOptions({"window", "full"});
    EXPECT_EQ(dropdown.caption->text, "window");

    Click({200, 420});
    EXPECT_TRUE(list.Active());
    Click({200, 250}); // the second row covers the button
    EXPECT_EQ(Read(), "1 ");
    EXPECT_EQ(dropdown.caption->text, "full");
    EXPECT_FALSE(list.Active());
    Click({200, 250});
    EXPECT_EQ(Read(), "behind ");
    Click({200, 420});
    Click({900, 700}); // elsewhere
    EXPECT_FALSE(list.Active());
    EXPECT_EQ(Read(), "");
}

} // namespace
