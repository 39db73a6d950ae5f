#include "game/net/CSBehaviour.h"

#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/kit/WaitPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using namespace Tolvan::W5;
using Net::RequestExtensions;

CLASS(CSBehaviour, Base<Component>, KEEPS(CSBehaviour, OnConnect, OnClose, OnResponse, OnRequestFinish),
      Member<&CSBehaviour::m_isAutoLogin>, Call<&CSBehaviour::Disconnect>, Call<&CSBehaviour::ReConnect>,
      Call<&CSBehaviour::RequestOp>, Call<&CSBehaviour::isRequesting>, Call<&CSBehaviour::IsConnected>);

static Logger& Log() { return LogManager::NetworkLogger(); }

// What the session passes on with a report, or null if it isn't a T.
template <class T> static const T* In(const Value& object) {
    auto* shared = object.AsShared();
    return shared && *shared->type == typeid(T) ? static_cast<const T*>(shared->what.get()) : nullptr;
}

// ---- the session

void CSBehaviour::Connect(const std::string& host, int port, const std::string& token, bool isAutoLogin) {
    HOOK(this, host, port, token, isAutoLogin);
    m_isAutoLogin = isAutoLogin;
    if (m_NetworkCenter) Disconnect();
    Log().Log(logtag, Format("登录游戏 ip : {0} , port : {1}", host, port));
    m_NetworkCenter = std::make_shared<NetworkCenter>(host, port, token);
    m_NetworkCenter->Merge = [](Ptr<OpInfo> record) {
        if (auto store = DataCenter::Instance()) store->ProccessRequestRes(record);
    };
    StartNCRun();
}

void CSBehaviour::Disconnect() {
    HOOK(this);
    Log().Log(logtag, "Disconnect");
    StopNCRun();
}

void CSBehaviour::ReConnect() {
    HOOK(this);
    Log().Log(logtag, "ReConnect");
    Disconnect();
    if (m_NetworkCenter) m_NetworkCenter->Reopen();
    StartNCRun();
    m_isAutoLogin = false;
}

void CSBehaviour::StartNCRun() {
    HOOK(this);
    if (!m_NetworkCenter) return Log().LogWarning(logtag, "m_NetworkCenter is null");
    m_NetworkCenter->OnStatusChanged.Add(Action<NCStatus, Commands, Value>::Of<&CSBehaviour::OnNCStatusChanged>(this));
    running_ = StartRoutine(NCRun());
}

void CSBehaviour::StopNCRun() {
    HOOK(this);
    running_.Stop();
    if (!m_NetworkCenter) return;
    m_NetworkCenter->OnStatusChanged.RemoveOwner(this); // before it closes, so that this isn't reported
    m_NetworkCenter->ManualClose();
}

Routine CSBehaviour::NCRun() {
    HOOK_ROUTINE(this);
    Log().Log(logtag, "NetworkCenter Run");
    co_await m_NetworkCenter->Run();
    Log().Log(logtag, "NetworkCenter RunEnd");
}

void CSBehaviour::OnQuit() {
    HOOK(this);
    SingletonBehaviour::OnQuit();
    Disconnect();
}

// ---- requests

// Shows the message about the end of the session again; its button leads to the gate. Without it, players who are still
// in the game, for example because the platform has refused the logout, would press buttons that do nothing.
static void TellTheEndAgain() {
    const auto screen = GUIScreenManager::GetScreenFromName(TipsTextPanelMono::Info.asset);
    const auto* box = dynamic_cast<TipsTextPanelMono*>(screen.get());
    if (box && !box->Insists()) Tol::inst().TipsCommandsError(int(Net::Commands::CmdReLogin));
}

Ptr<Net::Request> CSBehaviour::RequestOp(Ptr<OpInfo> record) {
    HOOK_RETURN(this, record);
    if (!m_NetworkCenter) return {};
    if (m_NetworkCenter->State == NetworkCenter::NCStateShutdown) TellTheEndAgain();
    auto request = m_NetworkCenter->Send(record);
    Log().Log(logtag, "RequestOp : " + record->ToString());
    return request;
}

