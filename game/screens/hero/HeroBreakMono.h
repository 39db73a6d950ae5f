// The board on which a hero at the cap of their star pays for the next one. It is no screen: its owner, the hero
// screen, copies the template "HeroBreak" onto itself and names the hero before the first frame.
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
    void TestAni(); // the show of a break, without a request
    void DelayBreakEffFinish();
    void ShowTemp(); // a tap cuts the show short
    void ShowTempTrue();
    void HideTemp();

    Ptr<HeroInfo> prohero;
    Ptr<ActorData> acdata;
    Ptr<ActorshowData> asdata;
    Ptr<FashionData> m_fashion;
    bool canbreak = true;
    Ptr<const Tolvan::W5::Common::Requirement> br; // the price of the next star, or none
    float effdelay = 0.2f;                         // seconds of one material's flight
    std::vector<Ref<SceneObject>> effitemlist;
    SceneObject* herospine() const; // or none

private:
    struct Column { // what a star makes of the hero; beside it what the next one will
        const UINode &mostLevel, &attack, &defence, &health, &runeDefence;
    };
    void ShowValues(const Column& column, const ActorbreachData* star, int level); // empty without a star
    void ShowPrice();
    void Fly(float scale, float firstWait);
    Routine FlyOne(Ref<SceneObject> icon, float wait);
    void After(float seconds, void (HeroBreakMono::*step)());
    void StopShow();

    std::vector<RoutineHandle> show_;
};
