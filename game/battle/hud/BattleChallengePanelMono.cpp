// The challenges that earn a mission's medals. In a battle it shows how each one stands and offers to give up; before
// one it only lists them. It is opened with the mission's id.
#include "engine/base/Strings.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/hud/BattleWords.h"
#include "game/battle/hud/GiveUpPanel.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ColorExtensions.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/ui/kit/Numbered.h"

#include <algorithm>

namespace {
enum { DoneWord = 80140040, StillToGoWord = 80140037 };
enum Display { NoProgress, Fraction, Remainder };
constexpr const char *LightMedal = "common_spr_medallight", *DarkMedal = "common_spr_medaldark";
constexpr Color White{1, 1, 1, 1}, Grey{0.663f, 0.624f, 0.753f, 1};
} // namespace

WIDGET_MAP(BattlechallengepanelNode, "BattleChallengePanel", mask, btn_giveup, btn_goon, btn_close, challengeContent,
           item_challenge_0, lbl_content_0, lbl_num_0, img_icon_0, item_challenge_1, lbl_content_1, lbl_num_1,
           img_icon_1, item_challenge_2, lbl_content_2, lbl_num_2, img_icon_2, item_challenge_3, lbl_content_3,
           lbl_num_3, img_icon_3, item_challenge_4, lbl_content_4, lbl_num_4, img_icon_4, item_challenge_5,
           lbl_content_5, lbl_num_5, img_icon_5);

class BattleChallengePanelMono : public GiveUpPanel<BattleChallengePanelMono, BattlechallengepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleChallengePanel", .layer = GUILayerType::Popup};

    void RegisterCallBack() override {
        HOOK(this);
        n.btn_giveup.show(InBattle()).click([this] { OnClickGiveUp(); });
        n.btn_goon.show(InBattle()).click([this] { OnClickClose(); });
        n.btn_close.show(!InBattle()).click([this] { OnClickClose(); });
    }

    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        m_mission = Tol::inst().GetExcelData<MissionData>(engine::ToInt(param));
        Init();
    }

    void Init() {
        HOOK(this);
        const auto ids = engine::Split(m_mission ? m_mission->challengeIds : "", "|", true);
        SceneObject& rows = *n.challengeContent.show(!ids.empty()).SceneObject();
        for (int star = 0; star < rows.ChildCount(); ++star) {
            const auto& challenge = Tol::inst().GetExcelData<ChallengeData>(
                size_t(star) < ids.size() ? engine::ToInt(ids[size_t(star)]) : 0);
            rows.Child(star).SetActive(bool(challenge));
            if (challenge) ShowRow(star, *challenge);
        }
    }

    static int ConditionNum(const std::string& condition) {
        HOOK_RETURN(condition);
        const auto fields = engine::Split(condition, "|");
        return fields.empty() ? 0 : engine::ToInt(fields[fields.size() > 1 ? 1 : 0]);
    }

    Ptr<MissionData> m_mission;

private:
    static bool InBattle() { return !TolvanExtensions::CurrentUISence(); }

    bool Earned(int star) const {
        const auto& records = DataCenter::Instance()->Sections;
        const auto record = records.find(m_mission->id);
        return record != records.end() && record->second && record->second->IsStarTwinkling(1 << star);
    }

    void ShowRow(int star, const ChallengeData& challenge) {
        const auto widget = [&](const char* name) -> const UINode& {
            return Numbered(*GetNode<BattlechallengepanelNode>(), name, star);
        };
        const UINode& content = widget("lbl_content_{0}");
        const UINode& number = widget("lbl_num_{0}");
        const UINode& medal = widget("img_icon_{0}");
        content.text(challenge.DescribeByWord());
        if (Earned(star)) {
            content.color(TolvanEngine::Extensions::HexToColor("ffde61"));
            medal.sprite(LightMedal);
            number.text(DoneWord).show();
            return;
        }
        const auto& statistics = Tol::inst().m_battleStatistics;
        const bool running = InBattle() && statistics;
        float progress = 0;
        const bool failed = running && statistics->GetChallengeDetail(challenge, progress) == BattleStatistics::Failed;
        content.color(failed ? Grey : White);
        medal.sprite(running && !failed ? LightMedal : DarkMedal);

        const int target = ConditionNum(challenge.condition), reached = std::min(int(progress), target);
        if (!running || failed || challenge.display == NoProgress)
            number.hide();
        else if (challenge.display == Fraction)
            number.text("({0}/{1})", reached, target);
        else if (challenge.display == Remainder)
            number.text("{0}{1}", Tol::inst().Word(StillToGoWord), target - reached);
    }
};
SCREEN(BattleChallengePanelMono, KEEPS(BattleChallengePanelMono, m_mission));
