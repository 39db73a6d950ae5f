// How requests reach the web server, and how its replies leave. One thread carries all connections: whoever sends
// slowly, reads slowly or waits costs a socket and some memory, but holds up nobody. Whatever needs the game, keeps a
// core busy or reads a file is done on other threads.
#include "server/web/WebServer.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "server/web/Http.h"
#include "server/web/Room.h"

#include <array>
#include <boost/asio/dispatch.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <fstream>
#include <future>
#include <netinet/tcp.h>
#include <sstream>
#include <sys/resource.h>

namespace server {
namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp, boost::system::error_code;
using std::chrono::steady_clock, std::chrono::seconds, std::chrono::minutes, std::chrono::milliseconds;

struct WebSecrets::Wire : MEMBERS(WebSecrets, signKey, statisticsSalt, GuestPWD) {};

static constexpr size_t LongestHead = 32 << 10;                            // the first line and the headers
static constexpr size_t LongestForm = 64 << 10, LongestQuestion = 1 << 20; // the form of API_Mail
static constexpr ptrdiff_t MostLines = 200, MostFields = 200;
static constexpr size_t LeastHeld = 32 << 10, MostCallers = 4096; // each counts as holding at least this much
static constexpr size_t Piece = 32 << 10;                         // of a file, which is read and sent piece by piece
static constexpr auto LongestWait = seconds(20);                  // for the whole request
// A proxy takes much of a reply at once, and then nothing for minutes, while it passes that on over a slow line.
static constexpr auto LongestPause = minutes(10);
// How much of a reply the system buffers. By default it takes megabytes, and a slow reader would seem to pause until
// most of them are sent.
static constexpr int TakenAhead = 16 << 10;

static std::string NameOf(const tcp::endpoint& place) { return (std::ostringstream() << place).str(); }

// A visit takes up to two of the files that the program may have open. Half of them are left for everything else, since
// the players' file must never lack one.
static size_t RoomForCallers() {
    rlimit files{};
    ::getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, 4 * MostCallers));
    ::setrlimit(RLIMIT_NOFILE, &files);
    return LeastHeld * std::min<size_t>(MostCallers, files.rlim_cur / 4);
}

// Each step of a visit ends by waiting for the next. The handler that waits holds a reference to the visit, which ends
// when no handler is left: its caller has hung up, or an error has broken off a step.
struct WebServer::Listener {
    struct Visit : Asked { // one connection with one request
        Visit(Room& room, tcp::socket socket) : line(std::move(socket)), place(room, [this] { line.close(); }) {}

        boost::beast::tcp_stream line;
        Room::Place place;
        bool wantsBody = true;
        std::array<char, 512> more; // what comes after the request, such as an empty line
        std::string bytes;          // the part of the reply that is being sent
        size_t sent = 0;            // how many of these bytes were sent
        std::ifstream file;         // the rest of the reply
    };
    using VisitPtr = std::shared_ptr<Visit>;

    struct Arriving {                                // a request that isn't complete yet
        std::string head;                            // with as much of the form as has come with it
        boost::beast::flat_buffer form{LongestHead}; // not parsed yet
        http::request_parser<http::string_body> parser;
    };

    // Work for a limited number of threads. Households take turns, and whoever has hung up is left out.
    struct Turns {
        const std::function<void()> work; // for the one whose turn it is
        std::mutex mutex;
        Queues<std::weak_ptr<Visit>> waiting;
        size_t idle;               // how many threads are idle
        asio::thread_pool threads; // comes last, since it must end before what it uses

        Turns(size_t most, std::function<void()> next) : work(std::move(next)), idle(most), threads(most) {}
        void Add(const VisitPtr& visit) {
            std::lock_guard guard(mutex);
            waiting.Add(HouseholdOf(visit->call.from), visit);
            if (idle == 0) return;
            GoOn();
            --idle;
        }
        VisitPtr Next() {
            std::lock_guard guard(mutex);
            while (!waiting.Empty())
                if (VisitPtr visit = waiting.Next().lock()) return visit;
            return nullptr;
        }

    private:
        void GoOn() {
            asio::post(threads, [this] {
                work();
                std::lock_guard guard(mutex);
                if (waiting.Empty())
                    ++idle;
                else
                    GoOn();
            });
        }
    };

    WebServer& web;
    Room room{RoomForCallers()};
    asio::io_context loop;
    asio::executor_work_guard<asio::io_context::executor_type> isOpen{loop.get_executor()}; // keeps it running
    tcp::acceptor door{loop};
    asio::steady_timer pause{loop};
    Turns atDisk{8, [this] { ReadFile(); }};
    Turns atGame{1, [this] { AskGame(); }};
    Turns atCores{std::max(1u, std::thread::hardware_concurrency() / 2), [this] { Stretch(); }};
    std::future<void> running;