Routine CSBehaviour::SendRequest(Ptr<Request> request) {
    HOOK_ROUTINE(this, request);
    co_await RequestExtensions::WaitReceiveFinished(request);
}

bool CSBehaviour::isRequesting() const {
    HOOK_RETURN(this);
    return m_NetworkCenter && m_NetworkCenter->IsCached() && !m_NetworkCenter->OnlyPings();
}

bool CSBehaviour::isValid() const {
    HOOK_RETURN(this);
    if (!m_NetworkCenter) Log().LogWarning(logtag, "m_NetworkCenter is null ! Not Connect! ");
    return m_NetworkCenter != nullptr;
}

void CSBehaviour::RegisterRequestCallBack(Action<Ptr<Request>> callback) {
    HOOK(callback);
    if (auto owner = isQuiting() ? nullptr : Instance()) owner->OnRequestFinish.Add(callback);
}

void CSBehaviour::UnRegisterRequestCallBack(const Action<Ptr<Request>>& callback) {
    HOOK(callback);
    if (hasInstance() && !isQuiting()) Instance()->OnRequestFinish.Remove(callback);
}

// ---- reports from the session. One listener's error must not keep the others from getting them.

void CSBehaviour::OnNCStatusChanged(NCStatus status, Commands command, Value object) {
    HOOK(this, status, command, object);
    const auto* error = In<Net::NCError>(object);
    switch (status) {
    case NCStatus::Connected: Connect(Commands::CmdNOP); break;
    case NCStatus::Closed: Close(command); break;
    case NCStatus::Response:
        if (auto request = object.To<Ptr<Request>>(); request && request->IsFinished()) {
            Log().Log(logtag, "OnResponse OpInfo Code: " + request->ToString());
            Response(command, request->Res);
            OnRequestFinish.Guarded("CSBehaviour.OnRequestFinish", request);
        }
        break;
    case NCStatus::Log:
        if (error)
            Log().LogError(logtag, error->text);
        else if (auto* record = In<OpInfo>(object))
            Log().Log("NetCenter", record->ToString());
        else
            Log().Log("NetCenter", object.Describe());
        break;
    case NCStatus::Error:
        if (error) Log().LogError(logtag, error->text);
        Close(command);
        break;
    case NCStatus::Timeout:
        OnTimeout.Guarded("CSBehaviour.OnTimeout");
        ShowTimeoutTips();
        break;
    }
}

void CSBehaviour::Connect(Commands command) {
    HOOK(this, command);
    Log().Log(logtag, Format("OnConnect : {0}", engine::NameOfValue(command)));
    OnConnect.Guarded("CSBehaviour.OnConnect", command);
}

void CSBehaviour::Response(Commands command, Ptr<OpInfo> answer) {
    HOOK(this, command, answer);
    OnResponse.Guarded("CSBehaviour.OnResponse", command, answer);
}

void CSBehaviour::Close(Commands command) {
    HOOK(this, command);
    Log().LogWarning(logtag, Format("OnClose : {0}", engine::NameOfValue(command)));
    OnClose.Guarded("CSBehaviour.OnClose", command);
    Tol::inst().TipsCommandsError(int(command));
}

void CSBehaviour::ShowTimeoutTips() {
    HOOK(this);
    constexpr int usual = 0, noButton = -1;
    auto wakeUp = [this] {
        if (m_NetworkCenter) m_NetworkCenter->WakeUp();
    };
    const bool hasPaid = WaitPanelMono::AwaitsGoods(); // players who have paid might pay again if told to try again
    const int word = hasPaid ? words::PurchaseOnItsWay : Common::ErrorCode::NetworkTimeout;
    Tol::inst().TipsText(word, usual, {this, wakeUp}, noButton);
    if (!hasPaid) return;
    TipsTextPanelMono::Insist();
    Tol::inst().Notify(NotifyConst::SHOW_CHARGE_END);
}

bool CSBehaviour::IsConnected() const {
    HOOK_RETURN(this);
    return m_NetworkCenter != nullptr;
}
