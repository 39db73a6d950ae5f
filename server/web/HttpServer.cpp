#include "server/web/HttpServer.h"

#include "engine/base/Strings.h"
#include "server/GameServer.h"

#include <algorithm>
#include <chrono>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <thread>

namespace server {
using std::chrono::steady_clock, std::chrono::milliseconds;

static constexpr size_t LongestHead = 32 << 10; // the first line and the headers
static constexpr auto LongestWait = std::chrono::seconds(20), LongestPause = std::chrono::seconds(5);
// Of a reader. Before a slow line, a proxy takes much at once, and then nothing for minutes.
static constexpr auto LongestSilence = std::chrono::minutes(10);
static constexpr int TakenAhead = 16 << 10; // by the system, else it is full for minutes of such a line
static constexpr size_t MostThreads = 256, MostSenders = 100;
static constexpr size_t MostUnread = 32; // replies to one caller, while others wait at the door
static constexpr std::string_view ForwardedFor = "X-Forwarded-For:";

// One connection with one request. Where a bound is passed, the request simply ends.
class HttpServer::Visit : public httplib::Stream {
public:
    Visit(socket_t socket, size_t longest) : socket_(socket), left_(longest) {
        ::setsockopt(socket, IPPROTO_TCP, TCP_NOTSENT_LOWAT, &TakenAhead, sizeof TakenAhead);
    }

    bool ReadHead() {
        for (size_t from = 0; got_.find("\r\n\r\n", from) == got_.npos;) {
            from = std::max<size_t>(got_.size(), 3) - 3;
            if (got_.size() >= LongestHead || !ReadMore()) return false;
        }
        // A proxy adds whom it has heard at the end, some in a header of its own. All before that is the caller's word.
        // The library keeps no order among headers of one name.
        for (const std::string& line : engine::Split(got_.substr(0, got_.find("\r\n\r\n")), "\r\n"))
            if (engine::EqualNoCase(line.substr(0, ForwardedFor.size()), ForwardedFor))
                heardByProxy_ = engine::Trim(engine::Split(line.substr(ForwardedFor.size()), ",").back());
        return true;
    }

    ssize_t read(char* to, size_t size) override {
        if (at_ == got_.size()) {
            got_.clear();
            at_ = 0;
            if (!ReadMore()) return 0;
        }
        const size_t count = got_.copy(to, size, at_);
        at_ += count;
        return ssize_t(count);
    }
    ssize_t write(const char* bytes, size_t size) override {
        return is_writable() ? ::send(socket_, bytes, size, MSG_NOSIGNAL) : -1;
    }
    bool is_readable() const override { return at_ < got_.size() || Ready(POLLIN, milliseconds(0)); }
    bool is_writable() const override { return Ready(POLLOUT, LongestSilence); }
    socket_t socket() const override { return socket_; }
    void get_remote_ip_and_port(std::string& address, int&) const override {
        sockaddr_storage peer{};
        socklen_t size = sizeof peer;
        char text[NI_MAXHOST] = "";
        auto* at = reinterpret_cast<sockaddr*>(&peer);
        if (::getpeername(socket_, at, &size) == 0)
            ::getnameinfo(at, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
        address = text;
        if (address.starts_with("::ffff:")) address.erase(0, 7); // so a listener at "::" names the older kind
        if ((address == "127.0.0.1" || address == "::1") && !heardByProxy_.empty()) address = heardByProxy_;
    }
    void get_local_ip_and_port(std::string&, int&) const override {} // nobody asks

private:
    bool Ready(short what, milliseconds wait) const {
        pollfd one{socket_, what, 0};
        int ready;
        do ready = ::poll(&one, 1, int(wait.count()));
        while (ready < 0 && errno == EINTR);
        return ready > 0;
    }
    bool ReadMore() {
        char bytes[4096];
        const auto wait = std::chrono::duration_cast<milliseconds>(end_ - steady_clock::now());
        if (left_ == 0 || wait.count() <= 0 || !Ready(POLLIN, std::min<milliseconds>(wait, LongestPause))) return false;
        const ssize_t count = ::recv(socket_, bytes, std::min(sizeof bytes, left_), 0);
        if (count <= 0) return false;
        left_ -= size_t(count);
        got_.append(bytes, size_t(count));
        return true;
    }

    const socket_t socket_;
    const steady_clock::time_point end_ = steady_clock::now() + LongestWait;
    std::string got_, heardByProxy_;
    size_t at_ = 0, left_;
};

// A thread stays for the next visitor: starting one takes longer than many a call.
class HttpServer::Threads : public httplib::TaskQueue {
public:
    explicit Threads(HttpServer& server) : server_(server) {}

