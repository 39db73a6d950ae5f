#include "game/facade/Tol.h"

#include "engine/script/Interpreter.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/ResManager.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/EffManager.h"
#include "game/config/KnownIds.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCache.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/screens/rewards/RewardManager.h"
#include "game/story/sound/SoundManager.h"

// What scripts reach through `Tol.inst()`.
CLASS(Tol,
      KEEPS(Tol, LoadComplete, m_sysBtnConfig, act, isUpdate, ValidLanguages, m_expdict, m_randomCount, p_longClickTime,
            dataCache, testIndex, isPlayedOpeningCutScene, RechargeLimit, AllRechargeLimits, num, TolvanKing,
            battleManager, battleCenter, nodeManager, m_battleStatistics, effManager, GlobalUIManager, rewardManager),
      Call<&Tol::inst>, Call<&Tol::Notify>, Call<&Tol::AddNotifyListener>, Call<&Tol::RemoveNotifyListener>,
      Call<static_cast<std::string (Tol::*)(int, const Value::List&) const>(&Tol::Word)>, Call<&Tol::HasWord>,
      Call<&Tol::TipsText>, Call<&Tol::TipsTextWithCustomText>, Call<&Tol::isSysconfOn>, Call<&Tol::GetSysconfValue>,
      Call<&Tol::GetBaseData>, Call<&Tol::GUIResLoadASync>, Call<&Tol::CompareV2>, Call<&Tol::GetQualityColorText>,
      Call<&Tol::VersionOpen>, Call<&Tol::PurchaseProduct>, Call<&Tol::InitExitUI>, Member<&Tol::language>,
      Member<&Tol::languageCV>, Member<&Tol::resManager>, Member<&Tol::soundManager>);

const int Tol::GoldId = items::Gold, Tol::CrystalID = items::Crystals, Tol::EnergyId = items::Energy;
const int Tol::HonourId = items::Honour, Tol::EquipSplitID = items::Brass, Tol::DowngradeItemID = items::Hourglass;
const int Tol::MarkSplitID = items::MarkDust, Tol::FashionGoldID = items::OutfitTicket;
const int Tol::m_chapterCVCId = chapter_ids::Exam;

Tol& Tol::inst() {
    static PerGame<Tol> facade;
    return *facade;
}

void Tol::LoadUp() {
    HOOK(this);
    ++num;
}

void Tol::LoadDown() {
    HOOK(this);
    if (--num == 0) LoadComplete();
}

AssetCount& Tol::AssetCount(SceneObject& object) {
    HOOK_RETURN(object);
    return object.GetOrAdd<class AssetCount>();
}
