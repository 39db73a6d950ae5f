// Introduces the boss of the running wave in a frame that springs open. The battle never opens it; a script can,
// by its name "BossTipsUI".
#include "engine/base/Strings.h"
#include "engine/tween/Tween.h"
#include "game/battle/director/BattleManager.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/CommonWords.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

WIDGET_MAP(BosstipsuiNode, "BossTipsUI", obj_frame, lbl_name, lbl_level, spr_icon, spr_TipsTexture, btn_close,
           ui_eff_develop);

class BossTipsMono : public Screen<BossTipsMono, BosstipsuiNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BossTipsUI"};

    void RegisterCallBack() override {
        HOOK(this);
        const auto& director = Tol::inst().battleManager;
        if (!director || !director->m_tollgate) return;
        const auto fields = engine::Split(director->m_tollgate->bossBurstPointPicture, "|"); // race, name, picture
        if (fields.size() < 3) return;
        n.lbl_name.text(engine::ToInt(fields[1]));
        n.lbl_level.text(words::LevelIs, director->m_mission()->monsterLevel);
        n.spr_icon.sprite("race" + fields[0]);
        n.spr_TipsTexture.sprite(fields[2], 1);
    }

    // A tap closes it only once it has opened.
    void OnOpened() override {
        HOOK(this);
        GUIScreenBaseMono::OnOpened();
        engine::Tween::ScaleX(*n.obj_frame.Transform(), 0, 0.5f)
            .From()
            .Ease(engine::Ease::OutBack)
            .OnComplete({this, [this] {
                             n.btn_close.color({0, 0, 0, 0.7f});
                             UIEventListener::Get(*n.btn_close.SceneObject(), false).onClick = [this](auto&) {
                                 OnClickCloseThis();
                             };
                         }});
    }

    void OnClickCloseThis() {
        HOOK(this);
        CloseThis();
    }
};
SCREEN(BossTipsMono);

// Does nothing. Templates may still carry it, and scripts may give it a behaviour.
class OLBattleMainMono : public Component {
public:
    void Start() override { HOOK(this); }
    void Update() override { HOOK(this); }
};
CLASS(OLBattleMainMono, Base<Component>);
