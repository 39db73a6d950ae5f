// Helpers for everything on the screen, and for what many screens look up.
//
//   TolvanExtensions::SetTextExt(*label, LevelWord, {hero.Level});
//   TolvanExtensions::SetSprite(*icon, row->icon);
#pragma once
#include "game/Common.h"

#include <optional>

class BaseNode;
class EquipInfo;
class HeroInfo;
class LoadEvent;
class RoleNews;
enum class AniType : int;
struct ActorData;
struct ActorshowData;
struct FashionData;
struct ItemData;
struct RechargeData;
struct SkillData;
struct SkilleffData;
struct WeaponData;

namespace Tolvan::W5::Common {
struct ProtoCharge;
struct ProtoRank;
struct ProtoRival;
} // namespace Tolvan::W5::Common
namespace engine {
class Camera;
class Figure;
class Font;
class Image;
class Pose;
class SpriteRenderer;
class TextMesh;
class Tween;
struct DateTime;
struct PlayedAnimation;
struct Rect;
struct Skin;
} // namespace engine

class TolvanExtensions {
public:
    using LoadDelegate = Action<Ref<SceneObject>, const Value::List&>;
    static constexpr engine::Color HalfAlpha{0, 0, 0, 0.5f};

    // ---- objects
    static void SetActiveCheck(const Ref<SceneObject>& object, bool _isActive);
    template <class T> static T& GetOrAddComponent(SceneObject& object) { return object.GetOrAdd<T>(); }
    template <class T> static Ref<T> GetSafeComponent(const SceneObject& object) { // logs an error if there is none
        T* found = object.Get<T>();
        if (!found) TellNoComponent(object, typeid(T));
        return found;
    }
    // By exact name, also among inactive objects; the object itself is tried first. Logs an error if there is none.
    static Ref<SceneObject> GetSelfChild(SceneObject& parent, const std::string& name, bool isShowError = true);
    template <class T> static Ref<T> GetSelfChildComponent(SceneObject& parent, const std::string& name) {
        auto child = GetSelfChild(parent, name);
        return child ? GetSafeComponent<T>(*child) : nullptr;
    }
    template <class T> static Ref<T> GetSelfChildComponent(const Component& parent, const std::string& name) {
        return GetSelfChildComponent<T>(parent.Owner(), name);
    }
    static void SetChildLayer(SceneObject& object, const std::string& layer); // including everything below it
    static void CanvasSort(SceneObject& object, int order); // draws it and everything below it at this order
    static int GetCanvaOrder(const SceneObject& object);

    // ---- texts. The font for the player's language is loaded first; until then the old text stays.
    static void SetTextExt(engine::TextMesh& text, const std::string& content);
    static void SetTextExt(engine::TextMesh& text, int wordId, const Value::List& arguments = {});
    // "<out>" gives the text an outline: "ff0000<out>text" or "te<out>ff0000<out>xt".
    static void SetOutText(engine::TextMesh& text, const std::string& content);
    static void SetTextMeshComplete(Ptr<LoadEvent> event);
    static bool NeedsFont(const engine::Font* present); // there is none, or one for another language
    static void LoadFont(const Ptr<LoadEvent>& event);  // the one for the player's language
    // Types the text letter by letter; by default at the speed of all dialogue.
    static engine::Tween DoTextTypeWriter(engine::TextMesh& text, const std::string& endValue,
                                          std::optional<float> duration = {});

    // ---- sprites by name. Only the last request for an image is shown, and only its callback runs. An image is
    // invisible until it has a sprite.
    static void SetSprite(engine::SpriteRenderer& renderer, const std::string& name, LoadDelegate loadDelegate = {});
    // A scale above 0 gives the image the size of the sprite times that scale; 0 leaves its size.
    // With `isWait` the sprite is only loaded; AssetCount::UseAsset shows it.
    static void SetSprite(engine::Image& image, const std::string& name, LoadDelegate loadDelegate = {},
                          float _scale = 0, bool isWait = false);
    static void SpriteRendererComplete(Ptr<LoadEvent> event);
    static void ImageComplete(Ptr<LoadEvent> event);

    // The asset's name in the language of texts: "icon__cn" becomes "icon__jp" if there is such an asset, else it ends
    // in "__cn". A name without "__" stays the same.
    static std::string ResNameByLanguage(const std::string& name);

