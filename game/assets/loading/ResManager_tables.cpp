// The configuration tables and the hot-fix scripts, which are loaded in a fixed order when the client starts.
#include "engine/content/DataAsset.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/ResManager.h"
#include "game/assets/scripts/LuaFixData.h"
#include "game/config/LanguageType.h"
#include "game/facade/Tol.h"

using engine::Interpreter;

// Clears all tables except the words, because a message may have to be shown before the new ones are loaded.
static void ClearTables() {
    DataManager& tables = Tol::inst().dataManager;
    const auto words = tables.DataDictCache[size_t(DataEnum::Word)];
    tables.ClearAllData();
    tables.DataDictCache[size_t(DataEnum::Word)] = words;
    Tol::inst().m_expdict.clear();
}

void ResManager::InitExcelData() {
    HOOK(this);
    ClearTables();
    loadingTables_.Stop();
    loadingTables_ = StartRoutine(LoadExcel());
}

void ResManager::InitLanguageExcel() {
    HOOK(this);
    ClearTables();
    loadingTables_.Stop();
    loadingTables_ = StartRoutine(LoadInitUpdateExcel());
}

Routine ResManager::LoadExcel() {
    HOOK_ROUTINE(this);
    DisposeLua();
    co_await LuaLoading();
    co_await LoadSingleExcel(DataEnum::Sysconf);
    // A start without an update hasn't read the languages of texts yet, and the device's may not be among them.
    if (auto& valid = Tol::inst().ValidLanguages; valid.empty()) {
        Tol::inst().InitGetValidLanguages();
        valid.clear(); // not all of them have voices
    }
    Tol::inst().InitGetValidLanguagesCV();
    co_await TolvanLoadExcel();
}

Routine ResManager::LoadInitUpdateExcel() {
    HOOK_ROUTINE(this);
    co_await LoadSingleExcel(DataEnum::Sysconf);
    Tol::inst().InitGetValidLanguages();
    co_await LoadSingleExcel(DataEnum::Word, [] { Tol::inst().LanguageInitComplete(); });
}

Routine ResManager::TolvanLoadExcel() {
    HOOK_ROUTINE(this);
    for (auto& kind : engine::MembersOf<DataEnum>) co_await LoadSingleExcel(DataEnum(kind.value));
    Tol::inst().ExcelDataInitComplete();
}

static void TakeIn(const Ptr<AssetHolder>& holder, const std::string& name) {
    if (auto* table = dynamic_cast<engine::TextAsset*>(holder->asset.get()))
        FileDataManager::InitDataManager(name, table->text, Tol::inst().dataManager);
    else
        engine::LogError("holder.asset is null {0}", name);
}

Routine ResManager::LoadSingleExcel(DataEnum kind, Action<> endAction) {
    HOOK_ROUTINE(this, kind, endAction);
    const std::string name = GetExcelRecordName(std::string(engine::NameOfValue(kind)));
    auto loading = AssetInfoManager::Instance()->LoadOneAsset(
        name, {this, [name](Ptr<AssetHolder> holder) { TakeIn(holder, name); }}, LoadingPriority::MIDDLE);
    co_await Until([loading] { return loading->isDone(); });
    endAction();
}

std::string ResManager::GetExcelRecordName(const std::string& tableName) const {
    HOOK_RETURN(this, tableName);
    const Tol& tol = Tol::inst();
    if (!Tol::IsLanguage(tableName)) return FileDataManager::RecordName(tableName, LanguageType::cn);
    return FileDataManager::RecordName(tableName, tableName == "Sound" ? tol.languageCV : tol.language);
}

// ---- scripts

Routine ResManager::LuaLoading() {
    HOOK_ROUTINE(this);
    if (!AssetInfoManager::Instance()->IsHaveAsset("FixRecord")) co_return;
    auto loading = AssetInfoManager::Instance()->LoadOneAsset(
        "FixRecord",
        {this,
         [this](Ptr<AssetHolder> holder) {
             if (auto* scripts = dynamic_cast<LuaFixData*>(holder->asset.get())) RunScripts(*scripts);
         }},
        LoadingPriority::MIDDLE, &typeid(LuaFixData));
    co_await Until([loading] { return loading->isDone(); });
}

void ResManager::RunScripts(const LuaFixData& scripts) {
    if (scripts.bytes.empty()) return;
    if (!scripts.MayRun()) return engine::LogError("The hot-fix scripts are not signed by anybody known: none is run");
    Tol::inst().luaenv = std::make_unique<Interpreter>();
    Interpreter& lua = *Tol::inst().luaenv;
    scriptEnv = LuaFixData::Environment(lua, *this);
    try {
        scripts.Run(lua, scriptEnv, [this] {
            if (!m_luaClearAct) m_luaClearAct = scriptEnv.Get("ClearHotFix").To<Action<>>();
        });
    } catch (...) { engine::LogException("the hot-fix scripts"); }
}

void ResManager::DisposeLua() {
    HOOK(this);
    try {
        std::exchange(m_luaClearAct, {})();
    } catch (...) { engine::LogException("ClearHotFix"); }
    scriptEnv = {};
    Tol::inst().luaenv = nullptr;
}

void ResManager::Update() {
    HOOK(this);
    if (auto& lua = Tol::inst().luaenv) lua->Tick();
}

void ResManager::OnDestroy() {
    HOOK(this);
    StopRoutines();
    DisposeLua();
    if (Tol::inst().resManager == this) Tol::inst().resManager = nullptr; // objects that end later mustn't use it
}
