// The base of the game's components. Whatever it registers with the facade is removed when it is destroyed, and its
// routines can also run while its object is inactive.
//
//   AddNotifyListener(NotifyConst::HP_CHANGE, [this](const Value::List& args) { Show(args[0].To<int>()); });
//   RegisterDataProccessCallBack(OperationCode::HeroLevelUp,
//   Tol::OnProccessRequestFinish::Of<&HeroPanel::OnLevelUp>(this));
//
// A class with clean-up of its own overrides OnDestroyBefore or OnDestroyAfter; one that overrides OnDestroy calls the
// base's.
#pragma once
#include "game/facade/Tol.h"

class AssetCount;
class EquipItemMono;
class HeroInfo;
class UIData;
enum class PROPERTY : int;
struct ActorbreachData;
struct MissionData;

namespace engine {
class Image;
}

class BaseMono : public Component {
public:
    static constexpr float SmoothMoveDuration = 0.2f;

    BaseMono();
    ~BaseMono() override;

    // ---- notifications
    void AddNotifyListener(std::string_view key, Tol::NotifyDelegate listener); // a key can have several
    static void Notify(std::string_view key, const Value::List& arguments = {});
    void RemoveAllNotify();

    // ---- answers of the game server, for which screens say reply(), and of the web. The first callback for a code
    // stays until it is unregistered; later ones are ignored. Classes other than BaseMono register with Tol.
    void RegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code, Tol::OnProccessRequestFinish callback);
    void UnRegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code);
    void RegisterHttpRequestCallBack(std::string_view name, Tol::OnHttpRequestFinish callback);
    void UnRegisterHttpRequestCallBack(std::string_view name);
    void RemoveAllNetCache();
    void RemoveAllHttpCache();

    // ---- routines. On an inactive object, or if forced, they run on the resource manager and still end with this
    // component.
    RoutineHandle StartRoutineSafeExt(Routine routine, bool forceSafe = false);
    void StopAllResRoutine();
    void Invoke(Action<> action, float seconds);
    Routine YieldWaitExecute(Action<> action, float seconds);
    Routine BlockClickEvent(float seconds); // clicks are ignored while it runs

    // ---- finding by exact name, also among inactive objects. The object itself is tried first.
    static Ref<SceneObject> GetChildByName(SceneObject& parent, std::string_view name);
    Ref<SceneObject> GetSelfChild(std::string_view name);
    template <class T> static Ref<T> GetSafeComponent(SceneObject& object) { // logs an error if there is none
        T* found = object.Get<T>();
        if (!found) ReportNoComponent(object, typeid(T));
        return found;
    }
    template <class T> static Ref<T> GetChildComponentByName(SceneObject& parent, std::string_view name) {
        auto child = GetChildByName(parent, name);
        return child ? GetSafeComponent<T>(*child) : nullptr;
    }
    template <class T> Ref<T> GetSelfChildComponent(std::string_view name) {
        return GetChildComponentByName<T>(Owner(), name);
    }

    // ---- messages: a box with the defaults of Tol::TipsText, and a line that disappears by itself
    static void TextTips(int word, int _okId = 0, Action<> action = {}, int _canelId = -1, int _titleId = 0,
                         const Value::List& arguments = {});
    static void FeedBackTips(int word);
    // Sets the title, help and home button of the top bar; `quit` is called when the player goes back there.
    static void SetTitleQuit(int title, Action<> quit, Component* screen, int guideId, bool isShowHome);

    // ---- objects. Without a template of that name `complete` isn't called, but `failed` is.
    static UIData& GetUIData(SceneObject& object); // what its screen has stored on it
    static void AddChild(const std::string& name, SceneObject* parent = nullptr, Tol::LoadDelegate complete = {},
                         const Value::List& data = {}, Action<> failed = {});
    static SceneObject& AddChild(const engine::Template& template_, SceneObject* parent = nullptr);
    static Ref<SceneObject> AddChildSync(const std::string& name, SceneObject* parent = nullptr); // see Tol
    static void SetParentZero(SceneObject* child, SceneObject* parent, bool _smoothMove = false, float _moveTime = 0);
    static void DestroyEnhance(SceneObject* object); // also leaves its parent at once
    static void DestroyAllChild(SceneObject* object);
    static void Setlayer(SceneObject& object, const std::string& layer); // ResetLayer restores the first visible one
    static void ResetLayer(SceneObject& object);

    // ---- looks
    static void SetSprite(SceneObject* object, const std::string& name, float scale = 0);
    static void SetRaceIcon(engine::Image& image, int race);
    static bool PlaySkeletonAni(SceneObject* object, int track, const std::string& name, bool loop,
                                const std::string& next = ""); // `next` follows in a loop
    static bool PlayUISkeletonAni(SceneObject* object, int track, const std::string& name, bool loop,
                                  const std::string& next = "");
    static void BtnState(SceneObject& button, bool _isActive, bool _includeChild = false,
                         engine::Color color = {0, 0, 0, 0});
    static void ImageGray(SceneObject& parent, bool gray, engine::Color color = {0, 0, 0, 0});
    static void ReplaceMultilanguage(SceneObject& top); // labels that are named after a word show that word
    static std::string FixNumber(int count);            // "" below 1
    static std::string GetQualityColorText(const std::string& text, int quality);
    static engine::Color GetQualityColor(int quality);
    static std::string GetPropertyUI(PROPERTY property); // the name of its sprite
    static Vector3 StrToV3(std::string_view text);       // "1|2|3" or "1*2*3"

    // ---- the player's things
    static Ptr<HeroInfo> GetHeroInfo(int heroId); // null for one that isn't theirs
    static bool GetLvExpdata(int level, Ptr<ExpData>& row);
    static std::string GetHeadIconName(int headIcon);
    static bool GetActorBreachData(int heroId, int star, SceneObject* starRow, Ptr<ActorbreachData>& row);
    static bool IsSectionOpening(int missionId);
    static bool IsSectionClear(int missionId);
    static void OpenReadyPanel(const MissionData& mission);
    static void SetItemObject(SceneObject& item, int id, int count = 0);
    // The icon at index `_index` below the parent, created if there are fewer; hidden for the id 0.
    static Ref<EquipItemMono> EquipItemShow(SceneObject* parent, int itemId, int itemCount, bool _isClick = false,
                                            bool _isShowTurn = false, const Value& _info = {}, bool _received = false,
                                            int _index = 0);
    static void SetUpRange(SceneObject* grid, const std::string& range, const std::string& sprite); // 15 x 7 cells

    // ---- pages of help, and sounds
    static void CheckForTutorial(int guideId);
    static bool IsCheckHelp(int guideId, bool _save = false); // whether the player has seen this page
    static void SoundPlay(int sound);
    static void SoundPlay_SysConfig(int key); // the sound that this row of the system settings names

    void OnDestroy() override;
    virtual void OnDestroyBefore(); // its callbacks are still registered
    virtual void OnDestroyAfter();  // none of its callbacks or routines run any more

    std::vector<std::pair<std::string, Tol::NotifyDelegate>> notifyCache;
    std::vector<std::pair<Tolvan::W5::Common::OperationCode, Tol::OnProccessRequestFinish>> netCache;
    std::vector<std::pair<std::string, Tol::OnHttpRequestFinish>> httpCache;
    std::vector<RoutineHandle> ResRoutine;

private:
    static void ReportNoComponent(const SceneObject& object, const std::type_info& type);
};
