#include "engine/service/StandIns.h"
#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "tests/engine/content/Fixture.h"

#include <functional>

using namespace engine;

namespace {

struct ServiceTest : ContentTest {
    ServiceTest() { Preferences::Delete("channel.login"); }
    ServiceScript& Script() { return ServiceScript::Inst(); }
    StandInChannel& channel = StandInChannel::Inst();
};

SceneObject* FindSheet() {
    for (SceneObject* root : Scene::Active().Roots())
        if (root->Name() == "WebPage") return root->Find("sheet");
    return nullptr;
}

TEST_F(ServiceTest, EveryCallIsAnsweredInALaterFrameAndAsTheScriptSays) {
    Script().sheets = false;
    int answers = 0;
    Outcome outcome{};
    std::string message;
    auto take = [&]<class T>(const Answer<T>& answer) {
        ++answers, outcome = answer.outcome, message = answer.message;
    };
    const struct {
        Outcome ServiceScript::* setting;
        std::function<void()> call;
    } calls[] = {
        {&ServiceScript::login, [&] { channel.Login(3, take); }},
        {&ServiceScript::link, [&] { channel.Link(2, take); }},
        {&ServiceScript::link, [&] { channel.Unlink(2, take); }},
        {&ServiceScript::purchase, [&] { channel.Buy("gold", "{}", take); }},
        {&ServiceScript::coupon, [&] { channel.UseCoupon("ABC", take); }},
        {&ServiceScript::terms, [&] { channel.AskTerms({}, take); }},
        {&ServiceScript::push, [&] { channel.SetPush(false, take); }},
        {&ServiceScript::push, [&] { channel.SetNightPush(true, take); }},
        {&ServiceScript::tracking, [&] { Attribution::Inst().Track({"token"}, take); }},
        {&ServiceScript::logout, [&] { channel.Logout(take); }},
        {&ServiceScript::deletion, [&] { channel.DeleteMember(take); }},
    };
    for (Outcome wanted : {Outcome::Success, Outcome::Failure, Outcome::Cancel})
        for (auto& [setting, call] : calls) {
            Script().*setting = wanted;
            answers = 0;
            call();
            EXPECT_EQ(answers, 0);
            game.Step(0.1f);
            EXPECT_EQ(answers, 1);
            EXPECT_EQ(outcome, wanted);
            EXPECT_EQ(message == Script().errorMessage, wanted == Outcome::Failure);
            game.Step(0.1f);
            EXPECT_EQ(answers, 1);
        }
}

TEST_F(ServiceTest, TheChannelRemembersWhoLoggedIn) {
    Script().sheets = false;
    Answer<ChannelMember> first, second;
    Script().login = Outcome::Cancel;
    channel.Login(6, {});
    game.Step(0.1f);
    EXPECT_EQ(channel.LastLogin(), 0);

    Script().login = Outcome::Success;
    channel.Login(6, [&](Answer<ChannelMember> answer) { first = answer; });
    game.Step(0.1f);
    EXPECT_EQ(channel.LastLogin(), 6);
    EXPECT_FALSE(first.value.token.empty());
    EXPECT_EQ(channel.Member().id, first.value.id);

    channel.Logout({});
    game.Step(0.1f);
    EXPECT_EQ(channel.LastLogin(), 0);
    EXPECT_EQ(channel.Member().id, "");
    channel.Login(6, [&](Answer<ChannelMember> answer) { second = answer; });
    game.Step(0.1f);
    EXPECT_EQ(second.value.id, first.value.id);

    channel.Buy("gold", R"({"rechargeID":7})", [&](Answer<ChannelPurchase> answer) {
        EXPECT_EQ(answer.value.productId, "gold");
        EXPECT_EQ(answer.value.uniqueId, R"({"rechargeID":7})");
    });
    game.Step(0.1f);
    EXPECT_EQ(channel.purchases.size(), 1u);
}

TEST_F(ServiceTest, ANewKeyIsNeverOnTheDiskBesideMembersOfALostOne) {
    Script().sheets = false;
    channel.Login(6, {});
    game.Step(0.1f);
    const std::string old = channel.Member().id;
    ProtectedStore::Delete("channel.key");
    channel.Login(6, {});
    for (const char* state : {"/preferences.json", "/preferences.json.copy"}) { // the last two that a crash could leave
        std::string text;
        ASSERT_TRUE(ReadFile(GetFolders().persistent + state, text));
        const bool hasKey = text.find("channel.key") != text.npos, hasOld = text.find(old) != text.npos;
        EXPECT_FALSE(hasKey && hasOld) << text;
    }
}

TEST_F(ServiceTest, TheContentSaysHowServicesAnswer) {
    Write("ServiceScript.data", R"({"purchase": "Cancel", "currency": "KRW"})");
    EXPECT_EQ(Script().purchase, Outcome::Cancel);
    EXPECT_EQ(Script().currency, "KRW");
    EXPECT_EQ(Script().login, Outcome::Success);
}

TEST_F(ServiceTest, ReminderOfTheSameIdTakesThePlaceOfThePendingOne) {
    auto& reminders = LocalNotifications::Inst();
    reminders.Schedule({.id = 305, .delay = 1000, .title = "old"});
    reminders.Schedule({.id = 305, .delay = 2000, .title = "new"});
    reminders.Schedule({.id = 306});
    reminders.Cancel(306);
    auto& pending = StandInNotifications::Inst().pending;
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[305].title, "new");
}

TEST_F(ServiceTest, AWebPageLiesWithinItsMarginsAndAnswers) {
    Display::SetSize(800, 600);
    SceneObject& widget = SceneObject::MakeUI("page");
    WebView& view = WebView::Attach(widget);
    EXPECT_EQ(&WebView::Attach(widget), &view);
    std::string told;
    auto note = [&](const char* kind) { return [&told, kind](std::string text) { told += kind + text + " "; }; };
    view.Init({note("message:"), note("error:"), note("started:"), note("loaded:")});
    view.SetMargins(100, 50, 200, 10);
    const std::string file = SCRATCH_DIR "/page.html", address = FileAddress(file);
    WriteFile(file, "<html><head><title>no</title></head><h1 id=a>News</h1>\n <p>Tea\n &amp; <b>cake</b></p>");
    view.Load(address);
    view.SetVisible(true);
    EXPECT_EQ(told, "");
    do game.Step(0.1f);
    while (RunningTransfers() > 0);
    EXPECT_EQ(told, "started:" + address + " loaded:" + address + " ");
    EXPECT_EQ(dynamic_cast<StandInWebView&>(view).text, "News\n\nTea & cake");

    Vector3 corners[4];
    SceneObject* sheet = FindSheet();
    ASSERT_TRUE(sheet);
    sheet->Rect()->WorldCorners(corners);
    EXPECT_LT(Distance(corners[0], Vector3(100, 10, 0)), 0.01f);
    EXPECT_LT(Distance(corners[2], Vector3(600, 550, 0)), 0.01f);

    told.clear();
    Script().webPage = Outcome::Failure;
    view.Load("http://b");
    dynamic_cast<StandInWebView&>(view).Send("webview://{}");
    game.Step(0.1f);
    EXPECT_EQ(told, "started:http://b error:The service is not available. message:webview://{} ");

    told.clear();
    Input::Press({150, 100});
    game.Step(0.1f);
    Input::Release();
    game.Run(0.2f, 0.1f);
    EXPECT_EQ(told, R"(message:webview://{"Type": "close", "Status": 0} )");
    view.SetVisible(false);
    game.Step(0.1f);
    EXPECT_FALSE(FindSheet());
}

} // namespace
