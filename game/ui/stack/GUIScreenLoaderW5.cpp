#include "game/ui/stack/GUIScreenLoaderW5.h"

#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

using Tolvan::W5::Common::OperationCode;

namespace TolvanEngine {

static constexpr const char* assetNames[] = {
    "AccountInfoPanel",
    "ActiveShowPanel",
    "AISettingPanel",
    "BattleChallengePanel",
    "BattleChapterPanel",
    "BattleEndFailPanel",
    "BattleEndWinPanel",
    "BattleMenuPanel",
    "battlePanel",
    "BattleSectionPanel",
    "BattleTipsPanel",
    "BindPanel_kr",
    "BoxPrePanel",
    "BoxResultPanel",
    "BoxShopPanel",
    "BuyEnergyPanel",
    "CallPanel",
    "ChangeStigmaPanel",
    "ChapBoxRwdPanel",
    "ChapterDescPanel",
    "CheckInPanel",
    "ChoosCountryPanel",
    "CVPanel",
    "DelAccountPanel_kr",
    "DevAniPlayPanel",
    "DialogPanel",
    "EditorTipsPanel",
    "EquipDevPanel",
    "EquipPanel",
    "EquipUpPanel",
    "ExamLoadingPanel",
    "ExamPanel",
    "ExamResultPanel",
    "ExchangePanel",
    "ExploreMainPanel",
    "FilterPanel",
    "friendPanel",
    "GamePotSettingPanel",
    "GameUpdatePanel",
    "GiftCardPanel",
    "HeroDetailPanel",
    "HeroInfoPanel",
    "HeroPanel",
    "HomePanel",
    "ItemAppearPanel",
    "LanguagePanel",
    "LineUpPanel",
    "LoginGatePanel",
    "LoginPanel",
    "MailPanel",
    "MenuPanel",
    "NoviceGuidePanel",
    "OpenBoxPanel",
    "OpenBoxShowPanel",
    "PayPanel",
    "PolicyAgreePanel",
    "PurchseLimitPanel",
    "QuestionPanel",
    "RankCVCPanel",
    "ReadyPanel",
    "RefundTreatyPanel",
    "ResolveMorePanel",
    "ReviewPanel",
    "rewardPanel",
    "RoleLvUpPanel",
    "SetGameNamePanel",
    "ShopConfirmTips",
    "ShopNewPanel",
    "SkillPreviewPanel",
    "SplitModelPanel",
    "StiMarkDetailsPanel",
    "StiMarkDevPanel",
    "SupportPanel",
    "SupportTotalPanel",
    "SysSettingPanel",
    "TaskDetailPanel",
    "TaskNewPanel",
    "ThirtyLoginPanel",
    "TipsNormalPanel",
    "TipsTextPanel",
    "TrainingCampPanel",
    "TutorialPanel",
    "UIFeedBackPanel",
    "UnPackPanel",
    "UserInfoPanel",
    "UserLevelUpPanel",
    "VideoPlayerPanel",
    "waitPanel",
    "WarehousePanel",
    "WeaponDevAniPanel",
    "WeaponLvUpPanel",
    "WeaponPanel",
    "WeaponUpgradePanel",
    "WearStiChainPanel",
    "WebPanel",
};

static OrderedMap<std::string, ScreenType>& Types() {
    static OrderedMap<std::string, ScreenType> types;
    return types;
}

bool KnowScreen(const char* asset, const engine::ClassInfo& type) {
    Types()[asset] = &type;
    return true;
}

std::span<const char* const> GUIScreenLoaderW5::AssetNames() { return assetNames; }

ScreenType GUIScreenLoaderW5::GetTypeFromAssetName(const std::string& assetName) {
    HOOK_RETURN(assetName);
    auto type = Types().find(assetName);
    return type == Types().end() ? &engine::ClassOf<GUIScreen>() : type->second;
}

// ---- screens that show what only the server knows

using Requests = Tolvan::W5::Net::ProtocolGame_SendRequest;

// Whose record the exam screen shows: the player's own, unless another was asked for.
static int64_t TakeExamPlayer() {
    auto& cache = Tol::inst().dataCache;
    return cache && cache->m_queryRankID >= 1 ? std::exchange(cache->m_queryRankID, 0) : DataCenter::UserId();
}
static Requests::Result AskForExam() { return Requests::GetExam(TakeExamPlayer()); }

static constexpr struct {
    std::string_view assetName;
    OperationCode code;
    Requests::Result (*send)();
} requests[] = {
    {"SupportPanel", OperationCode::SpaceBaseGet, Requests::SpaceBaseGet},
    {"MailPanel", OperationCode::GetMails, Requests::GetMails},
    {"ExamPanel", OperationCode::GetExam, AskForExam},
    {"ShopNewPanel", OperationCode::GetShops, Requests::GetShops},
    {"BoxShopPanel", OperationCode::GetShops, Requests::GetShops},
    {"ActiveShowPanel", OperationCode::GetActivities, Requests::GetActivities},
    {"ExploreMainPanel", OperationCode::ExploreFloorGet, Requests::ExploreFloorGet},
};

bool GUIScreenLoaderW5::IsSendRequest(Ptr<GUIScreenParam> param, OperationCode& code) {
    HOOK_RETURN(param, engine::hook::Out(code));
    code = OperationCode::AreYouReady; // stands for none
    auto request = std::ranges::find(requests, param->assetName, [](auto& one) { return one.assetName; });
    if (request == std::end(requests)) return false;
    if (param->assetName == "ShopNewPanel")
        if (auto shop = GUIScreenManager::GetScreenFromName(param->assetName)) {
            param->Complete(shop);
            return true;
        }

    code = request->code;
    GUIScreenManager::AddCodeParamDic(code, param);
    request->send();
    return true;
}

} // namespace TolvanEngine
