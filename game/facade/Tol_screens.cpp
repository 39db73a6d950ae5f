// What screens and battles share.
#include "engine/base/Strings.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/skeleton/Figure.h"
#include "game/battle/effects/EFFECT.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/platform/PlatformTools.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>
#include <cmath>

int Tol::PlaceOrder(float x, float y) {
    HOOK_RETURN(x, y);
    return int(std::nearbyint((8 - x) * 100 + (3 - y) * 1000));
}

int Tol::ActOrder(float x, float y) {
    HOOK_RETURN(x, y);
    return int(std::nearbyint((3 - y) * 1000 + 900));
}

int Tol::CompareV2(Vector2 a, Vector2 b) {
    HOOK_RETURN(a, b);
    const float difference = a.x != b.x ? a.x - b.x : a.y - b.y;
    return difference > 0 ? 1 : difference < 0 ? -1 : 0;
}

int Tol::RandomValue(int position, float& value) const {
    HOOK_RETURN(this, position, engine::hook::Out(value));
    const int next = position + 1 < m_randomCount ? position + 1 : 1;
    value = GetExcelData<RandomnumData>(m_randomId + next)->randomNum;
    return next;
}

void Tol::Dialog(int id, Action<> whenDone) {
    HOOK(this, id, whenDone);
    dataCache->m_dialogId = id;
    dataCache->m_endAct = std::move(whenDone);
    GUIScreenManager::ShowScreen("DialogPanel");
}

void Tol::ShowScreen(const std::string& assetName, Action<> shown) { HOOK(assetName, shown); }

void Tol::OrderHeroList() {
    HOOK(this);
    dataCache->p_HeroList.clear();
    auto player = DataCenter::Instance();
    if (!player) return;
    for (auto& [id, hero] : player->Heros) dataCache->p_HeroList.push_back(hero);
    std::ranges::stable_sort(dataCache->p_HeroList, {}, [](const Ptr<HeroInfo>& hero) {
        return std::pair(hero->State == HeroInfo::HeroState::Opened ? -hero->Level : hero->Id, hero->Id);
    });
}

std::string Tol::GetBackgroundName(int group) {
    HOOK_RETURN(group);
    switch (group) {
    case 1: return "uibg_task";
    case 2: return "uibg_chapter2";
    case 3: return "uibg_activitychapter";
    default: return "uibg_normalchapter";
    }
}

bool Tol::IsAtkSkillEff(const SkilleffData& effect) const {
    HOOK_RETURN(this, effect);
    int attack = 0;
    if (effect.type != AttackWithBuffs || !engine::TryParse(effect.parameterA, attack)) return false;
    auto& row = GetExcelData<SkillattackData>(attack);
    return row && (row->type == 1001 || row->type == 1002 || row->type == 1005 || row->type == 1007);
}

void Tol::PlayClickHeroAnimation(const ActorshowData& hero, SceneObject* figure) {
    HOOK(this, hero, figure);
    if (!figure) return;
    struct {
        std::string_view name, own, usual;
    } const animations[] = {{"idle1Ani", hero.idle1Ani, AniConst::IDLE1},
                            {"idle2Ani", hero.idle2Ani, AniConst::IDLE2},
                            {"runAni", hero.runAni, AniConst::RUN1},
                            {"winAni", hero.winAni, AniConst::WIN1}};
    auto& names = dataCache->moveanilist();
    dataCache->m_aniIndex = (dataCache->m_aniIndex + 1) % int(names.size());
    auto* found = std::ranges::find(animations, names[size_t(dataCache->m_aniIndex)], [](auto& a) { return a.name; });
    auto& animation = found == std::end(animations) ? animations[0] : *found;
    figure->SetActive(true);
    if (auto* player = figure->Get<engine::Figure>())
        TolvanExtensions::SetAnimationEx(*player, 0,
                                         std::string(animation.own.empty() ? animation.usual : animation.own), true);
}

// ---- bars above and below a cutscene make its picture 16:9

void Tol::LetterboxGUIDelegate(float completion) {
    HOOK(this, completion);
    engine::Cutscene::Director().viewport =
        completion == 0 ? engine::Rect{0, 0, 1, 1} : TolvanEngine::Extensions::GetScaleRect();
}

float Tol::GetCutscene_CINEBOX_SIZE() {
    HOOK_RETURN();
    const Vector2 screen = engine::Display::Size();
    return (1 - screen.x / screen.y / 1.7777778f) * screen.y * 0.5f;
}

float Tol::Cutscene_CINEBOX_SIZE() {
    HOOK_RETURN();
    static PerGame<std::optional<float>> size;
    if (!*size || ScreenUtils::isChange()) {
        ScreenUtils::Refresh();
        *size = GetCutscene_CINEBOX_SIZE();
    }
    return **size;
}

bool Tol::isInBattle() const {
    HOOK_RETURN(this);
    return bool(battleManager);
}

float Tol::m_longClickTime() const {
    HOOK_RETURN(this);
    return p_longClickTime;
}
