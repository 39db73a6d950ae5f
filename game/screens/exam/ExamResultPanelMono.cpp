// What the last day of the exam did to the player's belt. Five badges stand in a row with the old belt in the middle,
// and the row moves on to the new one.
#include "engine/tween/Tween.h"
#include "game/config/rows/ModeRows.h"
#include "game/screens/exam/Belts.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/Screen.h"

using engine::Tween;
using Tolvan::W5::Common::BeltChangeType;

WIDGET_MAP(ExamresultpanelNode, "ExamResultPanel", rankGroup, spr_rank_dic_0, spr_rank_dic_1, spr_rank_dic_2,
           spr_rank_dic_3, spr_rank_dic_4, lbl_examRankName_dic_0, lbl_examRankName_dic_1, lbl_examRankName_dic_2,
           lbl_examRankName_dic_3, lbl_examRankName_dic_4, lbl_endTips, btn_mask, showTips1, showTips2, showTips3,
           ui_eff_danup, ui_eff_danlight);

namespace {
enum { YouWear = 80420033, RiseSound = 86001015, FallSound = 86001016 };
enum { Lower = 1, Middle = 2, Higher = 3, Slots = 5 };
constexpr float Pause = 0.5f, Aside = 0.7f, RowMoves = 460;
// The position and size of a badge, by its distance from the middle.
constexpr float Places[] = {0, 330, 552, 720}, Sizes[] = {Aside, Aside, 0.5f, 0.4f};

Tween Step(Tween tween) { return tween.Delay(Pause).Ease(engine::Ease::Linear); }

std::string NameOf(int belt) {
    if (const auto rows = Tol::inst().GetExcelDic<ExaminationData>())
        for (auto& [id, row] : *rows)
            if (row->group == belt) return row->NameByWord();
    return "";
}
} // namespace

class ExamResultPanelMono : public Screen<ExamResultPanelMono, ExamresultpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ExamResultPanel", .layer = GUILayerType::Notification};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        const int change = belts::Told()->Int32_0;
        m_finalBelt = change == BeltChangeType::Upgrade ? Higher : change == BeltChangeType::Downgrade ? Lower : Middle;
        m_firstBelt = std::clamp(belts::Record().Belt, belts::Lowest, belts::Highest) - m_finalBelt;
        for (int slot = 0; slot < Slots; ++slot) {
            const int belt = m_firstBelt + slot;
            Badge(slot).show(belts::Exists(belt));
            if (!belts::Exists(belt)) continue;
            Badge(slot).freshSprite(Format("exam_rank_{0}", belt));
            Numbered(*GetNode<ExamresultpanelNode>(), "lbl_examRankName_dic_{0}", slot).text(NameOf(belt));
            if (slot == Middle) n.lbl_endTips.text(YouWear, NameOf(belt));
        }
    }

    void OnOpened() override {
        HOOK(this);
        Screen::OnOpened();
        StartRoutineSafeExt(PlayResult());
    }

    // A presentation that is cut short counts as shown, too.
    void OnDestroyBefore() override {
        HOOK(this);
        if (!isQuiting()) belts::Told()->Int32_0 = BeltChangeType::None;
    }

    Routine PlayResult() {
        HOOK_ROUTINE(this);
        const bool falls = m_finalBelt == Lower;
        const Ref<engine::Transform> old = Badge(Middle).Transform();
        old->SetParent(n.btn_mask.Transform().get());
        old->SetLocalScale({1, 1, 1});
        n.showTips2.show();
        co_await Seconds(reveal::Play(n.ui_eff_danup, falls ? "in1" : "in", falls ? "loop1" : "loop") + 0.3f);
        if (m_finalBelt == Middle) {
            n.lbl_endTips.show();
            PlayEnd();
            co_return;
        }
        Step(Tween::Scale(*old, {Aside, Aside, Aside}, m_playTime))
            .OnComplete(Action<>::Of<&ExamResultPanelMono::MoveRow>(this));
    }

    void MoveRow() {
        HOOK(this);
        const bool falls = m_finalBelt == Lower;
        Badge(Middle).Transform()->SetParent(n.rankGroup.Transform().get());
        n.showTips2.hide();
        SoundPlay(falls ? FallSound : RiseSound);
        const float goal = falls ? RowMoves : -RowMoves;
        for (int slot = 0; slot < Slots; ++slot) {
            const int aside = slot - m_finalBelt, far = std::abs(aside);
            auto& badge = *Badge(slot).Transform();
            Step(Tween::LocalX(badge, (aside < 0 ? -Places[far] : Places[far]) - goal, m_playTime));
            Step(Tween::Scale(badge, Vector3(1, 1, 1) * Sizes[far], m_playTime));
        }
        Step(Tween::LocalX(*n.rankGroup.Transform(), goal, m_playTime))
            .OnComplete(Action<>::Of<&ExamResultPanelMono::GrowNewBelt>(this));
    }

    void GrowNewBelt() {
        HOOK(this);
        for (int slot = 0; slot < Slots; ++slot) // the row has moved one badge off the screen
            if (std::abs(slot - m_finalBelt) > 2) Badge(slot).hide();
        Step(Tween::Scale(*Badge(m_finalBelt).Transform(), {1, 1, 1}, m_playTime))
            .OnStart(Action<>::Of<&ExamResultPanelMono::LightNewBelt>(this))
            .OnComplete(Action<>::Of<&ExamResultPanelMono::PlayEnd>(this));
    }

    void LightNewBelt() {
        HOOK(this);
        const bool falls = m_finalBelt == Lower;
        Badge(m_finalBelt).Transform()->SetParent(n.btn_mask.Transform().get());
        (falls ? n.showTips1 : n.showTips3).show();
        reveal::Play(n.ui_eff_danlight, falls ? "loop2" : "loop");
    }

    void PlayEnd() {
        HOOK(this);
        belts::Told()->Int32_0 = BeltChangeType::None;
        reveal::Tap(n.btn_mask, [this] { CloseThis(); });
    }

    int m_finalBelt = Middle; // the slot of the new belt
    int m_firstBelt = 0;      // the belt of slot 0, which may be below the lowest
    float m_playTime = 0.2f;

private:
    const UINode& Badge(int slot) { return Numbered(*GetNode<ExamresultpanelNode>(), "spr_rank_dic_{0}", slot); }
};
SCREEN(ExamResultPanelMono, KEEPS(ExamResultPanelMono, m_finalBelt, m_firstBelt, m_playTime));
