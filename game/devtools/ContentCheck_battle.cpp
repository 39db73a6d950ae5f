// What battles ask of figures: the animations, bones and skins that rows name, and the rows that events name.
#include "game/Common.h"

#include "engine/content/Assets.h"
#include "engine/skeleton/Skeleton.h"
#include "game/config/DataManager.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/ContentCheck.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"

#include <algorithm>

using namespace engine;

namespace {

std::string Lacks(const Skeleton& figure, std::string_view what, const std::string& name) {
    const bool has = name.empty() || (what == "bone"   ? figure.FindBone(name) >= 0
                                      : what == "skin" ? bool(figure.FindSkin(name))
                                                       : figure.FindAnimation(name) != nullptr);
    return has ? "" : Format("{0} has no {1} \"{2}\"", figure.name, what, name);
}

// The shows of its own skills, its chains, its weapon at every level, and of skills that any of these gives it.
OrderedSet<int> ShowsOf(const DataManager& all, const ActorData& actor, const WeaponData* weapon) {
    std::vector<std::string> skills = Split(actor.skillId1 + "|" + actor.skillId2, "|", true);
    for (auto& id : Split(actor.skillRelease, "|", true))
        if (auto& chain = all.TryGet<SkillreleaseData>(ToInt(id)))
            for (auto& step : Split(chain->skillChain, "|", true)) skills.push_back(Split(step, "*")[0]);
    for (size_t level = 1; weapon && level <= Split(weapon->MaxWeaponSkillLevel, "|").size(); ++level)
        for (int first : {weapon->skillId, weapon->skillId2})
            if (first > 0) skills.push_back(std::to_string(first + int(level)));

    OrderedSet<int> shows;
    for (size_t i = 0; i < skills.size(); ++i) {
        auto& skill = all.TryGet<SkillData>(ToInt(skills[i]));
        for (auto& id : Split(skill ? skill->skillEff : "", "|", true)) {
            auto& effect = all.TryGet<SkilleffData>(ToInt(id));
            if (!effect) continue;
            shows.insert(effect->skillShowId);
            if (effect->type == 4003 && std::ranges::find(skills, effect->parameterA) == skills.end())
                skills.push_back(effect->parameterA);
        }
    }
    return shows;
}

} // namespace

void ContentCheck::CheckBody(const DataManager& all, const ActorData& actor, const WeaponData* weapon,
                             const std::string& model) {
    const auto figure = Assets::Load<Skeleton>(model);
    if (!figure || actor.location == ActorData::Monitor) return;
    auto tell = [&](DataEnum table, int row, const std::string& missing) {
        if (!missing.empty()) Tell(Find(table)->file, Format("row {0}: {1}", row, missing));
    };

    const ActorshowData& show = *all.TryGet<ActorshowData>(actor.actorShowId);
    std::vector<std::string> animations{show.startAni,     show.changeAni,     show.partDestroy1,  show.partDestroy2,
                                        show.partDestroy3, show.partDestroy12, show.partDestroy13, show.partDestroy23};
    if (actor.IsBoss()) animations.push_back(AniConst::SHOW);
    for (int type = int(AniType::IDLE1); type <= int(AniType::DOWN1); ++type)
        animations.push_back(TolvanExtensions::GetAniName(show, AniType(type)));
    for (auto& name : animations) tell(DataEnum::Actorshow, show.id, Lacks(*figure, "animation", name));

    for (int id : ShowsOf(all, actor, weapon))
        if (auto& row = all.TryGet<SkillshowData>(id)) {
            tell(DataEnum::Skillshow, id, Lacks(*figure, "animation", row->fireAni));
            for (auto& skin : {row->passiveSkin, row->desSkin})
                tell(DataEnum::Skillshow, id, Lacks(*figure, "skin", skin));
        }

    for (auto& id : Split(actor.plug, "|", true)) {
        auto& part = all.TryGet<BosspartData>(ToInt(id));
        if (!part) continue;
        tell(DataEnum::Bosspart, part->id, Lacks(*figure, "bone", part->effBone));
        tell(DataEnum::Bosspart, part->id, Lacks(*figure, "skin", part->breakSkin));
        tell(DataEnum::Bosspart, part->id, Lacks(*figure, "animation", part->breakProcessAni));
        const Animation* breaking = figure->FindAnimation(part->breakProcessAni);
        const std::string event = "skin_" + part->breakSkin;
        if (breaking && !part->breakSkin.empty() && !std::ranges::count(breaking->events, event, &AnimationEvent::name))
            tell(DataEnum::Bosspart, part->id, Format("\"{0}\" has no event \"{1}\"", breaking->name, event));
    }
}

void ContentCheck::CheckEffects() {
    const Table& table = *Find(DataEnum::Eff);
    for (auto& one : table.rows) {
        auto& row = static_cast<const EffData&>(*one);
        const auto figure = Assets::Load<Skeleton>(row.effModel);
        if (!figure) continue;
        for (auto& name : {row.effAni, row.leftEffAni})
            if (std::string missing = Lacks(*figure, "animation", name); !missing.empty())
                Tell(table.file, Format("row {0}: {1}", row.id, missing));
        if (row.scale == 0) Tell(table.file, Format("row {0}: it can't be seen without a scale", row.id));
    }
}

void ContentCheck::CheckEvents() {
    for (auto& [path, name] : Assets::BuiltIn().Contents()) {
        const auto figure = path.ends_with(".skeleton") ? Assets::Load<Skeleton>(path) : nullptr;
        if (!figure) continue;
        for (auto& animation : figure->animations)
            for (auto& event : animation.events) {
                auto pieces = Split(event.name, "_");
                pieces.resize(3);
                std::string missing = pieces[0] == "addeff"      ? MissingPiece(pieces[1], "@Eff")
                                      : pieces[0] == "soundplay" ? MissingPiece(pieces[1], "@Sound")
                                      : pieces[0] == "skin"      ? Lacks(*figure, "skin", pieces[1])
                                      : pieces[0] == "play"      ? Lacks(*figure, "animation", pieces[1])
                                                                 : "";
                if (missing.empty() && pieces[0] == "addeff") missing = Lacks(*figure, "bone", pieces[2]);
                if (!missing.empty()) Tell(path, Format("{0}, event {1}: {2}", animation.name, event.name, missing));
            }
    }
}
