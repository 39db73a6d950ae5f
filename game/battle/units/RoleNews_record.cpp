// The part of a unit's state that the battle's record shares.
#include "game/battle/units/RoleNews.h"

#include "game/battle/view/RoleMono.h"
#include "game/net/wire/BattleRecords.h"

int RoleNews::newsID() const {
    HOOK_RETURN(this);
    return m_fightUnit->Id;
}

int RoleNews::FirstActorID() const {
    HOOK_RETURN(this);
    return m_fightUnit->ActorId1;
}

int RoleNews::lv() const {
    HOOK_RETURN(this);
    return m_fightUnit->Lv;
}

int RoleNews::group() const {
    HOOK_RETURN(this);
    return m_fightUnit->Group;
}

int RoleNews::Hp() const {
    HOOK_RETURN(this);
    return m_fightUnit->Hp;
}

int RoleNews::ShieldValue() const {
    HOOK_RETURN(this);
    return m_fightUnit->ShieldValue;
}

int RoleNews::cdTime() const {
    HOOK_RETURN(this);
    return m_fightUnit->CdTime;
}

void RoleNews::SetcdTime(int value) {
    HOOK(this, value);
    m_fightUnit->CdTime = value;
    if (m_roleMono) m_roleMono->RefreshCD();
}

int RoleNews::actionTimes() const {
    HOOK_RETURN(this);
    return m_fightUnit->ActionTimes;
}

void RoleNews::SetactionTimes(int value) {
    HOOK(this, value);
    m_fightUnit->ActionTimes = value;
}

float RoleNews::startRound() const {
    HOOK_RETURN(this);
    return m_fightUnit->StartRound;
}

void RoleNews::SetstartRound(float value) {
    HOOK(this, value);
    m_fightUnit->StartRound = value;
}

float RoleNews::duration() const {
    HOOK_RETURN(this);
    return m_fightUnit->Duration;
}

void RoleNews::Setduration(float value) {
    HOOK(this, value);
    m_fightUnit->Duration = value;
}

int RoleNews::extraMaxHp() const {
    HOOK_RETURN(this);
    return m_fightUnit->ExtraMaxHp;
}

void RoleNews::SetextraMaxHp(int value) {
    HOOK(this, value);
    m_fightUnit->ExtraMaxHp = value;
}

int RoleNews::extraAtk() const {
    HOOK_RETURN(this);
    return m_fightUnit->ExtraAtk;
}

void RoleNews::SetextraAtk(int value) {
    HOOK(this, value);
    m_fightUnit->ExtraAtk = value;
}

int RoleNews::extraPdef() const {
    HOOK_RETURN(this);
    return m_fightUnit->ExtraPdef;
}

void RoleNews::SetextraPdef(int value) {
    HOOK(this, value);
    m_fightUnit->ExtraPdef = value;
}

int RoleNews::extraMdef() const {
    HOOK_RETURN(this);
    return m_fightUnit->ExtraMdef;
}

void RoleNews::SetextraMdef(int value) {
    HOOK(this, value);
    m_fightUnit->ExtraMdef = value;
}

int RoleNews::killerNewsId() const {
    HOOK_RETURN(this);
    return m_fightUnit->KillerNewsId;
}

void RoleNews::SetkillerNewsId(int value) {
    HOOK(this, value);
    m_fightUnit->KillerNewsId = value;
}

int RoleNews::lastRaider() const {
    HOOK_RETURN(this);
    return m_fightUnit->LastRaider;
}

void RoleNews::SetlastRaider(int value) {
    HOOK(this, value);
    m_fightUnit->LastRaider = value;
}

bool RoleNews::currentToRight() const {
    HOOK_RETURN(this);
    return m_fightUnit->CurrentToRight;
}

void RoleNews::SetcurrentToRight(bool value) {
    HOOK(this, value);
    m_fightUnit->CurrentToRight = value;
}

int RoleNews::fashionId() const {
    HOOK_RETURN(this);
    return m_fightUnit->FashionId;
}

void RoleNews::SetfashionId(int value) {
    HOOK(this, value);
    m_fightUnit->FashionId = value;
}

Vector2 RoleNews::m_realPlace() const {
    HOOK_RETURN(this);
    return data_place;
}

void RoleNews::Setm_realPlace(Vector2 value) {
    HOOK(this, value);
    data_place = value;
    m_fightUnit->X = int(value.x);
    m_fightUnit->Y = int(value.y);
}
