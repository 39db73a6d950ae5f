// Animations of skeletal figures by name, in the player's language where there are several.
#include "engine/skeleton/FigureRenderer.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/ActorRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"

using engine::Figure;

// The animation's name in the player's language, or else in the default one. If the figure has neither, throws `fault`.
static std::string AnimationByLanguage(const Figure& figure, const std::string& name, std::string_view fault) {
    auto known = [&](const std::string& one) { return figure.skeleton && figure.skeleton->FindAnimation(one); };
    std::string wanted = name;
    if (const size_t end = name.find("__"); end != name.npos) {
        const std::string stem = name.substr(0, end + 2);
        wanted = stem + std::string(engine::NameOfValue(Tol::inst().language));
        if (!known(wanted)) wanted = stem + Tol::defaultLanguage;
    }
    if (!known(wanted)) throw std::runtime_error(Format(fault, name, figure.skeleton ? figure.skeleton->name : ""));
    return wanted;
}

TolvanExtensions::Entry TolvanExtensions::SetAnimationEx(Figure& figure, int track, const std::string& name,
                                                         bool loop) {
    HOOK_RETURN(figure.AsComponent(), track, name, loop);
    constexpr const char* fault = "Animation not found:<color=red>{0}</color> || SkeletonName : <color=red>{1}</color>";
    return figure.GetTracks().Set(track, AnimationByLanguage(figure, name, fault), loop);
}

TolvanExtensions::Entry TolvanExtensions::AddAnimationEx(Figure& figure, int track, const std::string& name, bool loop,
                                                         float delay) {
    HOOK_RETURN(figure.AsComponent(), track, name, loop, delay);
    constexpr const char* fault = "Animation not found: {0}|| SkeletonName : <color=red>{1}</color>";
    return figure.GetTracks().Add(track, AnimationByLanguage(figure, name, fault), loop, delay);
}

void TolvanExtensions::PlaySkeletonAni(SceneObject& object, int track, const std::string& name, bool loop) {
    HOOK(object, track, name, loop);
    SetActiveCheck(&object, true);
    SetAnimationEx(*engine::Checked(object.Get<engine::FigureRenderer>()), track, name, loop);
}

Ptr<engine::Skin> TolvanExtensions::CloneSkin(const engine::Skin& skin) {
    HOOK_RETURN(skin);
    return SkeletonAnimExtensions::CloneSkin(skin);
}

void TolvanExtensions::AttachAllRetainOld(engine::Skin& newSkin, const engine::Pose& skeleton,
                                          const engine::Skin& oldSkin) {
    HOOK(newSkin, skeleton, oldSkin);
    SkeletonAnimExtensions::AttachAllRetainOld(newSkin, skeleton, oldSkin);
}

std::string TolvanExtensions::GetAniName(const ActorshowData& actorShow, AniType aniType) {
    HOOK_RETURN(actorShow, aniType);
    static constexpr struct {
        AniType type;
        std::string ActorshowData::* own;
        const char* usual;
    } names[] = {
        {AniType::IDLE1, &ActorshowData::idle1Ani, AniConst::IDLE1},
        {AniType::IDLE2, &ActorshowData::idle2Ani, AniConst::IDLE2},
        {AniType::IDLE1LOSE, &ActorshowData::loseidleAni, AniConst::IDLE1LOSE},
        {AniType::IDLE1WIN, &ActorshowData::winIdleAni, AniConst::IDLE1WIN},
        {AniType::RUN1, &ActorshowData::runAni, AniConst::RUN1},
        {AniType::WIN1, &ActorshowData::winAni, AniConst::WIN1},
        {AniType::WEAK1, &ActorshowData::weakAni, AniConst::WEAK1},
        {AniType::BLOCK1, &ActorshowData::blockAni, AniConst::BLOCK1},
        {AniType::HURT1, &ActorshowData::hurtAni, AniConst::HURT1},
        {AniType::DEAD1, &ActorshowData::deadAni, AniConst::DEAD1},
        {AniType::LOSE1, &ActorshowData::loseAni, AniConst::LOSE1},
        {AniType::READY, &ActorshowData::readyAni, AniConst::READY},
        {AniType::DOWN1, &ActorshowData::downAni, AniConst::DOWN1},
    };
    auto* found = &names[0];
    for (auto& one : names)
        if (one.type == aniType) found = &one;
    if (found->type != aniType) engine::LogError("not contain {0}", engine::NameOfValue(aniType));
    const std::string& own = actorShow.*found->own;
    return own.empty() ? found->usual : own;
}

std::string TolvanExtensions::GetActorAniName(int actorId, AniType aniType) {
    HOOK_RETURN(actorId, aniType);
    auto& actor = *engine::Checked(Tol::inst().GetExcelData<ActorData>(actorId).get());
    return GetAniName(*engine::Checked(Tol::inst().GetExcelData<ActorshowData>(actor.actorShowId).get()), aniType);
}
