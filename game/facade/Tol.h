// The game's facade, through which the subsystems meet: notifications by key, the answers of the game server and of the
// web by their code, the managers, and the count of loads that are still under way.
//
//   Tol::inst().Notify(NotifyConst::TIPS_UI_FEED_BACK, {words::AllSet});
//
// Components register through BaseMono, which removes their callbacks when they are destroyed.
#pragma once
#include "game/config/DataManager.h"
#include "game/facade/Listeners.h"

class AssetCount;
class BaseExtensions;
class BattleCenter;
class BattleConfigExtra;
class BattleManager;
class BattleStatistics;
class DataCache;
class EffManager;
class GlobalUIManager;
class GuideCheck;
class NodeManager;
class ResManager;
class RewardManager;
class SoundManager;
class StartTestData;
enum class BuildRetail : int;
enum class LanguageType : int;
struct ActorshowData;
struct ExpData;
struct GuidenoviceData;
struct RechargeData;
struct RechargelimitData;
struct SkilleffData;
struct ValidatingProduct;

namespace Tolvan::W5::Common {
enum class OperationCode : int16_t;
struct OpInfo;
struct ProtoViewItem;
} // namespace Tolvan::W5::Common
namespace TolvanEngine::Net {
class HttpRequest;
}
namespace engine {
class Interpreter;
class Template;
class WebRequest;
struct DateTime;
} // namespace engine

class Tol : public engine::Object {
public:
    using OutlivesRoutines = void;
    using NotifyDelegate = Action<const Value::List&>;
    using OnProccessRequestFinish = Action<Ptr<Tolvan::W5::Net::Request>>;
    using OnHttpRequestFinish = Action<Ptr<TolvanEngine::Net::HttpRequest>>;

    Tol();
    ~Tol();
    static Tol& inst();
    void Log(const std::string& text, int level = 0); // for scripts to replace

    // ================ the start
    // Builds the root that all scenes share and loads the tables, then runs `whenDone`; at once if the root is there
    // already.
    void Init(Action<> whenDone = {});
    void CreateManagers();               // puts the managers on the root, once
    void ReLoadExcel(Action<> whenDone); // reads the tables anew after an update
    void LanguageInitComplete();         // runs when the words that an update needs are loaded
    void ExcelDataInitComplete();        // runs when all tables are loaded
    // The last step of the start: runs once the tables and the assets that every screen needs are loaded.
    void FinalInitCallBack();
    Action<> act;                      // the `whenDone` of Init or ReLoadExcel
    bool isUpdate = false;             // the game starts with an update, which only needs the table of words
    static void CheckFrameRate();      // sets the frame rate that the player has chosen
    static bool CheckGameNeedUpdate(); // if there is an update, tells the player and returns true
    static void RunAssetUpdate();

    // ================ the end of a session
    static void GameRestart(); // forgets the session and goes back to the first scene
    static void GameLogout(bool changeAccount);
    static void ClearAllAsset();
    void ResetUserSetting(); // before another player logs in

    // ================ texts by the ids of words. The arguments replace {0}, {1}...
    std::string Word(int id, const Value::List& arguments = {}) const;
    template <class... A>
        requires(sizeof...(A) > 0 && (std::constructible_from<Value, const A&> && ...))
    std::string Word(int id, const A&... arguments) const {
        return Word(id, Value::List{Value(arguments)...});
    }
    bool HasWord(int id) const;
    std::string ColorWord(const std::string& color, int id, const Value::List& arguments = {}) const; // "ff0000"
    static std::string GetQualityColorText(const std::string& text, int quality);
    static int GetRandomLoadingGameTips(); // the id of a word

    // ================ the message box
    // 0 stands for the default OK, cancel or title; with a cancel of -1 there is no cancel button.
    void TipsText(int word, int ok = 0, Action<> action = {}, int cancel = -1, int title = 0,
                  const Value::List& arguments = {});
    void TipsTextWithCustomText(const std::string& content, const std::string& ok = "", Action<> action = {},
                                const std::string& cancel = "", const std::string& title = "",
                                const Value::List& arguments = {}); // "" stands for the default, or no cancel button
    void TipsError(const std::string& message, int errorCode = 0);
    void TipsCommandsError(int command);        // why the game server closed the session
    std::string TipsSysconfOffDescribe(int id); // why a feature is closed
    bool IsEquipOverload();                     // true if there is room for equipment; tells the player if not

