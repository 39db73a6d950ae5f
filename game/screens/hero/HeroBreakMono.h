// The board where a hero at the level cap of their star pays for the next star. It isn't a screen: its owner, the hero
// screen, puts a copy of the template "HeroBreak" on itself and names the hero before the first frame.
//
//   HeroBreakMono::Of(copy).TransHeroStarUp(hero);
#pragma once
#include "game/ui/kit/Screen.h"

struct ActorData;
struct ActorbreachData;
struct FashionData;

namespace Tolvan::W5::Common {
struct Requirement;
}

WIDGET_MAP(HerobreakNode, "HeroBreak", spr_herocard, obj_herostarBefore, obj_herostarAfter, obj_staruplimit,
           obj_materialgrid, btn_herobreak, lbl_btnlab, obj_upwig, btn_closebreak, lbl_lv, lbl_lvafter, lbl_addtalent,
           lbl_heroatk, lbl_heroatkafter, lbl_herohp, lbl_herohpafter, lbl_herodef, lbl_herodefafter, lbl_herores,
           lbl_heroresafter, lbl_money, obj_breakeffwig, obj_breakspine, templabelwig, lbl_diatitle, lbl_diatext,
           spr_breakcard, eff_itemin, eff_breaksucc);

class HeroBreakMono : public ScreenPart<HeroBreakMono, HerobreakNode> {
public:
    void TransHeroStarUp(Ptr<HeroInfo> h);
    void Start() override;
    void AssignElement();
    void RefreshBreakBoard();
    void CloseHeroBreak();

    // ---- the break: the materials fly into the hero, who cheers, and a banner follows
    void ClickHeroBreak();
    void HeroBreakBack(Ptr<Tolvan::W5::Net::Request> request);
    void TestAni(); // plays the animation of a break, without a request
    void DelayBreakEffFinish();
    void ShowTemp(); // a tap cuts the animation short
    void ShowTempTrue();
    void HideTemp();

    Ptr<HeroInfo> prohero;
    Ptr<ActorData> acdata;
    Ptr<ActorshowData> asdata;
    Ptr<FashionData> m_fashion;
    bool canbreak = true;
    Ptr<const Tolvan::W5::Common::Requirement> br; // the price of the next star, or null
    float effdelay = 0.2f;                         // how long each material flies, in seconds
    std::vector<Ref<SceneObject>> effitemlist;
    SceneObject* herospine() const; // null if there is none

private:
    struct Column { // the hero's values at one star; a second column shows the next star's
        const UINode &mostLevel, &attack, &defence, &health, &runeDefence;
    };
    void ShowValues(const Column& column, const ActorbreachData* star, int level); // blank if `star` is null
    void ShowPrice();
    void Fly(float scale, float firstWait);
    Routine FlyOne(Ref<SceneObject> icon, float wait);
    void After(float seconds, void (HeroBreakMono::*step)());
    void StopShow();

    std::vector<RoutineHandle> show_;
};
