// The lobby, where the player chooses what to do. So far it shows its template and plays its music.
#include "game/ui/kit/GUIScreenBaseMono.h"

class HomePanelMono : public GUIScreenBaseMono {
public:
    static constexpr TolvanEngine::ScreenInfo Info{.asset = "HomePanel", .music = Tol::SYS_bgm_home};
    int SysConfig_BGM_ID() const override { return Info.music; }
};
SCREEN(HomePanelMono);
