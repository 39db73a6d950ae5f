// The title screen, which waits for the first touch. So far it shows its template and plays its music.
#include "game/ui/kit/GUIScreenBaseMono.h"

class LoginGateMono : public GUIScreenBaseMono {
public:
    static constexpr TolvanEngine::ScreenInfo Info{.asset = "LoginGatePanel", .music = Tol::SYS_bgm_gate};
    int SysConfig_BGM_ID() const override { return Info.music; }
};
SCREEN(LoginGateMono);
