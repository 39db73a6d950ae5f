// Where the names of players are shown, in the content as it is.
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/text/Characters.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "game/config/PlayerName.h"
#include "tests/game/ui/GameScreens.h"

namespace {

struct NamePlaces : GameScreens {};

TEST_F(NamePlaces, EachHasRoomForTheWidestName) {
    SceneObject& canvas = SceneObject::MakeUI("canvas");
    canvas.Add<engine::Canvas>();
    constexpr std::pair<const char*, const char*> places[] = {
        {"MenuPanel", "lbl_nickname"},         {"UserInfoPanel", "lbl_nickName"},
        {"RankGroupItem", "lbl_userName"},     {"RankCvcItem", "lbl_userName"},
        {"ExamPanel", "lbl_playerName"},       {"ExamLoadingPanel", "lbl_selfName"},
        {"ExamLoadingPanel", "lbl_enemyName"}, {"friendItem", "lbl_name"},
        {"friendPanel", "lbl_name_find"},      {"ChatItem", "lbl_name"},
        {"SupportTotalItem", "lbl_nickName"},  {"supportMissionItem", "lbl_playerName"},
        {"DialogPanel", "lbl_name3"},
    };
    constexpr std::pair<const char*, const char*> names[] = {{"commonFont_SDF__cn", "灯台灯台灯台灯台灯台灯台"},
                                                             {"commonFont_SDF__en", "BartholomewOfTheHarbours"}};
    for (auto [screen, label] : places) {
        SceneObject& copy = engine::Assets::Load<engine::Template>(screen)->Copy(&canvas);
        auto& text = *copy.FindInTree(label)->Get<engine::TextMesh>();
        EXPECT_TRUE(text.ellipsis) << screen << "/" << label; // for those who got a longer name before
        for (auto [font, name] : names) {
            ASSERT_EQ(engine::Columns(name), WidestName);
            text.SetFont(engine::Assets::Load<engine::Font>(font));
            text.SetText(name);
            EXPECT_LE(text.PreferredWidth(), text.Rect().Size().x) << screen << "/" << label << ": " << name;
        }
        engine::Destroy(&copy);
    }
}

} // namespace