    Listener(WebServer& server, const tcp::endpoint& here) : web(server) {
        door.open(here.protocol());
        door.set_option(tcp::acceptor::reuse_address(true));
        if (here.protocol() == tcp::v6()) door.set_option(asio::ip::v6_only(false));
        door.bind(here);
        door.listen();
        door.non_blocking(true);
        web.address_ = "http://" + NameOf(door.local_endpoint());
        web.OfferPictures();
        running = std::async(std::launch::async, [this] { Run(); });
    }
    ~Listener() { // requests are still answered, with a second to read the replies
        asio::post(loop, [this] {
            door.close();
            isOpen.reset();
        });
        if (running.wait_for(seconds(1)) != std::future_status::ready) loop.stop();
        running.wait();
        atGame.threads.stop();
        atGame.threads.join(); // it hands calls on to `atCores`, which ends before it
    }

    // An error, such as running out of memory, breaks off only the step that threw it. If it can't even be logged, the
    // program ends, as it does after an error on any other thread.
    void Run() noexcept {
        steady_clock::time_point silentUntil;
        for (bool isOver = false; !isOver;) {
            try {
                // Inside the loop, since ending a visit outside it takes memory, which may have run out.
                asio::post(loop, [this] { Accept(); });
                loop.run();
                isOver = true;
            } catch (...) {
                if (steady_clock::now() < silentUntil) continue; // such lines would fill the disk
                silentUntil = steady_clock::now() + minutes(1);
                engine::LogException("the web server");
            }
        }
    }

    // Accepts some callers, then serves the earlier ones. If all were accepted first, these might never have a turn.
    void Accept() {
        const auto again = [this](error_code over) {
            if (!over) Accept();
        };
        error_code fault;
        // `Run` calls this again after each error. An earlier wait ends here, or both would wake up for every caller.
        door.cancel(fault);
        for (int i = 0; i < 32 && !fault; ++i) {
            tcp::socket socket = door.accept(fault);
            if (!fault) Read(Welcome(std::move(socket)));
        }
        if (!fault || fault == asio::error::would_block) return door.async_wait(tcp::acceptor::wait_read, again);
        pause.expires_after(milliseconds(20)); // the system is full, or the door closed
        if (door.is_open()) pause.async_wait(again);
    }

    // A visit is destroyed on the loop's thread, whichever thread drops the last reference.
    VisitPtr Welcome(tcp::socket socket) {
        error_code none;
        socket.set_option(tcp::no_delay(true), none);
        ::setsockopt(socket.native_handle(), IPPROTO_TCP, TCP_NOTSENT_LOWAT, &TakenAhead, sizeof TakenAhead);
        const std::string address = socket.remote_endpoint(none).address().to_string(); // perhaps only the proxy's
        const VisitPtr visit(new Visit(room, std::move(socket)),
                             [this](Visit* last) { asio::dispatch(loop, [owned = std::unique_ptr<Visit>(last)] {}); });
        visit->call.from = address;
        visit->place.Take(LeastHeld, address);
        return visit;
    }

    void Read(const VisitPtr& visit) {
        const auto request = std::make_shared<Arriving>();
        const auto head = asio::dynamic_buffer(request->head, LongestHead);
        visit->line.expires_after(LongestWait);
        asio::async_read_until(visit->line, head, "\r\n\r\n", [=, this](error_code fault, size_t size) {
            // Once parsed, thousands of short lines take far more memory than what was sent.
            const std::string_view lines = std::string_view(request->head).substr(0, size);
            if (fault || std::ranges::count(lines, '\n') > MostLines) return Refuse(visit);
            request->parser.header_limit(LongestHead);
            const auto rest = asio::buffer(request->head) + request->parser.put(asio::buffer(request->head), fault);
            if (fault) return Refuse(visit);
            ReadForm(visit, request, rest);
        });
    }
    void ReadForm(const VisitPtr& visit, const std::shared_ptr<Arriving>& request, asio::const_buffer begun) {
        auto& [text, form, parser] = *request;
        const HttpHead& head = parser.get();
        const size_t longest = head.target().starts_with("/api/API_Mail") ? LongestQuestion : LongestForm;
        const size_t length = parser.content_length().value_or(0);
        // A form in chunks, which no client sends, may end in thousands of headers.
        if (parser.chunked() || length > longest || std::ranges::count(head.target(), '&') > MostFields ||
            head["Content-Type"].starts_with("multipart/form-data"))
            return Refuse(visit);
        visit->call = CallOf(head, visit->call.from, web.address_);
        visit->wantsBody = head.method() != http::verb::head;
        visit->place.Take(LeastHeld + length, visit->call.from);
        error_code none;
        if (head["Expect"] == "100-continue")
            visit->line.socket().write_some(asio::buffer("HTTP/1.1 100 Continue\r\n\r\n", 25), none);

        parser.body_limit(longest);
        form.reserve(std::min(length, LongestHead)); // else it grows by half a kilobyte at a time
        form.commit(asio::buffer_copy(form.prepare(begun.size()), begun));
        text = {}; // thousands may be slow with their forms
        parser.get().clear();
        http::async_read(visit->line, form, parser, [=, this](error_code fault, size_t) {
            const std::string& fields = request->parser.get().body();
            if (fault || std::ranges::count(fields, '&') > MostFields) return Refuse(visit);
            visit->line.expires_never();
            AddFields(fields, visit->call);
            visit->reply = web.AtOnce(visit->call);
            Watch(visit);
            HandOn(visit);
        });
    }
    void Refuse(const VisitPtr& visit) {
        visit->reply = {.status = 400};
        Send(visit);
    }
    void Watch(const VisitPtr& visit) { // until its caller hangs up
        visit->line.async_read_some(asio::buffer(visit->more), [=, this](error_code over, size_t) {
            if (!over) Watch(visit);
        });
    }

