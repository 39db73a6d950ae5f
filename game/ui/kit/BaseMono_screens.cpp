// Messages, the making and moving of objects, the player's things, help and sounds.
#include "engine/content/Template.h"
#include "engine/io/Preferences.h"
#include "engine/object/Layers.h"
#include "engine/object/Scene.h"
#include "engine/tween/Tween.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/Constants.h"
#include "game/story/guide/TutorialMono.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

using engine::Preferences;

// ---- messages

void BaseMono::TextTips(int word, int _okId, Action<> action, int _canelId, int _titleId,
                        const Value::List& arguments) {
    HOOK(word, _okId, action, _canelId, _titleId, arguments);
    Tol::inst().TipsText(word, _okId, std::move(action), _canelId, _titleId, arguments);
}

void BaseMono::FeedBackTips(int word) {
    HOOK(word);
    Notify(NotifyConst::TIPS_UI_FEED_BACK, {word});
}

void BaseMono::SetTitleQuit(int title, Action<> quit, Component* screen, int guideId, bool isShowHome) {
    HOOK(title, quit, screen, guideId, isShowHome);
    Notify(NotifyConst::SET_TITLE_QUIT, {title, screen, guideId, isShowHome});
    Tol::inst().dataCache->m_quitAct = std::move(quit);
}

// ---- objects

UIData& BaseMono::GetUIData(SceneObject& object) {
    HOOK_RETURN(object);
    return object.GetOrAdd<UIData>();
}

void BaseMono::AddChild(const std::string& name, SceneObject* parent, Tol::LoadDelegate complete,
                        const Value::List& data, Action<> failed) {
    HOOK(name, parent, complete, data, failed);
    Tol::inst().AddChild(name, parent, std::move(complete), data, std::move(failed));
}

SceneObject& BaseMono::AddChild(const engine::Template& template_, SceneObject* parent) {
    HOOK_RETURN(template_, parent);
    return Tol::AddChild(template_, parent);
}

Ref<SceneObject> BaseMono::AddChildSync(const std::string& name, SceneObject* parent) {
    HOOK_RETURN(name, parent);
    return Tol::inst().AddChildSync(name, parent);
}

void BaseMono::SetParentZero(SceneObject* child, SceneObject* parent, bool _smoothMove, float _moveTime) {
    HOOK(child, parent, _smoothMove, _moveTime);
    if (!child || !parent) return;
    Transform& place = child->GetTransform();
    const bool plain = place.LocalScale() == Vector3{1, 1, 1};
    place.SetParent(&parent->GetTransform());
    if (_smoothMove)
        engine::Tween::LocalPosition(place, {0, 0, 0}, _moveTime > 0 ? _moveTime : SmoothMoveDuration);
    else
        place.SetLocalPosition({0, 0, 0});
    if (plain) place.SetLocalScale({1, 1, 1});
}

void BaseMono::DestroyEnhance(SceneObject* object) {
    HOOK(object);
    if (!object) return;
    if (engine::Scene::Count() == 1 && object->Parent()) object->GetTransform().SetParent(nullptr);
    Destroy(object);
}

void BaseMono::DestroyAllChild(SceneObject* object) {
    HOOK(object);
    if (!object) return;
    for (int i = object->ChildCount(); i-- > 0;)
        if (i < object->ChildCount()) DestroyEnhance(&object->Child(i));
}

void BaseMono::Setlayer(SceneObject& object, const std::string& layer) {
    HOOK(object, layer);
    std::string& home = GetUIData(object).m_layerName;
    if (home.empty()) home = layer == LayerConst::hide ? std::string(engine::LayerName(object.Layer())) : layer;
    object.SetLayer(engine::LayerOf(layer));
}

void BaseMono::ResetLayer(SceneObject& object) {
    HOOK(object);
    if (const std::string& home = GetUIData(object).m_layerName; !home.empty()) object.SetLayer(engine::LayerOf(home));
}

// ---- the player's things

Ptr<HeroInfo> BaseMono::GetHeroInfo(int heroId) {
    HOOK_RETURN(heroId);
    auto& heroes = DataCenter::Instance()->Heros;
    auto hero = heroes.find(heroId);
    return hero == heroes.end() ? nullptr : hero->second;
}

bool BaseMono::GetLvExpdata(int level, Ptr<ExpData>& row) {
    HOOK_RETURN(level, engine::hook::Out(row));
    auto& levels = Tol::inst().Expdict();
    auto found = levels.find(level);
    row = found == levels.end() ? nullptr : found->second;
    return bool(row);
}

std::string BaseMono::GetHeadIconName(int headIcon) {
    HOOK_RETURN(headIcon);
    auto row = DataCenter::HeadDataOf(headIcon);
    return row ? row->icon1 : "";
}

bool BaseMono::IsSectionOpening(int missionId) {
    HOOK_RETURN(missionId);
    return DataCenter::Instance()->IsSectionOpening(missionId);
}

bool BaseMono::IsSectionClear(int missionId) {
    HOOK_RETURN(missionId);
    return DataCenter::Instance()->IsSectionClear(missionId);
}

void BaseMono::OpenReadyPanel(const MissionData& mission) {
    HOOK(mission);
    auto& cache = *Tol::inst().dataCache;
    cache.LastChapter = mission.chapter;
    cache.missionID = mission.id;
    GUIScreenManager::ShowScreen("ReadyPanel", {}, nullptr, true);
}

// ---- help and sounds

void BaseMono::CheckForTutorial(int guideId) {
    HOOK(guideId);
    IsCheckHelp(guideId, true);
    GUIScreenManager::ShowScreen("TutorialPanel", [guideId](Ref<GUIScreen> screen) {
        if (auto* pages = dynamic_cast<TutorialMono*>(screen.get())) pages->TransGuideId(guideId, false);
    });
}

bool BaseMono::IsCheckHelp(int guideId, bool _save) {
    HOOK_RETURN(guideId, _save);
    constexpr auto* key = GamePlayerInfomation::kTUTORIALMARK;
    const std::string seen = Preferences::GetText(key);
    const bool known = BaseData::SplitToInt32HashSet(seen, '|').contains(guideId);
    if (_save && !known)
        Preferences::SetText(key, seen.empty() ? std::to_string(guideId) : Format("{0}|{1}", seen, guideId));
    return _save || known;
}

void BaseMono::SoundPlay(int sound) {
    HOOK(sound);
    if (auto manager = Tol::inst().soundManager) manager->Play(sound);
}

void BaseMono::SoundPlay_SysConfig(int key) {
    HOOK(key);
    if (key == 0) return;
    auto& row = Tol::inst().dataManager.TryGet<SysconfData>(key);
    if (int sound = 0; row && engine::TryParse(row->value, sound)) SoundPlay(sound);
}
