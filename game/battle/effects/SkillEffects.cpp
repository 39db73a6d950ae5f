#include "game/battle/effects/SkillEffects.h"

#include "game/battle/Battle.h"
#include "game/battle/effects/BoardEffects.h"
#include "game/battle/effects/DisplacementEffects.h"
#include "game/battle/effects/UnitEffects.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

static BaseSkillEff* OfType(int type, int id, engine::Object* raider) {
    switch (type) {
    case 1015: return battle.New<SkillEff_1015>(id, raider);
    case 1016: return battle.New<SkillEff_1016>(id, raider);
    case 1018: return battle.New<SkillEff_1018>(id, raider);
    case 4000: return battle.New<SkillEff_4000>(id, raider);
    case 4002: return battle.New<SkillEff_4002>(id, raider);
    case 4003: return battle.New<SkillEff_4003>(id, raider);
    case 4004: return battle.New<SkillEff_4004>(id, raider);
    case 4005: return battle.New<SkillEff_4005>(id, raider);
    case 4008: return battle.New<SkillEff_4008>(id, raider);
    case 4009: return battle.New<SkillEff_4009>(id, raider);
    case 4010: return battle.New<SkillEff_4010>(id, raider);
    case 9000: return battle.New<SkillEff_9000>(id, raider);
    case 9001: return battle.New<SkillEff_9001>(id, raider);
    case 9002: return battle.New<SkillEff_9002>(id, raider);
    case 9004: return battle.New<SkillEff_9004>(id, raider);
    default: return battle.New<BaseSkillEff>(id, raider);
    }
}

BaseSkillEff* MakeSkillEff(int skillEffID, engine::Object* raider) {
    const auto& row = Tol::inst().GetExcelData<SkilleffData>(skillEffID);
    if (!row) return nullptr;
    BaseSkillEff* effect = OfType(row->type, skillEffID, raider);
    return effect->isBroken ? nullptr : effect;
}
