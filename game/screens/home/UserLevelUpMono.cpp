// Celebrates the player's new level: what it does for their energy, what it unlocks, and what comes next. Screens that
// hand out experience open it while DataCache::levelisup is set.
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/platform/channels/SDKManager.h"
#include "game/ui/kit/LevelEffects.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

WIDGET_MAP(UserleveluppanelNode, "UserLevelUpPanel", obj_endshow, eff_playerup, eff_playerup1, lbl_newlevel,
           lbl_energylimitb4, lbl_energylimitaf, lbl_nowenergyb4, lbl_nowenergyaf, obj_nowopen, lbl_openxt,
           lbl_nextopen);

static constexpr int AtLevel = 80330000, OpenNow = 80330001, Fanfare = 86001000;

class UserLevelUpMono : public Screen<UserLevelUpMono, UserleveluppanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "UserLevelUpPanel", .layer = GUILayerType::Second};

    LevelEffects ledict;
    Ptr<LeveleffectData> lvaf, lvb4; // of the new level, and of the old one

    void Start() override {
        HOOK(this);
        const auto user = DataCenter::Instance()->User;
        ledict.Read();
        lvaf = ledict.At(user->Level);
        lvb4 = ledict.At(user->Level - 1);
        n.lbl_newlevel.text(std::to_string(user->Level - 1));
        n.lbl_energylimitb4.text(std::to_string(lvb4->maxSpirit));
        n.lbl_energylimitaf.text(std::to_string(lvaf->maxSpirit));
        n.lbl_nowenergyb4.text(std::to_string(user->Energy() - lvb4->upgradeSpirit));
        n.lbl_nowenergyaf.text(std::to_string(user->Energy()));
        ShowFeatures();
        SoundPlay(Fanfare);
        PlayUISkeletonAni(n.eff_playerup.SceneObject().get(), 0, "in", false, "loop");
        PlayUISkeletonAni(n.eff_playerup1.SceneObject().get(), 0, "in1", false, "loop1");
        StartRoutineSafeExt(ShowUpInfo(0.35f));
    }

    void ShowFeatures() {
        HOOK(this);
        auto& tol = Tol::inst();
        n.obj_nowopen.show(lvaf->openWordId > 0);
        if (lvaf->openWordId > 0) n.lbl_openxt.text(OpenNow, tol.Word(lvaf->openWordId));
        n.lbl_nextopen.show(lvaf->nextWordId > 0);
        if (lvaf->nextWordId < 1) return;
        const auto next = std::ranges::find(ledict.rows, lvaf->nextWordId, [](auto& row) { return row->openWordId; });
        n.lbl_nextopen.text(AtLevel, next == ledict.rows.end() ? 0 : (*next)->level, tol.Word(lvaf->nextWordId));
    }

    // The number changes, and from then on a press anywhere closes the popup.
    Routine ShowUpInfo(float seconds) {
        HOOK_ROUTINE(this, seconds);
        co_await Seconds(seconds);
        n.lbl_newlevel.text(std::to_string(DataCenter::Instance()->User->Level));
        SDKManager::Instance()->OnUpdateRoleInfo();
        UIEventListener::Get(Owner(), false).onClick = Action<SceneObject&>::Of<&UserLevelUpMono::CloseLevelUp>(this);
    }

    void CloseLevelUp(SceneObject& pressed) {
        HOOK(this, pressed);
        Tol::inst().dataCache->levelisup = false;
        CloseThis();
    }

    // However it is closed, the new level has been celebrated.
    void OnClosing() override {
        HOOK(this);
        Tol::inst().dataCache->levelisup = false;
        Screen::OnClosing();
    }
};
SCREEN(UserLevelUpMono, KEEPS(UserLevelUpMono, ledict, lvaf, lvb4));
