// A thing that lies on one cell and sets off its effects once: when a unit ends its side's turn on it, or when its time
// is up. The director makes props, counts them and decides when they go off.
#pragma once
#include "game/Common.h"

class BaseSkillEff;
class EffInfo;
class PropPlayMono;
class SkillEffPlay;
struct PropData;
namespace Tolvan::W5::Common {
struct PropInfo;
}

class PropNews : public engine::Object {
public:
    explicit PropNews(Ptr<Tolvan::W5::Common::PropInfo> _propInfo); // from a battle's record
    // A `_duration` of 0 means the row's. At (-1, -1) it takes a random free cell; without one, it stays off the board.
    PropNews(int _propId, Vector2 _place, float _duration);

    void CreateProp(); // shows it
    // If the time is up and that sets off the prop, returns true and its play. A prop that waits for a unit just
    // disappears.
    bool RoundTurnHalf(SkillEffPlay*& _skillEffPlay);
    SkillEffPlay* GetSkillEffPlay();
    std::vector<BaseSkillEff*> GetBaseSkillEffAll(); // new ones on each call
    void DestroyProp();                              // only the first call has an effect

    int CurrentID() const;
    void SetCurrentID(int value);
    const Ptr<PropData>& m_propData() const;
    float duration() const; // rounds; 0 or less means for ever
    void Setduration(float value);
    float m_startRound() const;
    void Setm_startRound(float value);
    int m_group() const;
    void Setm_group(int value);
    Vector2 m_place() const;
    void Setm_place(Vector2 value);
    int RemainingTime() const;

    Ptr<Tolvan::W5::Common::PropInfo> m_propInfo;
    Ref<PropPlayMono> m_propPlayMono;
    EffInfo* m_eff = nullptr;
    bool isDestroyed = false;

private:
    Vector2 place;

public:
    using Private = MEMBERS(PropNews, place);
};