    // Passes the visit on to whatever it needs next. Any thread may call this.
    void HandOn(const VisitPtr& visit) {
        if (!visit->reply)
            (visit->call.lacks ? atCores : atGame).Add(visit);
        else if (!visit->reply->silent)
            asio::dispatch(loop, [=, this] { Send(visit); });
    }
    void AskGame() {
        std::vector<VisitPtr> visits;
        web.Make([&] { return visits.emplace_back(atGame.Next()).get(); });
        for (const VisitPtr& visit : visits)
            if (visit) HandOn(visit);
    }
    void Stretch() {
        // Everything else goes first where there are few cores. On Linux this applies to this thread alone.
        [[maybe_unused]] thread_local const int niceness = ::nice(10);
        if (const VisitPtr visit = atCores.Next()) {
            web.Stretch(*visit);
            HandOn(visit);
        }
    }

    void Send(const VisitPtr& visit) {
        WebReply& reply = *visit->reply;
        if (const float late = std::exchange(reply.late, 0); late > 0) {
            const auto timer = std::make_shared<asio::steady_timer>(loop, milliseconds(int(late * 1000)));
            return timer->async_wait([this, visit, timer](error_code) { Send(visit); });
        }
        visit->call.fields.clear();
        visit->place.Take(LeastHeld + reply.body.size(), visit->call.from);
        if (!reply.file.empty()) return atDisk.Add(visit);
        Begin(*visit, reply.body.size() + reply.cut); // when cut, even an empty body lacks something
        Write(visit);
    }
    static void Begin(Visit& visit, size_t size) {
        WebReply& reply = *visit.reply;
        if (reply.cut) reply.body.resize(size / 2);
        visit.bytes = HeadOf(reply, size);
        if (visit.wantsBody) visit.bytes += std::exchange(reply.body, "");
    }
    void Write(const VisitPtr& visit) {
        const auto rest = asio::buffer(visit->bytes) + visit->sent;
        visit->line.expires_after(LongestPause);
        visit->line.async_write_some(rest, [=, this](error_code fault, size_t count) {
            visit->sent += count;
            if (!fault && visit->sent < visit->bytes.size()) return Write(visit);
            if (!fault && visit->file.is_open()) return atDisk.Add(visit);
            visit->line.close(); // which `Watch` notices, too
        });
    }
    void ReadFile() {
        const VisitPtr visit = atDisk.Next();
        if (!visit) return;
        if (visit->file.is_open())
            ReadPiece(*visit);
        else
            OpenFile(*visit);
        asio::post(loop, [=, this] { Write(visit); });
    }
    static void OpenFile(Visit& visit) {
        const std::string name = std::exchange(visit.reply->file, "");
        visit.file.open(name, std::ios::binary | std::ios::ate);
        if (!visit.file.is_open() || !engine::FileExists(name)) { // a folder can be opened, too
            visit.file.close();
            visit.reply = WebReply::NotFound();
            return Begin(visit, visit.reply->body.size());
        }
        Begin(visit, size_t(visit.file.tellg()));
        visit.file.seekg(0);
        if (!visit.wantsBody) visit.file.close();
    }
    static void ReadPiece(Visit& visit) {
        visit.bytes.resize(Piece);
        visit.file.read(visit.bytes.data(), Piece);
        visit.bytes.resize(size_t(visit.file.gcount()));
        visit.sent = 0;
        if (!visit.file) visit.file.close(); // that was the last piece
    }
};

WebServer::WebServer(GameServer& game, FairLock& lock) : game_(game), lock_(lock) {}
WebServer::~WebServer() { Close(); }

std::string WebServer::Open(const ServerOptions& options) {
    Close();
    options_ = options;
    bundles = options.bundles;
    version_ = ContentVersion();
    if (version_.empty()) return "there are no packed bundles in " + bundles;
    secrets = {};
    if (std::string text; engine::ReadFile(options.content + "/ClientSettings.data", text))
        engine::FromJson(text, secrets);

    asio::io_context unused; // Boost's own reading of an address refuses "0" and "127.1"
    const auto found =
        tcp::resolver(unused).resolve(options.webListen, std::to_string(options.webPort), tcp::resolver::numeric_host);
    const tcp::endpoint here = *found.begin();
    try {
        listener_ = std::make_unique<Listener>(*this, here);
    } catch (const boost::system::system_error& fault) {
        return "cannot offer the web API at " + NameOf(here) + ": " + fault.code().message();
    }
    return "";
}

void WebServer::Close() { listener_ = nullptr; }

} // namespace server
