#include "engine/input/Input.h"
#include "engine/object/Time.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "tests/game/battle/view/OnTheBoard.h"

using engine::Input;

namespace {

constexpr Vector2 OffTheBoard{20, 375};

struct BoardInput : OnTheBoard {
    void SetUp() override {
        OnTheBoard::SetUp();
        for (const char* key : {NotifyConst::CLICK_TERRAIN, NotifyConst::CLICK_TERRAIN_TIPS, NotifyConst::UIGUIDE_NEXT})
            Tol::inst().AddNotifyListener(key, [this, key](const Value::List&) { heard.push_back(key); });
        home = hero->m_place;
        ahead = home + Vector2{1, 0};
    }
    static Vector2 On(Vector2 cell) {
        const Vector3 point = Center().mainCamera->WorldToScreen(Cell(cell).GetTransform().Position());
        return {point.x, point.y};
    }
    void Press(Vector2 point) { Input::Press(point), game.Run(0.05f); }
    void Move(Vector2 point) { Input::Move(point), game.Run(0.05f); }
    void Release() { Input::Release(), game.Run(0.4f); }
    void Tap(Vector2 cell) { Press(On(cell)), Release(); }

    using Keys = std::vector<std::string>;
    Keys heard;
    Vector2 home, ahead;
};

TEST_F(BoardInput, ALongPressIsNoTap) {
    engine::Time::SetScale(2); // nobody presses faster in a faster battle
    Press(On(ahead));
    game.Run(Tol::inst().m_longClickTime() * 0.7f);
    EXPECT_EQ(heard, Keys{});
    game.Run(Tol::inst().m_longClickTime() * 0.4f);
    Release();
    EXPECT_EQ(heard, Keys{NotifyConst::CLICK_TERRAIN_TIPS});
}

TEST_F(BoardInput, ADragThatEndsOffTheBoardGoesToTheLastCellShown) {
    Press(On(home));
    Move(On(ahead));
    EXPECT_TRUE(Cell(home).startPoint->Active());
    EXPECT_TRUE(Cell(ahead).pointShow->Active());
    EXPECT_EQ(hero->m_realPlace(), home);
    Move(On({7, 3})); // too far
    Move(OffTheBoard);
    Release();

    EXPECT_EQ(hero->m_realPlace(), ahead);
    EXPECT_EQ(view->Owner().Parent(), &Cell(ahead).Owner());
    EXPECT_EQ(view->GetTransform().LocalPosition(), Vector3(0, 0, 0));
    EXPECT_FALSE(Cell(home).startPoint->Active() || Cell(ahead).pointShow->Active());
    EXPECT_EQ(heard, Keys{});
}

TEST_F(BoardInput, ASecondFingerChangesNothing) {
    Input::SetMultiTouch(true);
    Input::FingerDown(1, On(home));
    game.Run(0.05f);
    Input::FingerMove(1, On(ahead));
    game.Run(0.05f);
    Input::FingerDown(2, On({5, 0}));
    game.Run(0.05f);
    Input::FingerMove(2, On({6, 0}));
    game.Run(0.05f);
    Input::FingerUp(2);
    game.Run(0.05f);
    EXPECT_EQ(hero->m_realPlace(), home);
    Input::FingerUp(1);
    game.Run(0.4f);
    EXPECT_EQ(hero->m_realPlace(), ahead);
    EXPECT_EQ(heard, Keys{});
}

TEST_F(BoardInput, APressWhoseFlagWasTakenBackEndsWithoutACommand) {
    Press(On(home));
    Move(On(ahead));
    BattleCache::Inst().m_terrainClick = false;
    Release();
    EXPECT_EQ(hero->m_place, home);
    EXPECT_EQ(view->GetTransform().LocalPosition(), Vector3(0, 0, 0));
    Tap(home);
    EXPECT_EQ(heard, Keys{NotifyConst::CLICK_TERRAIN});
}

TEST_F(BoardInput, NothingIsHeardWhileASkillPlays) {
    RoleNews* helper = skirmish.Director().RoleNewsList().at(1); // whose skill needs no foe
    helper->SetcdTime(9);
    skirmish.Director().ActionNet(helper->newsID(), helper->m_place.x, helper->m_place.y, 1);
    ASSERT_TRUE(skirmish.Until([] { return Center().isShowTime; }));
    Tap(home);
    Press(On(home)), Move(On(ahead)), Release();
    EXPECT_EQ(heard, Keys{});

    ASSERT_TRUE(skirmish.Until([] { return !Center().isSkillPlay; }) && skirmish.UntilTurn());
    EXPECT_EQ(hero->m_place, home);
    Tap(home);
    EXPECT_EQ(heard, Keys{NotifyConst::CLICK_TERRAIN});
}

TEST_F(BoardInput, TheGuideAllowsOnlyItsOwnMove) {
    auto step = engine::New<GuidenoviceData>();
    step->bootType = 2;
    step->clickName = Format("{0}*{1}|{2}*{3}", home.x, home.y, ahead.x, ahead.y);
    Tol::inst().dataCache->m_guideNoviceData = step;
    Tap(ahead);
    Tap(home);
    EXPECT_EQ(heard, Keys{});
    Press(On(home)), Move(On(ahead + Vector2{1, 0})), Release(); // she goes back, and so does what she would strike
    EXPECT_EQ(hero->m_realPlace(), home);
    EXPECT_TRUE(Cell(ahead).attackTip->Active());
    EXPECT_FALSE(Cell(ahead + Vector2{2, 0}).attackTip->Active());
    Press(On(home)), Move(On(ahead)), Release();
    EXPECT_EQ(hero->m_realPlace(), ahead);
    EXPECT_EQ(heard, Keys{NotifyConst::UIGUIDE_NEXT});
}

} // namespace
