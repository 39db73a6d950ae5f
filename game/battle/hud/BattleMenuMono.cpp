// The menu of a battle: the mission, what wins and loses this wave, what may drop, and the way to give up. The battle
// may go on behind it.
#include "engine/base/Strings.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/SizeFitter.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattleWords.h"
#include "game/battle/hud/GiveUpPanel.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/screens/items/EquipItemMono.h"

namespace {

struct ConditionWords {
    int usual, allWhoFight, named, count;
};
constexpr ConditionWords WinWords{80140001, 80140061, 80140002, 80140063};
constexpr ConditionWords FailWords{80140035, 80140062, 80140036, 80140064};
constexpr int OrRoundIsOver = 80965021, HoldOut = 80965022;
constexpr size_t DropsThatFit = 5;

std::string InWords(const std::string& condition, const ConditionWords& words) {
    auto& tol = Tol::inst();
    auto fields = engine::Split(condition, "|");
    fields.resize(2);
    switch (engine::ToInt(fields[0])) {
    case 1: return tol.Word(words.allWhoFight);
    case 3: {
        std::vector<std::string> names;
        for (auto& id : engine::Split(fields[1], "*", true))
            if (auto& actor = tol.GetExcelData<ActorData>(engine::ToInt(id))) names.push_back(actor->NameByWord());
        return tol.Word(words.named, engine::Join(names, ","));
    }
    case 4: return tol.Word(words.count, fields[1]);
    default: return tol.Word(words.usual);
    }
}

} // namespace

WIDGET_MAP(BattlemenupanelNode, "BattleMenuPanel", mask, lbl_missionName, lbl_round, lbl_roundLimit, lbl_winCondition,
           lbl_failCondition, lbl_orRound, ScrollView_2, Viewport_2, dropGrid, btn_giveup, btn_goon, btn_close);

class BattleMenuMono : public GiveUpPanel<BattleMenuMono, BattlemenupanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleMenuPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        n.btn_giveup.click([this] { OnClickGiveUp(); });
        n.btn_goon.click([this] { OnClickClose(); });
        n.btn_close.click([this] { OnClickClose(); });
        Init();
    }

    void Init() {
        HOOK(this);
        const auto& director = Tol::inst().battleManager;
        if (!director || !director->m_mission() || !director->m_tollgate) return;
        const MissionData& mission = *director->m_mission();
        n.lbl_missionName.text("{0}    {1}", mission.subtitleId, mission.NameByWord());
        ShowWave();
        SetDropGrid();
    }

    void OnUpdate() override {
        HOOK(this);
        const auto& director = Tol::inst().battleManager;
        if (director && director->m_tollgate != shownWave_) ShowWave();
    }

    void ShowWave() {
        HOOK(this);
        BattleManager& director = *Tol::inst().battleManager;
        shownWave_ = director.m_tollgate;
        const MissionData& mission = *director.m_mission();
        const TollgateData& wave = *shownWave_;
        n.lbl_round.text(BattleWords::Wave(mission));
        n.lbl_roundLimit.text("{0}", wave.round);
        if (wave.roundResults)
            n.lbl_winCondition.text(HoldOut, wave.round);
        else
            n.lbl_winCondition.text(InWords(wave.victoryCondition, WinWords));
        n.lbl_failCondition.text(InWords(wave.fail, FailWords));
        n.lbl_orRound.show(!wave.roundResults).text(OrRoundIsOver, wave.round);
    }

    // A few items are centred; more begin at the left and scroll.
    void SetDropGrid() {
        HOOK(this);
        const MissionData& mission = *Tol::inst().battleManager->m_mission();
        const auto drops =
            engine::Split(engine::Trim(mission.partPreview) + "|" + engine::Trim(mission.preview), "|", true);
        if (drops.empty()) { // the panel gets smaller by the height of their row
            engine::UIRect& panel = *n.ScrollView_2.SceneObject()->Parent()->Rect();
            panel.SetSizeDelta(panel.SizeDelta() - Vector2(0, 160));
            n.ScrollView_2.hide();
            return;
        }
        SceneObject& grid = *n.dropGrid.SceneObject();
        const bool scrolls = drops.size() > DropsThatFit;
        if (!scrolls) {
            grid.Get<engine::SizeFitter>()->SetHorizontal(engine::Fit::Unconstrained);
            grid.Rect()->SetSizeDelta({0, 120});
        }
        n.ScrollView_2.ScrollView()->horizontal = scrolls;
        using engine::Alignment;
        grid.Get<engine::GridLayout>()->SetAlignment(scrolls ? Alignment::MiddleLeft : Alignment::MiddleCenter);
        for (auto& drop : drops)
            AddChild("EquipItem", &grid, [id = engine::ToInt(drop)](Ref<SceneObject> copy, const Value::List&) {
                EquipItemMono::Of(*copy).Show(id, 1, true);
            });
    }

private:
    Ptr<TollgateData> shownWave_;
};
SCREEN(BattleMenuMono);
