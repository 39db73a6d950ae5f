// Plays a list of effects, one after the other, each as long as its show lasts: a skill, a unit's passives, a prop, a
// terrain. The director keeps a stack of plays and runs one at a time. A play with an effect that reaches behind its
// user runs twice, the second time with the user turned round.
#pragma once
#include "game/Common.h"

class BaseSkillEff;
class PreLoad;

class SkillEffPlay : public engine::Object {
public:
    explicit SkillEffPlay(std::vector<BaseSkillEff*> seInfoList); // null entries are left out
    ~SkillEffPlay() override;

    void Play();             // loads what it shows and begins; called again, it begins the second pass
    void BackExecuteSkill(); // the second pass
    void ExecuteSkill();     // hands the next usable effect to the director, or ends
    Routine Updata();        // the director starts it when an effect's show begins
    Routine WaitPlayEnd();   // until the last show has run its whole length
    void PlayEnd();

    bool CurrentToRight() const; // the facing for the present effect in this pass
    bool GetFirstCurrentToRight(int skillEffID) const;

    std::unique_ptr<PreLoad> m_preload;
    std::vector<BaseSkillEff*> m_seInfoList;
    BaseSkillEff* m_seInfo = nullptr; // the effect that was taken last
    int m_maxExecute = 0;             // passes; 0 before the start
    int m_executeIndex = 0;
    bool m_isFinal = false; // the last pass
    OrderedMap<int, bool> m_firstCurrentToRight;
    int m_playNum = 0;          // the pass, from 0
    double m_startPlayTime = 0; // when the latest show with a length of its own began
    float m_playDuartion = 0;   // the length of that show

private:
    bool HandOver(BaseSkillEff& effect); // false if it is skipped
    void LetRaiderGo();
};
