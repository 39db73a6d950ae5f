// Loads assets by name. Requests for the same name share one load. An asset is released a second after its last user is
// gone, unless it gets a new one in that second.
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

    // The request always completes, perhaps before this returns; with an empty name it is ignored. `type` overrides the
    // one in the catalogue.
    void LoadRes(const std::string& name, Ptr<LoadEvent> loadEvent, LoadingPriority priority,
                 const std::type_info* type = nullptr);
    Ptr<AssetHolder> GetLoadedAssetHolder(const std::string& name) const; // null if there is none
    bool IsLoaded(const std::string& name) const;

    void AssetRelease(Ptr<AssetHolder> holder); // called when its last user is gone
    void CheckAssetInvalidRef();                // releases assets whose users have vanished
    void ClearAll();                            // forgets everything; pending requests get no asset

    void DontDestroyResLoad(); // loads what is always needed, then ends the game's initialisation

    // ---- the tables of the game's content, and before them the hot-fix scripts. Each load starts with empty tables
    // and ends by calling the facade: ExcelDataInitComplete, or LanguageInitComplete for what an update's screens need.
    void InitExcelData();
    void InitLanguageExcel();
    Routine LoadExcel();
    Routine LoadInitUpdateExcel();
    Routine TolvanLoadExcel();
    Routine LoadSingleExcel(DataEnum kind, Action<> endAction = {}); // `endAction` runs even without the table
    std::string GetExcelRecordName(const std::string& tableName) const;
    Routine LuaLoading();
    void DisposeLua();

    void Start() override;
    void Update() override;
    void OnDestroy() override;

    OrderedMap<std::string, Ptr<AssetHolder>> assetHolderDic; // each acquired with the label "default"
    float waitRelease = 1;
    Ptr<PreLoad> m_preLoad;
    engine::ScriptTable scriptEnv; // all scripts share it
    Action<> m_luaClearAct;        // the scripts' own clean-up

private:
    friend class LoadEvent;
    Ptr<AssetLoadingContext> TolvanLoadRes(const std::string& name, LoadingPriority priority,
                                           const std::type_info* type);
    void Loaded(const std::string& name, const Ptr<AssetHolder>& holder);
    void RunScripts(const LuaFixData& scripts);
    Routine ReleaseConfirm(Ptr<AssetHolder> holder);
    void Forget(const Ptr<AssetHolder>& holder);

    OrderedMap<std::string, std::vector<Ptr<LoadEvent>>> m_waitLoadDic; // a name is in it while it is being loaded
    std::unordered_map<uint64_t, int> lastTimeDic; // the latest request of each component that wants only that one
    RoutineHandle loadingTables_;
    int lastTime_ = 0;   // never reused, or an old request could pass for the latest
    int generation_ = 0; // a load that began before ClearAll isn't delivered after it
};
