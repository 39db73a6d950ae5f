// The day's five calls for help on a map of the town, and the box for answering them all.
#include "engine/base/Random.h"
#include "engine/tween/Tween.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/support/SupportCalls.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::ProtoFC;
using Tolvan::W5::Net::Request;

WIDGET_MAP(SupportpanelNode, "SupportPanel", btn_refresh, btn_supportTotal, btn_box, spine_parent, lbl_talking,
           supportbase_bg_index, lbl_clearTimes, ui_eff_assistround, spr_received, ui_eff_assistlight,
           ui_eff_assistscreen, pos_1_0, pos_1_1, pos_1_2, pos_1_3, pos_1_4, pos_2_0, pos_2_1, pos_2_2, pos_2_3,
           pos_2_4, pos_3_0, pos_3_1, pos_3_2, pos_3_3, pos_3_4, posControl, spinePlayer, RawImage, wordSort, doTween_1,
           Camera, goon);
WIDGET_MAP(SupportmissionitemNode, "supportMissionItem", ui_eff_assistred, obj_show, obj_click, lbl_misName,
           lbl_playerName, obj_rewardTips, spr_sociality, spr_misHead, spr_supportbase_quality, obj_clear,
           spr_supporClear);

namespace {
enum { Title = 80380053, SoManyAnswered = 80380019 };
enum { BoxTitle = 80380058, BoxText = 80380059, Collect = 80380206, Later = 80380207 };
enum { SomeStillOpen = 80380213 };
constexpr int Maps = 3, BoxFontSize = 24;
constexpr const char *Teacher = "m_skuld_1_30300", *Allies = "SupportTotalPanel";

const ProtoFC& Board() {
    static const ProtoFC empty;
    auto& board = DataCenter::Instance()->FC;
    return board ? *board : empty;
}

int MapOfToday() {
    using engine::DateTime;
    const DateTime now = DataCenter::Instance()->LocalServerTime;
    const int dayOfYear = int((now.ticks - DateTime::Of(now.Year(), 1, 1).ticks) / DateTime::TicksPerDay) + 1;
    return dayOfYear % Maps + 1;
}

void Play(const UINode& effect, const std::string& name, bool loop, const std::string& next = "") {
    BaseMono::PlayUISkeletonAni(effect.SceneObject().get(), 0, name, loop, next);
}
} // namespace

