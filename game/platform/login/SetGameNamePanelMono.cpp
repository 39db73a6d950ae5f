// Asks a new player for a name; the gate starts the game once the server has accepted it. Players who aren't new, but
// have picked the wrong provider, can go back to the gate.
#include "engine/ui/widgets/InputField.h"
#include "game/config/PlayerName.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginGateMono.h"
#include "game/platform/login/LoginManager.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(SetgamenamepanelNode, "SetGameNamePanel", mask, inp_name, btn_submit, btn_changeAccount);

// Whether the channel can log in with another account. If it can't, it would return with the same one.
static bool HasOtherAccounts() { return LoginManager::isThirtyLogin() || LoginManager::isOfficialLoginUI(); }

class SetGameNamePanelMono : public Screen<SetGameNamePanelMono, SetgamenamepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SetGameNamePanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        n.inp_name.InputField()->SetRoom(WidestName,
                                         [] { FeedBackTips(Tolvan::W5::Common::ErrorCode::NicknameLength); });
        n.inp_name.InputField()->spaces = false; // so the player sees at once that names have none
        n.inp_name.InputField()->onEnter.Add({this, [this](const std::string&) { ClickDoNameChange(); }});
        n.inp_name.InputField()->Edit();
        n.btn_submit.click([this] { ClickDoNameChange(); });
        n.btn_changeAccount.show(HasOtherAccounts()).click([this] { OnClickChangeAccount(); });
    }

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        reply(OperationCode::SetNickName, [this](auto request) { OnNameChangeBack(request); });
    }

    void ClickDoNameChange() {
        HOOK(this);
        m_nickName = n.inp_name.text();
        std::erase(m_nickName, ' ');
        if (m_nickName.empty() || m_nickName == DataCenter::Instance()->User->Name) return tips(words::NeedsNewName);
        send::SetNickName(m_nickName);
    }

    void OnNameChangeBack(Ptr<Tolvan::W5::Net::Request> req) {
        HOOK(this, req);
        DataCenter::Instance()->User->Name = m_nickName;
        CloseThis();
        if (auto* gate = dynamic_cast<LoginGateMono*>(GUIScreenManager::GetScreenFromName("LoginGatePanel").get()))
            gate->EnterGame();
    }

    void OnClickChangeAccount() {
        HOOK(this);
        SDKManager::Instance()->LogOut(true);
    }

    std::string m_nickName;
};
SCREEN(SetGameNamePanelMono, KEEPS(SetGameNamePanelMono, m_nickName));
