// The game's facade, through which the subsystems meet: notifications by key, the answers of the game server and of the
// web by their code, the managers, and the count of loads that are still under way.
//
//   Tol::inst().Notify(NotifyConst::TIPS_UI_FEED_BACK, {80270007});
//
// Components register through BaseMono, which takes their callbacks off again at their end.
#pragma once
#include "game/config/DataManager.h"
#include "game/facade/Events.h"

class AssetCount;
class BattleCenter;
class BattleManager;
class EffManager;
class GlobalUIManager;
class NodeManager;
class ResManager;
class RewardManager;
class SoundManager;
enum class LanguageType : int;

namespace Tolvan::W5::Common {
enum class OperationCode : int16_t;
}
namespace TolvanEngine::Net {
class HttpRequest;
}
namespace engine {
class Template;
}

class Tol {
public:
    using OutlivesRoutines = void;
    using NotifyDelegate = Action<const Value::List&>;
    using OnProccessRequestFinish = Action<Ptr<Tolvan::W5::Net::Request>>;
    using OnHttpRequestFinish = Action<Ptr<TolvanEngine::Net::HttpRequest>>;

    static Tol& inst();

    // ---- notifications. Listeners run at once, in the order added; those that come or go meanwhile count from the
    // next time on. An error in one ends the delivery and reaches the caller.
    void AddNotifyListener(std::string_view key, NotifyDelegate listener);
    void RemoveNotifyListener(std::string_view key, const NotifyDelegate& listener);
    void Notify(std::string_view key, const Value::List& arguments = {});

    // ---- answers of the game server, once the player's data has taken them in
    void RegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code, OnProccessRequestFinish callback);
    void UnRegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code,
                                        const OnProccessRequestFinish& callback);
    void DataProccessCallBack(Ptr<Tolvan::W5::Net::Request> request); // hands on a finished one

    // ---- answers of the web, by the name of the call: "API_Mail"
    void RegisterHttpCallBack(std::string_view code, OnHttpRequestFinish callback);
    void UnRegisterHttpCallBack(std::string_view code, const OnHttpRequestFinish& callback);

    // ---- loads under way
    void LoadUp();
    void LoadDown(); // raises LoadComplete with the last one
    int num = 0;
    Signal<> LoadComplete;

    // ---- copies of templates by name. `complete` gets the copy and `data`; without such a template it is not called.
    using LoadDelegate = Action<Ref<SceneObject>, const Value::List&>;
    void AddChild(const std::string& name, SceneObject* parent, LoadDelegate complete, const Value::List& data = {});
    static SceneObject& AddChild(const engine::Template& template_, SceneObject* parent);
    void GUIResLoadASync(const std::string& name, Action<Ref<SceneObject>> loaded); // none without such a template
    static class AssetCount& AssetCount(SceneObject& object); // added if it has none

    // ---- configuration tables. A row is named like its table: ItemData of Item. What isn't there is logged and none.
    template <class T> const Ptr<T>& GetExcelData(int id) const { // 0 means none and isn't logged
        const Ptr<T>& row = dataManager.TryGet<T>(id);
        if (!row && id) [[unlikely]]
            TellNoRow(T::Kind, id);
        return row;
    }
    template <class T> Ptr<const DataManager::Table<T>> GetExcelDic() const { // all rows, in order
        auto table = dataManager.TryGetAll<T>();
        if (!table) TellNoTable(T::Kind);
        return table;
    }
    Ptr<BaseData> GetBaseData(int id) const; // of any table
    DataManager dataManager;

    // ---- managers: none before they are made and once they are gone
    void CreateManagers(); // on a root of their own, once
    Ref<SceneObject> TolvanKing;
    Ref<ResManager> resManager;
    Ref<BattleManager> battleManager; // outside a battle there is none, as the next two
    Ref<BattleCenter> battleCenter;
    Ref<NodeManager> nodeManager;
    Ref<SoundManager> soundManager;
    Ref<EffManager> effManager;
    Ref<::GlobalUIManager> GlobalUIManager;
    Ref<RewardManager> rewardManager;

    LanguageType language{}; // of texts

    // ---- the start
    void FinalInitCallBack(); // all that is always needed is loaded
    Action<> act;             // what the start goes on with

    // ---- item ids
    static constexpr int GoldId = 43000001, CrystalID = 43000002, EnergyId = 43000003, HonourId = 43000004;
    static constexpr int EquipSplitID = 43000005, DowngradeItemID = 43220101, MarkSplitID = 43230000;
    static constexpr int FashionGoldID = 43600000;
    // ---- rows of the system settings: background music
    static constexpr int SYS_bgm_gate = 94930004, SYS_bgm_home = 94930005, SYS_bgm_other = 94930009;
    // ---- scenes, preferences and first ids of tables
    static constexpr const char* BattleSence = "battle";
    static constexpr const char* UISence = "Empty";
    static constexpr const char* homeActorId = "tol_homeActorId";
    static constexpr int m_randomId = 95000001, m_chapterCVCId = 20600000;

    OrderedMap<std::string, NotifyEvent> notifyDic;
    OrderedMap<Tolvan::W5::Common::OperationCode, NetEvent> netDic;
    OrderedMap<std::string, Signal<Ptr<TolvanEngine::Net::HttpRequest>>> HttpDic;

private:
    static void TellNoRow(DataEnum kind, int id);
    static void TellNoTable(DataEnum kind);
};