    using Taken = decltype(std::declval<TaskQueue&>().enqueue({})); // nothing, or in newer libraries whether it was
    Taken enqueue(std::function<void()> visit) override {
        std::unique_lock lock(mutex_);
        const auto hasRoom = [this] { return running_ < MostThreads; };
        for (int waits = 1; !ended_.wait_for(lock, milliseconds(50), hasRoom); ++waits) {
            server_.EndUnread();
            if (waits % 20 == 0) server_.EndOldest();
        }
        ++running_;
        visits_.push_back(std::move(visit));
        came_.notify_one();
        if (visits_.size() > idle_) {
            ++threads_;
            std::thread([this] { Work(); }).detach();
        }
        return Taken(true);
    }
    void shutdown() override {
        std::unique_lock lock(mutex_);
        over_ = true;
        came_.notify_all();
        while (!ended_.wait_for(lock, std::chrono::seconds(1), [this] { return threads_ == 0; }))
            server_.EndOldest(MostThreads);
    }

private:
    void Work() {
        std::unique_lock lock(mutex_);
        for (;;) {
            ++idle_;
            came_.wait_for(lock, LongestWait, [this] { return over_ || !visits_.empty(); });
            --idle_;
            if (visits_.empty()) break;
            auto visit = std::move(visits_.front());
            visits_.pop_front();
            lock.unlock();
            visit();
            lock.lock();
            --running_;
            ended_.notify_all();
        }
        --threads_;
        ended_.notify_all();
    }

    HttpServer& server_;
    std::mutex mutex_;
    std::condition_variable came_, ended_;
    std::deque<std::function<void()>> visits_; // that no thread has taken yet
    size_t running_ = 0, threads_ = 0, idle_ = 0;
    bool over_ = false;
};

HttpServer::HttpServer(size_t longestForm) : longestRequest_(longestForm + 2 * LongestHead) {
    set_payload_max_length(longestForm);
    new_task_queue = [this] { return new Threads(*this); };
}

void HttpServer::Serve() {
    ::listen(svr_sock_, SOMAXCONN); // the library lets only five wait at the door
    listen_after_bind();
}

void HttpServer::Hurry() {
    std::lock_guard lock(mutex_);
    hurry_ = true;
    for (const Visitor& one : visitors_) ::shutdown(one.socket, SHUT_RD);
}

static thread_local socket_t visitorHere = INVALID_SOCKET;

bool HttpServer::HasHungUp() {
    tcp_info line{};
    socklen_t size = sizeof line;
    return ::getsockopt(visitorHere, IPPROTO_TCP, TCP_INFO, &line, &size) == 0 && line.tcpi_state != TCP_ESTABLISHED;
}

void HttpServer::EndOldest(size_t most) {
    std::lock_guard lock(mutex_);
    for (; most > 0 && !visitors_.empty(); --most) {
        ::shutdown(visitors_.front().socket, SHUT_RDWR);
        visitors_.pop_front();
    }
}

// Of each caller's replies the newest stay: behind a shared address there may be several slow readers.
void HttpServer::EndUnread() {
    std::lock_guard lock(mutex_);
    std::map<std::string, size_t> unread;
    for (auto one = visitors_.rbegin(); one != visitors_.rend(); ++one) {
        pollfd hasRoom{one->socket, POLLOUT, 0};
        if (::poll(&hasRoom, 1, 0) == 0 && ++unread[one->household] > MostUnread) ::shutdown(one->socket, SHUT_RDWR);
    }
}

bool HttpServer::process_and_close_socket(socket_t socket) {
    visitorHere = socket;
    {
        std::lock_guard lock(mutex_);
        visitors_.push_back({socket});
        if (hurry_) ::shutdown(socket, SHUT_RD);
        // The one before the newest has to have sent all. Its answer still leaves.
        if (visitors_.size() > MostSenders) ::shutdown(visitors_.end()[-1 - ptrdiff_t(MostSenders)].socket, SHUT_RD);
    }
    auto answer = [&](auto& visit) {
        std::string address;
        int port = 0;
        visit.get_remote_ip_and_port(address, port);
        {
            std::lock_guard lock(mutex_);
            if (auto own = std::ranges::find(visitors_, socket, &Visitor::socket); own != visitors_.end())
                own->household = HouseholdOf(address);
        }
        bool closed = false;
        // One request may ask for the same file a thousand times over, which a proxy would put on its disk.
        const auto asWhole = [](httplib::Request& request) { request.ranges.clear(); };
        if constexpr (requires { process_request(visit, true, closed, asWhole); }) {
            return process_request(visit, true, closed, asWhole);
        } else { // newer libraries don't ask the visit from where it comes
            return process_request(visit, address, port, "", 0, true, closed, asWhole);
        }
    };
    Visit visit(socket, longestRequest_);
    const bool answered = visit.ReadHead() && answer(visit);
    {
        std::lock_guard lock(mutex_);
        std::erase_if(visitors_, [&](const Visitor& one) { return one.socket == socket; });
    }
    ::shutdown(socket, SHUT_RDWR);
    ::close(socket);
    return answered;
}

} // namespace server
