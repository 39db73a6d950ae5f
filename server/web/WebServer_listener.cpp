// How requests reach the web server, and how its replies leave.
#include "server/web/WebServer.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "server/web/HttpServer.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <thread>

namespace server {

struct WebSecrets::Wire : MEMBERS(WebSecrets, signKey, statisticsSalt, GuestPWD) {};

static constexpr size_t LongestForm = 64 << 10, LongestQuestion = 1 << 20; // whose text is the player's own
static constexpr ptrdiff_t MostFields = 200;
static constexpr size_t Piece = 64 << 10; // of a file

struct WebServer::Listener {
    HttpServer http{LongestQuestion};
    std::thread thread;
    std::mutex mutex;
    std::condition_variable ending;
    bool closed = false;

    void Send(WebReply reply, httplib::Response& response) {
        std::unique_lock lock(mutex);
        if (reply.silent) ending.wait(lock, [this] { return closed; });
        if (reply.late > 0) ending.wait_for(lock, std::chrono::duration<float>(reply.late), [this] { return closed; });
        response.status = reply.status;
        if (!reply.file.empty()) return SendFile(reply, response);
        if (!reply.cut && !reply.silent) return response.set_content(reply.body, reply.type);
        auto half = [body = reply.body](size_t, size_t, httplib::DataSink& sink) {
            sink.write(body.data(), body.size() / 2);
            return false;
        };
        response.set_content_provider(reply.body.size() + 1, reply.type, half);
    }

    static void SendFile(const WebReply& reply, httplib::Response& response) {
        auto file = std::make_shared<std::ifstream>(reply.file, std::ios::binary | std::ios::ate);
        const std::streamoff size = file->tellg();
        if (size < 0) {
            response.status = 404;
            return;
        }
        response.set_content_provider(size_t(size), reply.type, [file](size_t at, size_t left, httplib::DataSink& to) {
            std::string piece(std::min(left, Piece), 0);
            file->seekg(std::streamoff(at)).read(piece.data(), std::streamsize(piece.size()));
            return *file && to.write(piece.data(), piece.size());
        });
    }
};

static WebCall CallOf(const httplib::Request& request, const std::string& form, const std::string& address) {
    WebCall call{.path = request.path, .from = request.remote_addr};
    // Behind a proxy, the caller must go on by https: it sends its secrets to the addresses that it is told.
    const char* scheme = request.get_header_value("X-Forwarded-Proto") == "https" ? "https://" : "http://";
    call.base = request.has_header("Host") ? scheme + request.get_header_value("Host") : address;
    // A call is signed by its form alone: its query holds a number against caches, and that of a login the language.
    httplib::Params fields = request.params;
    if (request.method == "POST") {
        if (!request.path.starts_with("/page/")) {
            call.language = request.get_param_value("lang");
            fields.clear();
        }
        httplib::detail::parse_query_text(form, fields);
    }
    call.fields.insert(fields.begin(), fields.end());
    return call;
}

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

    auto listener = std::make_unique<Listener>();
    auto answer = [this, &sender = *listener](const httplib::Request& request, httplib::Response& response,
                                              const std::string& form) {
        const WebCall call = CallOf(request, form, address_);
        WebReply reply;
        try {
            reply = Answer(call);
        } catch (...) {
            engine::LogException("the web call " + call.path);
            reply = {.status = 500};
        }
        sender.Send(std::move(reply), response);
    };
    HttpServer& http = listener->http;
    http.Get(".*",
             [answer](const httplib::Request& request, httplib::Response& response) { answer(request, response, ""); });
    // The library would read a form itself, but only a short one.
    http.Post(".*", [answer](const httplib::Request& request, httplib::Response& response,
                             const httplib::ContentReader& read) {
        std::string form;
        const size_t longest = request.path == "/api/API_Mail" ? LongestQuestion : LongestForm;
        auto take = [&](const char* bytes, size_t count) { return form.append(bytes, count).size() <= longest; };
        if (request.is_multipart_form_data() || !read(take) || std::ranges::count(form, '&') > MostFields) {
            response.status = 400;
            return;
        }
        answer(request, response, form);
    });
    http.set_tcp_nodelay(true);
    http.set_socket_options([](int socket) { // unlike the library's own, these let no second server take the port
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });

    int port = options.webPort;
    if (port == 0)
        port = http.bind_to_any_port(options.webListen);
    else if (!http.bind_to_port(options.webListen, port))
        port = -1;
    const std::string host =
        options.webListen.find(':') == std::string::npos ? options.webListen : "[" + options.webListen + "]";
    if (port < 0)
        return "cannot offer the web API at " + host + ":" + std::to_string(options.webPort) + ": " +
               std::strerror(errno);
    address_ = "http://" + host + ":" + std::to_string(port);
    OfferPictures();
    listener->thread = std::thread([&http] { http.Serve(); });
    while (!http.is_running()) std::this_thread::yield(); // before that it could not be stopped
    listener_ = std::move(listener);
    return "";
}

void WebServer::Close() {
    if (!listener_) return;
    {
        std::lock_guard lock(listener_->mutex);
        listener_->closed = true;
    }
    listener_->ending.notify_all();
    listener_->http.Hurry();
    listener_->http.stop();
    listener_->thread.join();
    listener_ = nullptr;
}

} // namespace server
