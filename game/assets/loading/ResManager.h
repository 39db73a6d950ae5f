// The one door to assets by name. One load serves all who ask for a name meanwhile. An asset is let go a second after
// its last user, unless somebody takes it again in that second.
//
//   Tol::inst().resManager->LoadRes("Fireball", event, LoadingPriority::HIGH, &typeid(engine::Template));
#pragma once
#include "engine/script/Interpreter.h"
#include "game/assets/loading/AssetLocation.h"
#include "game/config/DataEnum.h"

class AssetHolder;
class AssetLoadingContext;
class LoadEvent;
class LuaFixData;
class PreLoad;

class ResManager : public Component {
public:
    ResManager();
    ~ResManager() override;

    // The request always ends, perhaps before this returns; with an empty name it is ignored. A type replaces the one
    // the catalogue knows.
    void LoadRes(const std::string& name, Ptr<LoadEvent> loadEvent, LoadingPriority priority,
                 const std::type_info* type = nullptr);
    Ptr<AssetHolder> GetLoadedAssetHolder(const std::string& name) const; // or none
    bool IsLoaded(const std::string& name) const;

    void AssetRelease(Ptr<AssetHolder> holder); // its last user is gone
    void CheckAssetInvalidRef();                // lets go what lost its users without a word
    void ClearAll();                            // forgets everything; who still waits gets no asset

    void DontDestroyResLoad(); // loads what is always needed, then ends the game's initialisation

    // ---- the tables of the game's content, and before them the hot-fix scripts. Each load begins with empty tables
    // and ends with a call of the facade: ExcelDataInitComplete, or LanguageInitComplete for what an update's screens
    // need.
    void InitExcelData();
    void InitLanguageExcel();
    Routine LoadExcel();
    Routine LoadInitUpdateExcel();
    Routine TolvanLoadExcel();
    Routine LoadSingleExcel(DataEnum kind, Action<> endAction = {}); // also of one that is missing
    std::string GetExcelRecordName(const std::string& tableName) const;
    Routine LuaLoading();
    void DisposeLua();

    void Start() override;
    void Update() override;
    void OnDestroy() override;

    OrderedMap<std::string, Ptr<AssetHolder>> assetHolderDic; // each held by "default"
    float waitRelease = 1;
    Ptr<PreLoad> m_preLoad;
    engine::ScriptTable scriptEnv; // all scripts share it
    Action<> m_luaClearAct;        // their own clean-up

private:
    friend class LoadEvent;
    Ptr<AssetLoadingContext> TolvanLoadRes(const std::string& name, LoadingPriority priority,
                                           const std::type_info* type);
    void Loaded(const std::string& name, const Ptr<AssetHolder>& holder);
    void RunScripts(const LuaFixData& scripts);
    Routine ReleaseConfirm(Ptr<AssetHolder> holder);
    void Forget(const Ptr<AssetHolder>& holder);

    OrderedMap<std::string, std::vector<Ptr<LoadEvent>>> m_waitLoadDic; // a name is in it while it is being loaded
    std::unordered_map<uint64_t, int> lastTimeDic; // the latest request of each component that wants only that
    RoutineHandle loadingTables_;
    int lastTime_ = 0;   // never used again, or an old request could pass for the latest
    int generation_ = 0; // a load that began before ClearAll isn't delivered after it
};
