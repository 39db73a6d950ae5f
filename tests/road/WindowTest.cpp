// The window changes its size while somebody is playing.
#include "game/screens/campaign/ReadyMono.h"
#include "game/screens/explore/ExploreMainPanelMono.h"
#include "tests/road/TownJourney.h"

#include "engine/input/Input.h"
#include "engine/object/SceneBook.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"

using engine::Display;

struct WindowRoad : TownJourney {
    using Places = std::vector<Vector2>;

    std::vector<SceneObject*> Buttons() const { // that a press reaches
        std::vector<SceneObject*> buttons;
        for (engine::Scene* scene : {&engine::SceneBook::Inst().scene, &engine::SceneBook::Inst().kept})
            for (SceneObject* root : scene->Roots())
                for (SceneObject* object : root->Tree(false))
                    if (engine::Input::Listener(object) == object && player.Reachable(object))
                        buttons.push_back(object);
        return buttons;
    }

    // Measured from the middle of the window, as if it had the size for which everything was drawn.
    static Places OfUsualSize(Places places) {
        const Vector2 size = Display::Size();
        for (Vector2& place : places) place = (place - size / 2) / std::min(size.x / 1334, size.y / 750);
        return places;
    }

    void HoldsAllAtEverySize(const std::string& name, const std::function<Places()>& places) {
        const auto buttons = Buttons();
        const Places first = OfUsualSize(places());
        ASSERT_GE(buttons.size(), 5u);
        ASSERT_GE(first.size(), 4u);
        for (auto [width, height] :
             {std::pair(667, 750), {1000, 750}, {1750, 750}, {2667, 750}, {540, 960}, {1334, 750}}) {
            SCOPED_TRACE(Format("{0} x {1}", width, height));
            Display::SetSize(width, height);
            Wait(0.1f);
            Shot(Format("{0} {1}x{2}", name, width, height));
            for (SceneObject* button : buttons) EXPECT_TRUE(player.Reachable(button)) << player.Why();
            const Places now = OfUsualSize(places());
            ASSERT_EQ(now.size(), first.size());
            for (size_t i = 0; i < now.size(); ++i)
                EXPECT_LT(Distance(now[i], first[i]), 2) << i << ": " << now[i].x << " " << now[i].y;
        }
    }

    template <class... Models>
    Places FiguresAndNames(const engine::Camera& camera, const std::vector<std::string>& labels,
                           const Models&... sides) {
        Places places;
        auto add = [&](auto& models) {
            for (auto& model : models)
                if (model) places.push_back(camera.WorldToScreen(model->GetTransform().Position()).XY());
        };
        (add(sides), ...);
        const size_t figures = places.size();
        for (auto& name : labels)
            for (SceneObject* label : player.FindAll(name))
                if (!player.Text(label).empty()) places.push_back(player.Place(label));
        EXPECT_EQ(places.size(), 2 * figures) << "one has no name";
        return places;
    }
};

TEST_F(WindowRoad, InTheMiddleOfABattle) {
    AtHome();
    Enter(KettleMission);
    ASSERT_TRUE(UntilTurn());
    TapCell(Foes().front()->m_place);
    TapCell(Team().front()->m_place);
    HoldsAllAtEverySize("battle", [] {
        Places places;
        for (RoleNews* unit : Director().AllRoles()) places.push_back(OnScreen(unit->m_place));
        return places;
    });
}

TEST_F(WindowRoad, OnTheReadyScreen) {
    AtHome();
    ReadyFor(KettleMission);
    auto& screen = dynamic_cast<ReadyMono&>(*GUIScreenManager::GetScreenFromName("ReadyPanel"));
    HoldsAllAtEverySize("ready", [&] {
        return FiguresAndNames(*screen.l_camera, {"lbl_myName", "lbl_enemyName"}, screen.m_myModels,
                               screen.m_enemyModels);
    });
}

TEST_F(WindowRoad, InTheExploration) {
    AtHome();
    BaseMono::IsCheckHelp(59000002, true);
    Tap("HomePanel/btn_explore");
    Tap("ExploreMainPanel/btn_ok");
    Tap("TipsTextPanel/btn_ok");
    for (int choice = 0; choice < 4; ++choice) {
        Until([&] { return player.Reachable("btn_confirm"); });
        Tap("spr_click_0");
        Tap("btn_confirm");
    }
    Until([&] { return player.Reachable("btn_GoToBattle"); });
    Wait(1); // the last one jumps in
    auto& screen = dynamic_cast<ExploreMainPanelMono&>(*GUIScreenManager::GetScreenFromName("ExploreMainPanel"));
    std::vector<std::string> labels;
    for (int slot = 0; slot < 4; ++slot)
        for (const char* side : {"", "1"}) labels.push_back(Format("lbl_role_{0}{1}", slot, side));
    HoldsAllAtEverySize("exploration", [&] {
        return FiguresAndNames(*screen.l_camera, labels, screen.m_selfModels, screen.m_enemyModels);
    });
}

TEST_F(WindowRoad, ADragGoesOnWhileItChanges) {
    using engine::Input;
    AtHome();
    Enter(KettleMission);
    ASSERT_TRUE(UntilTurn());
    RoleNews& unit = *Team().front();
    const Vector2 from = unit.m_place, to = from + Vector2(1, 0);
    for (auto [width, height] : {std::pair(667, 750), {540, 960}, {1334, 750}}) {
        const Vector2 cell = unit.m_place == from ? to : from;
        Input::Press(OnScreen(unit.m_place));
        Wait(0.1f);
        Input::Move(OnScreen((from + to) / 2));
        Wait(0.1f);
        Display::SetSize(width, height);
        Wait(0.1f);
        Input::Move(OnScreen(cell));
        Wait(0.4f);
        Input::Release();
        Wait(0.5f);
        EXPECT_EQ(unit.m_place, cell) << width;
    }
}
