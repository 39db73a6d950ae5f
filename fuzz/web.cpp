// What arrives at the web API's port. The input is a row of requests, separated by three line feeds; each has a
// connection of its own. Every call counts as signed. An answer with the status 500 is a finding, too.
#include "fuzz/Samples.h"
#include "fuzz/Scratch.h"
#include "server/SeasonedPlayer.h"
#include "server/Server.h"

#include <arpa/inet.h>
#include <openssl/evp.h>
#include <poll.h>
#include <sys/socket.h>

static constexpr std::string_view Next = "\n\n\n";
static uint8_t drawn = 0;

// The leak check would also report memory that a thread frees when it ends.
extern "C" int __lsan_is_turned_off() { return 1; }

// Replaces the stretching of passwords, which is slow on purpose.
extern "C" int PKCS5_PBKDF2_HMAC(const char* text, int length, const unsigned char*, int, int, const EVP_MD*, int size,
                                 unsigned char* digest) {
    for (int i = 0; i < size; ++i) digest[i] = i < length ? uint8_t(text[i]) : 0;
    return 1;
}

// Makes tokens and order numbers predictable, so that an input can name those that it will get, and findings can be
// repeated.
extern "C" int RAND_bytes(unsigned char* bytes, int size) {
    std::fill_n(bytes, size, ++drawn);
    return 1;
}

static std::string Post(const std::string& path, const std::string& form, const std::string& headers = "") {
    return "POST " + path + " HTTP/1.1\r\nHost: 127.0.0.1:8\r\nContent-Length: " + std::to_string(form.size()) +
           "\r\nContent-Type: application/x-www-form-urlencoded\r\n" + headers + "\r\n" + form;
}

static std::string InRow(std::initializer_list<std::pair<const char*, const char*>> forms) {
    std::string row;
    for (auto& [path, form] : forms) row += (row.empty() ? "" : std::string(Next)) + Post(path, form);
    return row;
}

std::vector<std::string> Samples() {
    const std::string fields = "u=bert&p=secret&t=anna&token=anna&a=%5B1%2C2%5D&code=WELCOME&s0=LAMP&section=21000010&"
                               "level=9&sent=1&account=bertram&password=lantern&recovery=lamp1234&"
                               "newpassword=lantern2&product=52000001&order=o1&realname=Ann&age=30&o=1";
    std::vector<std::string> samples = {
        InRow({{"/page/HTML_Register", "sent=1&account=bertram&password=lantern&recovery=lamp1234"},
               {"/api/API_Login", "r=7&u=bertram&p=lantern&d=phone"},
               {"/page/HTML_ChangePwd", "sent=1&account=bertram&password=lantern&newpassword=lantern2"},
               {"/page/HTML_ResetPwd", "sent=1&account=bertram&recovery=lamp1234&newpassword=lantern3"}}),
        InRow({{"/api/API_Pay", "t=anna&r=52000001&m=alipay"}, {"/api/API_OrderPaid", "order=10001-282578817756494"}}),
        InRow({{"/api/API_Steam_Pay", "t=anna&r=52000001&m=steam"},
               {"/api/API_SteamVerify", "t=anna&a=1&o=282578817756494"}}),
        InRow({{"/api/API_Login", "u=bert&p=secret"},
               {"/api/API_ChannelOrder", "u=bert&p=secret&product=52000001&order=o1"},
               {"/api/API_ChannelCoupon", "u=bert&p=secret&code=LAMP"},
               {"/api/API_ChannelWithdrawal", "u=bert&p=secret"}}),
        InRow({{"/api/API_Anon", "u=phone&p="},
               {"/page/HTML_Binding", "token=tolvan-0202020202020202020202020202020202020202&sent=1&account=bertram&"
                                      "password=lantern&recovery=lamp1234"},
               {"/api/API_Bind", "t=tolvan-0202020202020202020202020202020202020202&method=google&u=bert&p=secret"}}),
        Post("/api/API_Login", "--x\r\n\r\n", "Transfer-Encoding: chunked\r\nContent-Encoding: gzip\r\n"),
        Post("/api/API_Mail", "--x\r\nContent-Disposition: form-data; name=\"u\"\r\n\r\nbert\r\n--x--\r\n",
             "Content-Type: multipart/form-data; boundary=x\r\nExpect: 100-continue\r\n")};
    for (const char* path : {"/v3/ain1", "/w5/stat/log?id=1&sign=3", "/served/../tables/x.png", "/ping?",
                             "/AssetBundles/Linux/Linux", "/page/HTML_Term/jp"})
        samples.push_back(std::string("GET ") + path +
                          " HTTP/1.1\r\nHost: [::1]:8\r\nRange: bytes=0-9,3-,-4\r\nX-Forwarded-For: 1.2.3.4\r\n\r\n");
    for (auto& [name, handler] : server::WebCalls())
        for (const char* more : {"", "&r=52000001", "&r=7", "&method=google"})
            samples.push_back(Post("/api/" + name + "?lang=en", fields + more));
    for (auto& [name, handler] : server::WebPages()) samples.push_back(Post("/page/" + name, fields));
    return samples;
}

// Each input meets the same players on the same day, and nobody else has come in the last minute.
static int PortOfNewServer() {
    static Scratch scratch;
    static server::Server server;
    static const std::string fault = server.Start({.port = 0, .content = CONTENT_DIR, .stepped = true});
    static uint32_t now = 0;
    if (!fault.empty()) std::abort();
    server.WithWeb([](server::WebServer& web) { web.secrets = {}; });
    server.With([](server::GameServer& game) {
        game.world.random = engine::Random(1);
        game.world.clock.Set(engine::DateTime::Of(2026, 3, 4, 12));
        game.world.Load("");
        server::Season(game, game.world.PlayerOf("anna"));
    });
    server.Step(now += 61'000);
    drawn = 0;
    return std::stoi(server.WebAddress().substr(server.WebAddress().rfind(':') + 1));
}

static void Ask(int port, std::string_view request) {
    const int caller = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in to{};
    to.sin_family = AF_INET;
    to.sin_port = htons(uint16_t(port));
    to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (::connect(caller, reinterpret_cast<sockaddr*>(&to), sizeof to)) std::abort();
    ::send(caller, request.data(), request.size(), MSG_NOSIGNAL);
    // Waits for a reply before it ends the call, since the server takes the end for hanging up and then ignores even a
    // complete call. An incomplete call gets no reply until its end, so this doesn't wait long.
    pollfd reply{caller, POLLIN, 0};
    ::poll(&reply, 1, 10);
    ::shutdown(caller, SHUT_WR);
    std::string answer;
    char bytes[4096];
    for (ssize_t got; (got = ::recv(caller, bytes, sizeof bytes, 0)) > 0;) answer.append(bytes, size_t(got));
    ::close(caller);
    if (answer.starts_with("HTTP/1.1 500")) std::abort();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const int port = PortOfNewServer();
    std::string_view rest(reinterpret_cast<const char*>(data), size);
    for (int i = 0; i < 8 && !rest.empty(); ++i) {
        const std::string_view request = rest.substr(0, rest.find(Next));
        rest.remove_prefix(std::min(rest.size(), request.size() + Next.size()));
        Ask(port, request);
    }
    return 0;
}