    // ---- the screen
    // The size of a camera that shows the whole width of the board, whatever the screen. It is the same for each
    // camera.
    static float GetScaleOrthographicSize(Ref<engine::Camera> camera);
    static void GetWebViewMargin(const engine::Rect& rect, float& left, float& right, float& top, float& bottom);
    static bool CurrentUISence(); // the menu scene is open

    // ---- figures. A name with "__" stands for the animation in the player's language, like the names of assets.
    // Throws if the figure doesn't have it.
    using Entry = Ptr<engine::PlayedAnimation>;
    static Entry SetAnimationEx(engine::Figure& figure, int track, const std::string& name, bool loop);
    static Entry AddAnimationEx(engine::Figure& figure, int track, const std::string& name, bool loop, float delay);
    static void PlaySkeletonAni(SceneObject& object, int track, const std::string& name, bool loop);
    static Ptr<engine::Skin> CloneSkin(const engine::Skin& skin);
    static void AttachAllRetainOld(engine::Skin& newSkin, const engine::Pose& skeleton, const engine::Skin& oldSkin);
    static std::string GetAniName(const ActorshowData& actorShow, AniType aniType);
    static std::string GetActorAniName(int actorId, AniType aniType);

    // ---- short texts
    static std::string Append(const std::string& format, const Value::List& texts);
    static std::string Append_str(const std::string& format, const Value::List& texts);
    static std::string SkillNameColor(const std::string& text);
    static std::string SkillNameColor_str(const std::string& text);
    static std::string Gray(const std::string& text);
    static std::string Gray_str(const std::string& text);
    static std::string FinalName(const Tolvan::W5::Common::ProtoRival& rival);
    static std::string FinalName(const Tolvan::W5::Common::ProtoRank& rank);
    static int WeekOfYear(const engine::DateTime& date); // weeks start on Monday; the first is the first full one
    static void ShowStar(BaseNode& node, int star);

    // ---- products and items
    static std::string ProductIdentifier(const RechargeData& row);          // its name in the stores
    static bool isBoxItem(const ItemData& item);                            // it contains something
    static bool isCanBuy(const Tolvan::W5::Common::ProtoCharge& charge);    // its limit isn't reached yet
    static OrderedMap<int, int> GetSplitedMaterial(const EquipInfo& equip); // items and counts from taking it apart
    // What taking these pieces of the player's equipment apart yields: items and counts.
    static OrderedMap<int, int> GetSplitedMaterialByEquips(const std::vector<std::string>& equipIds);

    // ---- ranges of skills: cells as seen from a unit that faces right, "1*0|2*0". "0" reaches everywhere.
    using Range = OrderedSet<Vector2>;
    static Range StrToHashSetRangeV2(const std::string& range, bool _currentToRight = true);
    static Range StrToHashSetRangeV2_str(const std::string& range, bool _currentToRight = true);
    static std::vector<Vector2> StrToListRangeV2(const std::string& range, bool _currentToRight = true);
    static std::vector<Vector2> StrToListRangeV2_str(const std::string& range, bool _currentToRight = true);
    static OrderedSet<std::string> StrToRangeStr(const std::string& range);
    static OrderedSet<std::string> StrToRangeStr_str(const std::string& range);
    static OrderedSet<std::string> SkillEffRangeStr(const SkilleffData& effect);
    static const Range& SkillEffRangeV2(const SkilleffData& effect, bool _currentToRight = true); // front and back
    static const Range& SkillEffRangeV2_noex(const SkilleffData& effect, bool _currentToRight = true);
    static void AddSetting(std::vector<std::vector<std::string>>& ranges, const std::string& range);
    static bool IsValidPlace(Vector2 place); // on the board

    // ---- the rows for a skill and for a hero's looks; null if there is none
    static Ptr<SkilleffData> Skill(const WeaponData& weapon, const HeroInfo* heroInfo); // at the hero's level, or 1
    static Ptr<SkilleffData> Main(const SkillData* skill);
    static bool GetFashionData(const ActorData* actor, Ptr<FashionData>& fashion);

    // ---- units of a battle; both return false for null
    static bool IsHaveMono(const RoleNews* roleNews);                               // it has a view
    static bool HaveSkillShow(const RoleNews* roleNews, Ptr<FashionData>& fashion); // a hero whose outfit has a pose

private:
    static void TellNoComponent(const SceneObject& object, const std::type_info& type);
};
