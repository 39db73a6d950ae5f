// The profile of the current hero: their picture, what they like and dislike, and their story.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(HerodetailpanelNode, "HeroDetailPanel", spr_girl_show, lbl_heroName, lbl_race, spr_race, lbl_age,
           lbl_birthday, lbl_good, lbl_hate, lbl_liking, lbl_character, lifeScroll, lbl_life, lbl_cv, lbl_painter);

class HeroDetailPanelMono : public Screen<HeroDetailPanelMono, HerodetailpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "HeroDetailPanel", .title = 80130067};

    engine::Color BackgroundColorMask() const override {
        HOOK_RETURN(this);
        return TolvanExtensions::HalfAlpha;
    }

    int m_currentHeroId() const {
        HOOK_RETURN(this);
        return Tol::inst().dataCache->m_currentHeroId;
    }

    void Start() override {
        HOOK(this);
        ShowDetail();
    }

    void ShowDetail() {
        HOOK(this);
        auto& tol = Tol::inst();
        auto& actor = tol.GetExcelData<ActorData>(m_currentHeroId());
        if (!actor) return;
        auto say = [&](const UINode& label, int word) { label.text(word ? tol.Word(word) : ""); };
        const auto outfit = heroes::OutfitOf(*actor);
        heroes::ShowPose(n.spr_girl_show, outfit.get());
        n.lbl_heroName.text(actor->NameByWord());
        n.lbl_race.text(heroes::RaceWords + actor->race);
        n.spr_race.sprite(Format("race{0}", actor->race));
        say(n.lbl_painter, outfit ? outfit->theAuthor : 0);

        auto& show = tol.GetExcelData<ActorshowData>(actor->actorShowId);
        if (!show) return;
        n.lbl_age.text(std::to_string(show->age));
        say(n.lbl_birthday, show->birthday);
        say(n.lbl_character, show->character);
        say(n.lbl_hate, show->hate);
        say(n.lbl_liking, show->like);
        say(n.lbl_good, show->taste);
        say(n.lbl_cv, show->cv);
        say(n.lbl_life, show->characterBackground);
    }

    void OnClickClose() override {
        HOOK(this);
        BackLastResName();
        Screen::OnClickClose();
    }
};
SCREEN(HeroDetailPanelMono);
