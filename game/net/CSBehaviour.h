// Holds the session with the game server. It runs the session's loop, takes requests, and turns the session's reports
// into tips for the player and events for the rest of the client.
//
//   CSBehaviour::Instance()->Connect(host, port, token, true);
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/NetworkCenter.h"

class CSBehaviour : public SingletonBehaviour<CSBehaviour> {
public:
    using Commands = Tolvan::W5::Common::Commands;
    using NCStatus = Tolvan::W5::Net::NCStatus;
    using NetworkCenter = Tolvan::W5::Net::NetworkCenter;
    using OpInfo = Tolvan::W5::Common::OpInfo;
    using Request = Tolvan::W5::Net::Request;

    static constexpr const char* logtag = "CSBehaviour";

    // Ends the previous session and starts one.
    void Connect(const std::string& host, int port, const std::string& token, bool isAutoLogin);
    void Disconnect();                          // without telling anybody
    void ReConnect();                           // continues the same conversation
    Ptr<Request> RequestOp(Ptr<OpInfo> record); // null without a session, or if a request with its code is waiting
    Routine SendRequest(Ptr<Request> request);  // ends when the answer has arrived

    // Connecting, or waiting for an answer. Presses are ignored meanwhile, so a heartbeat only counts once it is late.
    bool isRequesting() const;
    bool IsConnected() const; // Connect was called; the session may have closed since
    bool isValid() const;

    Signal<Commands> OnConnect, OnClose; // OnClose: the server has closed the session, and why
    Signal<> OnTimeout;                  // the session has given up; called before the player is told
    Signal<Commands, Ptr<OpInfo>> OnResponse;
    Signal<Ptr<Request>> OnRequestFinish; // only for DataCenter, which passes it on to all others
    static void RegisterRequestCallBack(Action<Ptr<Request>> callback);
    static void UnRegisterRequestCallBack(const Action<Ptr<Request>>& callback);

    // ---- the steps
    void StartNCRun();
    void StopNCRun();
    Routine NCRun();
    void OnNCStatusChanged(NCStatus status, Commands command, Value object);
    void Connect(Commands command);
    void Response(Commands command, Ptr<OpInfo> answer);
    void Close(Commands command);
    void ShowTimeoutTips();
    void OnQuit() override;

    std::shared_ptr<NetworkCenter> m_NetworkCenter;
    bool m_isAutoLogin = false;

private:
    RoutineHandle running_;
};
