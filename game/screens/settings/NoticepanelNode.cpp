// The widgets of a notice page, for scripts: the game itself shows its notices in "WebPanel".
#include "game/ui/kit/BaseNode.h"

WIDGET_MAP(NoticepanelNode, "NoticePanel", spr_background, spr_topbg, btn_close, lbl_title, obj_webView);
