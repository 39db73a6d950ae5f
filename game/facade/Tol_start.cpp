// The start of the client, and its restart.
#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/input/Input.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "engine/object/Game.h"
#include "engine/script/HookKept.h"
#include "engine/script/Interpreter.h"
#include "engine/sound/SoundSource.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/ResManager.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/view/EffManager.h"
#include "game/config/LanguageType.h"
#include "game/config/Settings.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/net/CSBehaviour.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/start/EntryPoint.h"
#include "game/platform/start/TolvanEngineInitialize.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/screens/rewards/RewardManager.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Preferences;

Tol::Tol() : dataCache(std::make_shared<DataCache>()) {}
Tol::~Tol() = default;

// Puts the service on an object of its own, so that it can be destroyed alone.
template <class T> static void AttachService(SceneObject& root) {
    if (!T::hasInstance()) SceneObject::Make("Singleton").Add<T>();
    T::Instance()->Owner().GetTransform().SetParent(&root.GetTransform());
}

void Tol::Init(Action<> whenDone) {
    HOOK(this, whenDone);
    act = std::move(whenDone);
    if (std::exchange(m_resetDataCache, false)) dataCache = std::make_shared<DataCache>();
    if (TolvanKing && started_) return act();
    started_ = true;

    CheckFrameRate();
    TolvanEngineInitialize::Make();
    language = LanguageNamed(GamePlayerInfomation::LanguageType()).value_or(GetDefaultLanguage());
    languageCV = LanguageNamed(GamePlayerInfomation::LanguageCVType()).value_or(language);
    engine::Cutscene::Letterbox().Add(Action<float>::Of<&Tol::LetterboxGUIDelegate>(this));
    engine::Input::SetMultiTouch(false);
    if (auto root = engine::Assets::Load<engine::Template>("TolvanKing"); root && !TolvanKing)
        TolvanKing = &root->Copy();
    CreateManagers();
    AttachService<CSBehaviour>(*TolvanKing);
    AttachService<DataCenter>(*TolvanKing);
    if (HttpRequestManager::hasInstance()) {
        const auto handOn = OnHttpRequestFinish::Of<&Tol::DoHttpCallBack>(this);
        HttpRequestManager::Instance()->FinishCallback.Remove(handOn);
        HttpRequestManager::Instance()->FinishCallback.Add(handOn);
    }
    TolvanKing->Add<engine::SoundListener>();
    if (auto manager = engine::Assets::Load<engine::Template>("GUIScreenManager")) manager->Copy();

    if (isUpdate)
        resManager->InitLanguageExcel();
    else
        resManager->InitExcelData();
}

void Tol::CreateManagers() {
    HOOK(this);
    if (resManager) return;
    if (!TolvanKing) TolvanKing = &SceneObject::Make("TolvanKing");
    // Usually the program's start has already made these two.
    if (!AssetLoader::hasInstance()) TolvanKing->Add<AssetLoader>();
    if (!AssetInfoManager::hasInstance()) TolvanKing->Add<AssetInfoManager>();
    effManager = &TolvanKing->Add<EffManager>();
    resManager = &TolvanKing->Add<ResManager>();
    GlobalUIManager = &TolvanKing->Add<::GlobalUIManager>();
    soundManager = &TolvanKing->Add<SoundManager>();
    rewardManager = &TolvanKing->Add<RewardManager>();
}

void Tol::ReLoadExcel(Action<> whenDone) {
    HOOK(this, whenDone);
    act = std::move(whenDone);
    resManager->InitExcelData();
}

void Tol::LanguageInitComplete() {
    HOOK(this);
    act();
}

void Tol::ExcelDataInitComplete() {
    HOOK(this);
    dataManager.IsLoaded = true;
    if (auto numbers = GetExcelDic<RandomnumData>()) m_randomCount = int(numbers->size());
    if (auto& press = GetExcelData<SysconfData>(settings::LongPress)) engine::TryParse(press->value, p_longClickTime);
    m_battleConfigExtra().Init();
    if (auto& pools = SG::PoolTools::Instance().mInstance)
        BaseMono::ReplaceMultilanguage(*pools); // pooled objects may have been used in another language
    resManager->DontDestroyResLoad();
}