class SupportPanelMono : public Screen<SupportPanelMono, SupportpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SupportPanel", .title = Title, .music = Tol::SYS_bgm_other};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {SupportmissionitemNode::Asset, Allies, Teacher};
    }

    void RegisterCallBack() override {
        HOOK(this);
        reply(OperationCode::SpaceBaseGet, [this](auto) { SpaceBaseGetBack(); });
        reply(OperationCode::SpaceBaseRefresh, [this](auto) { SpaceBaseRefreshBack(); });
        reply(OperationCode::SpaceBaseGetReward, [this](auto request) { SpaceBaseGetRewardBack(request); });
        n.btn_refresh.click([this] { OnClickRefresh(); });
        n.btn_supportTotal.click([this] { OnClickAllies(); });
        n.btn_box.click([this] { OnClickBox(); });
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        if (const auto teacher = AddChildSync(Teacher, n.spine_parent.SceneObject().get())) {
            TolvanExtensions::SetChildLayer(*teacher, LayerConst::GuideMeshRender);
            PlaySkeletonAni(teacher.get(), 0, engine::effectRandom.Int(0, 2) == 0 ? AniConst::IDLE1 : AniConst::IDLE2,
                            true);
        }
        engine::Tween::Typewriter(*n.lbl_talking.text("").SceneObject(), Tol::inst().Word(words::Talking), 3).Loop();
        LayOutMissions();
        RefreshShow();
    }

    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        Notify(NotifyConst::LOADING_HIDE);
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
        Screen::OnClickClose();
    }

    // ---- the map

    void LayOutMissions() {
        HOOK(this);
        const int map = MapOfToday();
        n.supportbase_bg_index.sprite(Format("supportbase_bg{0}", map));
        for (int slot = 0; auto& item : m_supportItemNodes) {
            const auto place = GetSelfChild(Format("pos_{0}_{1}", map, slot++));
            if (!item)
                item = &BaseNode::Of<SupportmissionitemNode>(*AddChildSync(SupportmissionitemNode::Asset, place.get()));
        }
    }

    void RefreshShow() {
        HOOK(this);
        m_isPlaying = true;
        for (int slot = 0; slot < std::ssize(m_supportItemNodes); ++slot) ShowMission(slot);
        RefreshProgress();
        const bool fromHome = std::exchange(Tol::inst().dataCache->IsFromHome, false);
        if (std::exchange(m_isRefresh, false) || fromHome) {
            StartRoutineSafeExt(Reveal());
            return;
        }
        for (auto& item : m_supportItemNodes) {
            Play(item->ui_eff_assistred, "loop", true);
            item->obj_show.show();
        }
        EndReveal();
    }

    // A place without a call, or with a mission that we don't know, stays empty.
    void ShowMission(int slot) {
        HOOK(this, slot);
        auto& item = *m_supportItemNodes[size_t(slot)];
        const auto call = Board().Carnivals.contains(slot + 1) ? Board().Carnivals.at(slot + 1) : nullptr;
        const auto mission = call ? support::MissionOf(*call) : nullptr;
        item.ui_eff_assistred.hide();
        item.obj_show.hide();
        item.Owner().SetActive(bool(mission));
        if (!mission) return;

        const bool ofFriend = support::IsOfFriend(*call), cleared = support::IsCleared(*call);
        item.lbl_misName.text(GetQualityColorText(mission->NameByWord(), mission->quality));
        item.lbl_playerName.text(support::OwnerName(*call));
        item.spr_sociality.freshSprite(ofFriend ? "supportbase_13" : "supportbase_14");
        item.obj_rewardTips.show(ofFriend);
        item.spr_misHead.freshSprite(mission->ShowAvatar);
        item.spr_supportbase_quality.sprite(Format("supportbase_q{0}", mission->quality));
        item.obj_clear.show(cleared);
        item.spr_supporClear.sprite("supportbase_suc__cn");
        item.obj_click.click(cleared ? Action<>() : Action<>(this, [this, call] { OnClickMission(call); }));
    }

    void RefreshProgress() {
        HOOK(this);
        auto& board = Board();
        const auto counts = [&](auto& place) { return board.IsReceived || support::IsCleared(*place.second); };
        m_progress = int(std::ranges::count_if(board.Carnivals, counts));
        n.lbl_clearTimes.text(SoManyAnswered, m_progress, int(board.Carnivals.size()));
        n.ui_eff_assistround.show(AllDone() && !board.IsReceived);
        n.spr_received.show(board.IsReceived);
    }

    Routine Reveal() {
        HOOK_ROUTINE(this);
        n.ui_eff_assistscreen.hide();
        Play(n.ui_eff_assistlight, "in", false);
        co_await Seconds(0.8f);
        for (auto& item : m_supportItemNodes) {
            Play(item->ui_eff_assistred.hide(), "in", false, "loop");
            co_await Seconds(0.3f);
            item->obj_show.show();
        }
        co_await Seconds(0.1f);
        EndReveal();
    }

    // ---- buttons and their answers

    void OnClickMission(Ptr<support::Call> call) {
        HOOK(this, call);
        if (AllDone()) return tips(ErrorCode::SupportCeiling);
        support::Answer(*call);
    }

    void OnClickRefresh() {
        HOOK(this);
        if (m_isPlaying) return;
        if (AllDone()) return tips(ErrorCode::SupportCeiling);
        send::SpaceBaseRefresh();
    }

    void SpaceBaseRefreshBack() {
        HOOK(this);
        m_isRefresh = true;
        RefreshShow();
    }

    void OnClickAllies() {
        HOOK(this);
        send::SpaceBaseGet();
    }

    // The answer may bring a new day's calls, so the map is drawn again.
    void SpaceBaseGetBack() {
        HOOK(this);
        if (!m_isPlaying) RefreshShow();
        GUIScreenManager::ShowScreen(Allies);
    }

    void OnClickBox() {
        HOOK(this);
        TextTips(BoxText, Collect, {this, [this] { GetReward(); }}, Later, BoxTitle);
        Notify(NotifyConst::TIPS_TEXT_FONTSIZE, {BoxFontSize});
    }

    void GetReward() {
        HOOK(this);
        if (Board().IsReceived) return tips(ErrorCode::RewardIsReceived);
        if (!AllDone()) return tips(SomeStillOpen);
        send::SpaceBaseGetReward();
    }

    void SpaceBaseGetRewardBack(Ptr<Request> request) {
        HOOK(this, request);
        Tol::inst().ShowReward(request);
        RefreshProgress();
    }

    std::array<Ref<SupportmissionitemNode>, 5> m_supportItemNodes;
    int m_progress = 0;
    bool m_isRefresh = false; // this redraw follows a refresh
    bool m_isPlaying = false; // the calls are being revealed

private:
    bool AllDone() const { return m_progress == std::ssize(Board().Carnivals); }

    void EndReveal() {
        n.ui_eff_assistlight.hide();
        Play(n.ui_eff_assistscreen, "loop", true);
        m_isPlaying = false;
    }
};
SCREEN(SupportPanelMono, KEEPS(SupportPanelMono, m_supportItemNodes, m_progress, m_isRefresh, m_isPlaying));
