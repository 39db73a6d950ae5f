// The screen of a battle. It is opened before the scene loads and stays to the end. It holds the HUD, the overlay and
// the banners of passive skills, and shows the name plate of a boss and the mask of a break itself.
#pragma once
#include "game/ui/kit/GUIScreenBaseMono.h"

class BattleMainMono;
class BattleUIMono;
class PassiveSkillMono;

namespace engine {
class TextMesh;
}

class BattlePanelMono : public GUIScreenBaseMono {
public:
    static constexpr ScreenInfo Info{.asset = "battlePanel"};

    std::vector<std::string> PreloadAssets() const override;
    void RegisterCallBack() override;
    void PreloadAssetComplete() override;

    void BattleMainShow(const Value::List& args); // whether the HUD is shown
    void BattleBossName(const Value::List& args); // whether the plate is shown, and the name
    void BreakBossMask(const Value::List& args);  // whether the mask is shown

    Ref<SceneObject> BattleMainPanel, BattleUI, PassiveName, BreakMask;
    // These three are null until the screen has loaded what it needs.
    Ref<BattleMainMono> battleMainMono;
    Ref<BattleUIMono> battleUIMono;
    Ref<PassiveSkillMono> m_passiveSkillMono;
    Ref<SceneObject> bossName;
    Ref<engine::TextMesh> lbl_bossName;
};
