// What the device remembers, and what the session does.
#include "game/data/DataCache.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/web/Response_Allin1.h"
#include "game/platform/login/LoginUserInfo.h"
#include "tests/game/facade/SmallContent.h"

namespace {

using Info = GamePlayerInfomation;
struct PreferencesTest : SmallContent {};

TEST_F(PreferencesTest, AFreshDevice) {
    for (const char* key : {"CS_Last_Server_IP", "CS_Last_Server_Port", "ChinaPayType", "Config_HighFrameRate"})
        engine::Preferences::Delete(key);
    EXPECT_EQ(Info::Server_IP(), "127.0.0.1");
    EXPECT_EQ(Info::Server_Port(), 8000);
    EXPECT_FALSE(Info::IsGameAgreed());
    EXPECT_TRUE(Info::Notification_Energy_Enable());
    EXPECT_TRUE(Info::HighFrameRate_Enable());
    EXPECT_EQ(Info::ChinaPayType(), ChinaPayType::AliPay);
    engine::Preferences::SetText("ChinaPayType", "Shells");
    EXPECT_EQ(Info::ChinaPayType(), ChinaPayType::AliPay);
    engine::Preferences::SetInt("AI_AutoPathFinding", 2);
    EXPECT_FALSE(Info::AIAutoPathFinding());

    for (auto [platform, high, rate] : {std::tuple{engine::Platform::Linux, true, -1},
                                        {engine::Platform::Android, true, 60},
                                        {engine::Platform::Linux, false, 30}}) {
        engine::ThisDevice().platform = platform;
        Info::SetHighFrameRate_Enable(high);
        Tol::CheckFrameRate();
        EXPECT_EQ(engine::Game::TargetFrameRate(), rate);
    }
    engine::ThisDevice().platform = engine::Platform::Linux;
    engine::Preferences::Delete("Config_HighFrameRate");
}

TEST_F(PreferencesTest, SecretsAreNotKeptInPlainText) {
    Info::SetLast_SaveLoginInfo(engine::New<LoginUserInfo>(
        {.Uid = "5", .PassWord = "hunter2", .Token = "swordfish", .Logintype = SDKLoginType::GUEST}));
    Info::SetSaveLoginUsers({{Info::Last_SaveLoginInfo()}});
    Info::SetLoginToken("swordfish");
    for (const char* key : {"Last_SaveLoginInfo", "SaveLoginInfo", "LoginToken"}) {
        const std::string kept = engine::Preferences::GetText(key);
        EXPECT_FALSE(kept.empty() || kept.find("hunter2") != kept.npos || kept.find("swordfish") != kept.npos) << key;
    }
    EXPECT_EQ(Info::SaveLoginUsers().Users.at(0)->PassWord, "hunter2");
    EXPECT_EQ(Info::Last_SaveLoginInfo()->Logintype, SDKLoginType::GUEST);
    engine::Preferences::SetText("Last_SaveLoginInfo", R"({"Uid":"6"})"); // as an earlier client kept it
    EXPECT_EQ(Info::Last_SaveLoginInfo()->Uid, "6");
    Info::SetLast_SaveLoginInfo(nullptr);
    EXPECT_FALSE(Info::Last_SaveLoginInfo());
}

TEST_F(PreferencesTest, ANoticeIsShownOnce) {
    engine::Preferences::Delete("NoticeLastShowTime");
    Info& info = Info::Instance();
    EXPECT_FALSE(info.isShowNewNotice());
    info.ResAllin1 = engine::New<Response_Allin1>({.NoticeTime = "monday"});
    EXPECT_TRUE(info.isShowNewNotice());
    info.SaveNoticeTime();
    EXPECT_FALSE(info.isShowNewNotice());
}

TEST_F(PreferencesTest, ScreensFindTheWayBack) {
    DataCache cache;
    EXPECT_EQ(cache.GetReturnScreenResName("ShopNewPanel"), "HomePanel");
    cache.SaveReturnScreenResName("HeroPanel", "ShopNewPanel");
    cache.SaveReturnScreenResName("TaskNewPanel", "ShopNewPanel");
    cache.SaveReturnScreenTag("TaskNewPanel", 3);
    EXPECT_EQ(cache.GetReturnScreenResName("ShopNewPanel"), "TaskNewPanel");
    EXPECT_EQ(cache.GetReturnScreenTag("TaskNewPanel"), 3);
    cache.ClearAllReturn();
    EXPECT_EQ(cache.GetReturnScreenTag("TaskNewPanel"), 0);
    std::string back = "x";
    EXPECT_FALSE(cache.HaveBackGUI("LineUpPanel", back));
    EXPECT_EQ(back, "");
}

} // namespace