void Tol::FinalInitCallBack() {
    HOOK(this);
    Log("<color=white>FinalInitCallBack...</color>");
    act();
}

void Tol::Log(const std::string& text, int level) { HOOK(this, text, level); }

void Tol::CheckFrameRate() {
    HOOK();
    const auto platform = engine::ThisDevice().platform;
    const bool phone = platform == engine::Platform::Android || platform == engine::Platform::IPhone;
    engine::Game::SetTargetFrameRate(!GamePlayerInfomation::HighFrameRate_Enable() ? 30 : phone ? 60 : -1);
}

// ---- the restart

bool Tol::CheckGameNeedUpdate() {
    HOOK_RETURN();
    const char* news = GameUpdateService::isPackNeedUpdate()                    ? NotifyConst::TIPS_PACK_UPDATE
                       : GameUpdateService::isAssetNeedUpdate_OnlyCheckVerion() ? NotifyConst::TIPS_ASSET_UPDATE
                                                                                : nullptr;
    if (news) inst().Notify(news);
    return news;
}

void Tol::RunAssetUpdate() {
    HOOK();
    GameRestart();
}

void Tol::GameRestart() {
    HOOK();
    inst().m_resetDataCache = true;
    GUIScreenManager::ForgetRequests();
    if (CSBehaviour::hasInstance()) CSBehaviour::Instance()->Disconnect();
    if (DataCenter::hasInstance()) DataCenter::Instance()->ClearAll();
    EntryPoint::GotoEntryScene();
}

void Tol::GameLogout(bool changeAccount) {
    HOOK(changeAccount);
    if (LoginManager::hasInstance()) LoginManager::Instance()->LogOut(changeAccount);
    GameRestart();
}

void Tol::ClearAllAsset() {
    HOOK();
    if (auto manager = inst().resManager) manager->ClearAll();
    if (auto sounds = inst().soundManager) sounds->ClearAll();
    if (AssetLoader::hasInstance()) AssetLoader::Instance()->UnloadALL();
}

void Tol::ResetUserSetting() {
    HOOK(this);
    AIManager::SetAISaved(AIManager::GetPlayerGroup(), false);
    m_battleConfigExtra().Stop();
    if (DataCenter::hasInstance()) DataCenter::Instance()->GuideNoviceCache.clear();
}

// ---- made on first use

BattleConfigExtra& Tol::m_battleConfigExtra() {
    HOOK_RETURN_SHARED(BattleConfigExtra, this);
    if (!battleConfigExtra_) battleConfigExtra_ = std::make_shared<BattleConfigExtra>();
    return *battleConfigExtra_;
}

const OrderedMap<int, Ptr<ExpData>>& Tol::Expdict() {
    using ByLevel = OrderedMap<int, Ptr<ExpData>>;
    HOOK_RETURN_KEPT(ByLevel, this);
    if (m_expdict.empty())
        if (auto table = GetExcelDic<ExpData>())
            for (auto& [id, row] : *table) m_expdict[row->level] = row;
    return m_expdict;
}

bool Tol::m_weather() const {
    HOOK_RETURN(this);
    return Preferences::GetInt("w5_weather", 1) == 1;
}
void Tol::Setm_weather(bool on) {
    HOOK(this, on);
    Preferences::SetInt("w5_weather", on);
}
bool Tol::m_isPlayMoreTimes() const {
    HOOK_RETURN(this);
    return Preferences::GetInt("w5_PlayMoreTimes") == 1;
}
void Tol::Setm_isPlayMoreTimes(bool on) {
    HOOK(this, on);
    Preferences::SetInt("w5_PlayMoreTimes", on);
}
