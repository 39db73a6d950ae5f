// The library's web server, with the bounds that it lacks: on a request's headers, on all that one request sends and
// the time that it takes, and on how long the reader of its reply may pause. Each visitor has a thread, so that slow
// ones hold up nobody. When many are still sending, the one who began first makes room for the newest. When there is no
// thread left, callers who leave many replies unread lose them at once, and else the first visitor goes each second.
#pragma once
#include <condition_variable>
#include <deque>
#include <httplib.h>
#include <mutex>

namespace server {

class HttpServer : public httplib::Server {
public:
    explicit HttpServer(size_t longestForm);
    void Serve(); // until it is stopped; it must have a port
    void Hurry(); // waits for no more of what visitors are still sending
    // The visitor whom this thread answers. One who has only ended their own half counts, too, as with a proxy.
    static bool HasHungUp();

private:
    class Visit;
    class Threads;
    struct Visitor {
        socket_t socket;
        std::string household; // once the headers have come
    };
    void EndOldest(size_t most = 1);
    void EndUnread();
    bool process_and_close_socket(socket_t socket) override;

    const size_t longestRequest_;
    std::mutex mutex_;
    std::deque<Visitor> visitors_; // the first first
    bool hurry_ = false;
};

} // namespace server
