// Lays out notices and lines of chat on the template "ChatPanel". The game has no chat: unless a script does, nothing
// opens this screen, fills its list or sends anything.
#pragma once
#include "game/ui/kit/Screen.h"

namespace Tolvan::W5::Common {
struct ProtoMsg;
}

WIDGET_MAP(ChatpanelNode, "ChatPanel", Content, btn_send, inp_nameinput1, ScrollView, Viewport, lbl_waitfortext1,
           lbl_changename1, btn_title1, lbl_title1, btn_title1_active, lbl_title1_active, btn_title2, btn_title2_active,
           btn_title3, btn_title3_active, lbl_waitfortext, lbl_changename, inp_nameinput);
WIDGET_MAP(ChatitemNode, "ChatItem", lbl_sysNotice, spr_sysChat, playerChat, spr_tx, lbl_name, lbl_time, spr_content,
           lbl_content, lbl_sysChat);

class ChatPanelMono : public Screen<ChatPanelMono, ChatpanelNode> {
public:
    using ProtoMsg = Tolvan::W5::Common::ProtoMsg;
    static constexpr ScreenInfo Info{.asset = "ChatPanel"};
    static constexpr int NoticesTab = 1;

    void Start() override;
    void RefreshUI();
    void RefreshItemDetails(SceneObject& line, Ptr<ProtoMsg> msg);
    void OnClickSend();

    std::vector<Ptr<ProtoMsg>> m_listMsg;
};