    // ================ features and editions
    static bool VersionOpen(std::string_view editions); // true if a list like "2001|2002" contains this build's edition
    static bool BuildRetailConfirm(BuildRetail edition);
    bool isSysconfOn(int id) const;
    bool GetSysconfValue(std::string_view key, std::string& value) const;
    void Refresh_SysBtnConfig();
    Signal<> m_sysBtnConfig; // buttons that check again whether they are open
    static bool GetBoolConfig(std::string_view key, bool fallback);
    static void SetBoolConfig(std::string_view key, bool on);
    static std::string NewKey(std::string_view id); // the preference that marks something as new
    static std::string NewKey(int id) { return NewKey(std::to_string(id)); }
    static void NoNew(std::string_view id);

    // ================ languages
    LanguageType language{}, languageCV{};               // of texts, of voices
    static constexpr const char* defaultLanguage = "cn"; // for animations that lack the present one
    static LanguageType GetDefaultLanguage();
    void SetLanguageType(LanguageType value);
    void SetLanguageCVType(LanguageType value);
    void InitGetValidLanguages();   // reads those for texts from the system's settings
    void InitGetValidLanguagesCV(); // reads those for voices from the system's settings
    std::vector<LanguageType> ValidLanguages;
    static bool IsLanguage(std::string_view table); // true if the table exists once for each language
    std::string m_fontName() const;
    std::string m_fontSDFName() const;

    // ================ heroes
    void OrderHeroList(); // fills DataCache::m_HeroList anew
    // Plays the next animation of the session's list.
    void PlayClickHeroAnimation(const ActorshowData& hero, SceneObject* figure);
    const OrderedMap<int, Ptr<ExpData>>& Expdict(); // by level
    OrderedMap<int, Ptr<ExpData>> m_expdict;

    // ================ battles
    static constexpr float Dir = 1.2f;       // the side of a cell in the world
    static int PlaceOrder(float x, float y); // the sorting order at a place: units in front are drawn later
    static int ActOrder(float x, float y);   // the sorting order of the unit that acts
    static int CompareV2(Vector2 a, Vector2 b);
    int RandomValue(int position, float& value) const; // returns the next position; `value` gets its number
    int m_randomCount = 0;
    bool IsAtkSkillEff(const SkilleffData& effect) const;
    bool isInBattle() const;
    bool isAIEnable(int groupID) const; // the computer plays that side
    bool m_weather() const;
    void Setm_weather(bool on);
    static constexpr bool m_isBattleEditor = false; // for scripts

    // ================ stories
    void Dialog(int id, Action<> whenDone = {});
    bool m_isPlayMoreTimes() const; // stories are told again in missions that are done
    void Setm_isPlayMoreTimes(bool on);
    void LetterboxGUIDelegate(float completion); // gives cutscenes a picture of 16:9; with 0 they fill the window
    static float Cutscene_CINEBOX_SIZE();        // pixels that bars take above and below a cutscene
    static float GetCutscene_CINEBOX_SIZE();

    // ================ screens
    // Does nothing unless a script replaces it. GUIScreenManager opens screens.
    static void ShowScreen(const std::string& assetName, Action<> shown = {});
    static std::string GetBackgroundName(int group);
    float m_longClickTime() const;
    float p_longClickTime = 1; // seconds

    // ================ waits for routines, in scripts
    static constexpr engine::Pause Wait4QuarterSecond{engine::Pause::GameTime, 0.25};
    static constexpr engine::Pause waitForFrameEnd{engine::Pause::FrameEnd};

