// Chooses among content servers: all are asked at once, and the first good answer wins.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/web/HttpRequest.h"

struct CDNPing {
    std::string Url, PingName;
    float pingtime = 0; // seconds; only the winner has it
    std::string ToString() const;
};

class HttpPingManager : public SingletonBehaviour<HttpPingManager> {
public:
    void StartRequestPing(std::vector<Ptr<CDNPing>> CDNs); // ends the previous batch; throws for an empty one
    bool isFinish() const { return isPingFinish; }
    bool isGetBestCDN() const { return bool(bestCDN); }
    void ClearAllRequest();

    std::vector<std::pair<Ptr<HttpRequest>, Ptr<CDNPing>>> RequestDic; // still pending
    bool isPingFinish = false;
    Signal<Ptr<CDNPing>> OnGetBestCDNDel; // null if nobody answered
    Ptr<CDNPing> bestCDN;
    float Timeout = 10; // seconds for a batch

private:
    void RequestPing(Ptr<CDNPing> cdn);
    void OnPingDone(Ptr<HttpRequest> request);
    void OnGetBestCDNDone(Ptr<CDNPing> best);
    Routine RequestTimeout();

    RoutineHandle timer_;
};
