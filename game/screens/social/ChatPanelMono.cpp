#include "game/screens/social/ChatPanelMono.h"

#include "game/data/DataTool.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/CampaignRecords.h"

CLASS(ChatPanelMono, Base<GUIScreenBaseMono>, KEEPS(ChatPanelMono, m_listMsg));

namespace {
enum { WriteSomething = 80431015, TimeAndNotice = 80431022 };
enum { Notice = 1, PlayerChat = 2, SystemChat = 3 };
} // namespace

void ChatPanelMono::Start() {
    HOOK(this);
    on(NotifyConst::SYS_NOTICE, [this](auto&) {
        if (m_currentTag == NoticesTab) RefreshUI();
    });
    n.btn_send.click([this] { OnClickSend(); });
}

void ChatPanelMono::RefreshUI() {
    HOOK(this);
    each<ChatitemNode>(n.Content, m_listMsg, [this](auto& line, auto& msg) { RefreshItemDetails(line.Owner(), msg); });
}

void ChatPanelMono::RefreshItemDetails(SceneObject& line, Ptr<ProtoMsg> msg) {
    HOOK(this, line, msg);
    if (msg->Type < Notice || msg->Type > SystemChat) return engine::LogError("Error ProtoMsg Type :{0}", msg->Type);
    auto& item = BaseNode::Of<ChatitemNode>(line);
    item.lbl_sysNotice.show(msg->Type == Notice);
    item.playerChat.show(msg->Type == PlayerChat);
    item.spr_sysChat.show(msg->Type == SystemChat);
    if (msg->Type == Notice)
        item.lbl_sysNotice.text(TimeAndNotice, msg->Time.Text("HH:mm"), DataTool::ToNoticeString(msg));
}

void ChatPanelMono::OnClickSend() {
    HOOK(this);
    if (m_currentTag != NoticesTab && engine::Trim(n.inp_nameinput1.text()).empty()) tips(WriteSomething);
}