    // ================ rewards
    // Shows the player what an answer has granted, if anything. With `_playItemAni` loose items are revealed one by one
    // before their list.
    void ShowReward(const Ptr<Tolvan::W5::Net::Request>& _req, bool _playItemAni = false);
    void ShowReward(const Ptr<Tolvan::W5::Common::OpInfo>& info, bool _playItemAni = false);
    void ShowReward(const std::vector<Ptr<Tolvan::W5::Common::ProtoViewItem>>& list, bool _playItemAni = false);

    // ================ what the facade owns
    Ptr<DataCache> dataCache; // what screens pass to each other
    BattleConfigExtra& m_battleConfigExtra();
    std::unique_ptr<engine::Interpreter> luaenv; // runs the hot-fix scripts

    // ================ notifications
    // Listeners run at once, in the order added; those added or removed meanwhile count from the next time on. An error
    // in one ends the delivery and reaches the caller.
    void AddNotifyListener(std::string_view key, NotifyDelegate listener);
    void RemoveNotifyListener(std::string_view key, const NotifyDelegate& listener);
    void Notify(std::string_view key, const Value::List& arguments = {});

    // ================ answers of the game server, once the player's data has taken them in
    void RegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code, OnProccessRequestFinish callback);
    void UnRegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code,
                                        const OnProccessRequestFinish& callback);
    void DataProccessCallBack(Ptr<Tolvan::W5::Net::Request> request); // passes on a finished one

    // ================ answers of the web, by the name of the call: "API_Mail"
    void RegisterHttpCallBack(std::string_view code, OnHttpRequestFinish callback);
    void UnRegisterHttpCallBack(std::string_view code, const OnHttpRequestFinish& callback);
    void DoHttpCallBack(Ptr<TolvanEngine::Net::HttpRequest> request); // passes on a finished one, failed or not

    // ================ the device, the channel and the statistics log
    std::string deviceUniqueIdentifier() const;
    std::string deviceModel() const;
    std::string advertisingIdentifier() const; // may be empty
    static std::string GetMd5Hash(const std::string& text);
    static std::string m_url(); // the address of the statistics log; "" if there is none
    void SeverAddUp(bool skipped, int id, const std::string& name); // logs how a dialogue or a step of the guide ended
    std::vector<std::shared_ptr<engine::WebRequest>> statisticsUnderWay;

    // ================ a player's first steps
    void LoginEnd();   // goes home, or on with the opening and the trial battles of a new player
    bool isSkipTest(); // the trials are over; begins them if they are not
    void GotoTutorial();
    Ptr<StartTestData> m_StartTestData; // null outside the trials
    int testIndex = 0;
    bool isPlayedOpeningCutScene = false;
    GuideCheck& m_guideCheck(); // made on first use
    void OpenGuide(const Ptr<GuidenoviceData>& step);
    void SaveGuide(const Ptr<GuidenoviceData>& step); // marks its group as done
    static void CheckShowReview();                    // asks for a review in the store when the time has come
    void Show_QA_JP();                                // the contact pages of two editions
    void Show_QA_EN();
    void InitExitUI(); // gives Android's own exit question its texts

    // ================ purchases for real money
    static void StoreLoadProductList();
    void Charge(Ptr<RechargeData> recharge); // asks the player first
    void PurchaseProduct(const std::string& productID, const Value& extra);
    void ChargeError(); // tells the player that no payment is possible
    static float GetRechargePrice(int rechargeID);
    static std::string GetRechargeLocalizedPrice(int rechargeID);
    static std::string GetLocalizedPrice(int rechargeID, const std::string& productID, const std::string& fallback);
    static bool GetRMBLocalizedPrice(int rechargeID, std::string& price);
    static Ptr<ValidatingProduct> GetProductFormRechargeData(int rechargeID);
    bool GetRechargeLimit();              // finds RechargeLimit by the player's age; false if there is none
    Ptr<RechargelimitData> RechargeLimit; // null if there is none
    std::vector<Ptr<RechargelimitData>> AllRechargeLimits;
    static std::string GetPlatform();
    static std::string GetCountryName();

    // ================ reminders that the device shows while the game is closed
    static void CheckAllLocalNotification();   // plans all reminders anew
    static void CheckPauseLocalNotification(); // plans the reminder of full energy
    static void CheckOnceLocalNotification();  // plans reminders with a date, a time of day or weekdays
    static void LocalNotification(const std::string& id, engine::DateTime time, const std::string& title,
                                  const std::string& body, double repeat, const std::string& icon);

    // ================ loads under way
    void LoadUp();
    void LoadDown(); // raises LoadComplete after the last load
    int num = 0;
    Signal<> LoadComplete;

    // ================ copies of templates by name; a skeleton works as one
    // `complete` gets the copy and `data`, unless the parent has been destroyed meanwhile. If there is no such
    // template, `failed` runs instead.
    using LoadDelegate = Action<Ref<SceneObject>, const Value::List&>;
    void AddChild(const std::string& name, SceneObject* parent, LoadDelegate complete, const Value::List& data = {},
                  Action<> failed = {});
    Ref<SceneObject> AddChildSync(const std::string& name, SceneObject* parent); // null if it isn't loaded yet
    static SceneObject& AddChild(const engine::Template& template_, SceneObject* parent);
    void GUIResLoadASync(const std::string& name, Action<Ref<SceneObject>> loaded); // null without such a template
    static class AssetCount& AssetCount(SceneObject& object);                       // added if it has none

    // ================ configuration tables
    // Row types are named after their tables: ItemData for Item. A missing row is logged and gives null.
    template <class T> const Ptr<T>& GetExcelData(int id) const { // 0 gives null and isn't logged
        if (auto* row = dataManager.Find<T>(id)) [[likely]]
            return *row;
        if (id) TellNoRow(T::Kind, id);
        return DataManager::None<T>();
    }
    template <class T> Ptr<const DataManager::Table<T>> GetExcelDic() const { // all rows, in order
        auto table = dataManager.TryGetAll<T>();
        if (!table) TellNoTable(T::Kind);
        return table;
    }
    Ptr<BaseData> GetBaseData(int id) const; // of any table
    DataManager dataManager;

    // ================ managers: null before they are made and once they are gone
    Ref<SceneObject> TolvanKing;
    Ref<ResManager> resManager;
    Ref<BattleManager> battleManager; // null outside a battle
    Ref<BattleCenter> battleCenter;   // null outside a battle
    Ref<NodeManager> nodeManager;     // null outside a battle
    Ref<BattleStatistics> m_battleStatistics;
    Ref<SoundManager> soundManager;
    Ref<EffManager> effManager;
    Ref<::GlobalUIManager> GlobalUIManager;
    BaseExtensions& m_extensions(); // jumps between screens; made on first use
    Ref<RewardManager> rewardManager;

    // ================ item ids, with their values in `game/config/KnownIds.h`
    static const int GoldId, CrystalID, EnergyId, HonourId;
    static const int EquipSplitID, DowngradeItemID, MarkSplitID, FashionGoldID;

    // ================ rows of the system settings: background music
    static constexpr int SYS_bgm_gate = 94930004, SYS_bgm_home = 94930005, SYS_bgm_other = 94930009;

    // ================ scenes, preferences and first ids of tables
    static constexpr const char* BattleSence = "battle";
    static constexpr const char* UISence = "Empty";
    static constexpr const char* homeActorId = "tol_homeActorId";
    static constexpr int m_randomId = 95000001;
    static const int m_chapterCVCId; // the chapter of the ranked exam

    OrderedMap<std::string, NotifyEvent> notifyDic;
    OrderedMap<Tolvan::W5::Common::OperationCode, NetEvent> netDic;
    OrderedMap<std::string, Signal<Ptr<TolvanEngine::Net::HttpRequest>>> HttpDic;

private:
    Ref<BaseExtensions> p_extensions;
    bool started_ = false, m_resetDataCache = false;
    Ptr<BattleConfigExtra> battleConfigExtra_;

    [[gnu::cold]] static void TellNoRow(DataEnum kind, int id);
    [[gnu::cold]] static void TellNoTable(DataEnum kind);
};
