// What arrives at the web API's port: the input is all that one caller sends. Every call counts as signed. An answer
// that says no more than that something went wrong is a finding, too.
#include "fuzz/Samples.h"
#include "fuzz/Scratch.h"
#include "server/SeasonedPlayer.h"
#include "server/Server.h"

#include <arpa/inet.h>
#include <openssl/evp.h>
#include <sys/socket.h>

extern "C" int __lsan_is_turned_off() { return 1; } // it takes what a thread still frees at its end for lost

// To stretch a password takes long on purpose.
extern "C" int PKCS5_PBKDF2_HMAC(const char* text, int length, const unsigned char*, int, int, const EVP_MD*, int size,
                                 unsigned char* digest) {
    for (int i = 0; i < size; ++i) digest[i] = i < length ? uint8_t(text[i]) : 0;
    return 1;
}

static std::string Post(const std::string& path, const std::string& form, const std::string& headers = "") {
    return "POST " + path + " HTTP/1.1\r\nHost: 127.0.0.1:8\r\nContent-Length: " + std::to_string(form.size()) +
           "\r\nContent-Type: application/x-www-form-urlencoded\r\n" + headers + "\r\n" + form;
}

std::vector<std::string> Samples() {
    const std::string fields = "u=bert&p=secret&t=anna&token=anna&a=%5B1%2C2%5D&code=WELCOME&section=21000010&level=9&"
                               "sent=1&account=bertram&password=lantern&recovery=lamp1234&newpassword=lantern2&"
                               "product=52000001&order=o1&realname=Ann&age=30&o=1";
    std::vector<std::string> samples = {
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

static int PortOfServer() {
    static Scratch scratch;
    static server::Server server;
    if (!server.Start({.port = 0, .content = CONTENT_DIR}).empty()) std::abort();
    server.WithWeb([](server::WebServer& web) { web.secrets = {}; });
    server.With([](server::GameServer& game) { server::Season(game, game.world.PlayerOf("anna")); });
    return std::stoi(server.WebAddress().substr(server.WebAddress().rfind(':') + 1));
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const int port = PortOfServer();
    const int caller = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in to{};
    to.sin_family = AF_INET;
    to.sin_port = htons(uint16_t(port));
    to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (::connect(caller, reinterpret_cast<sockaddr*>(&to), sizeof to)) std::abort();
    ::send(caller, data, size, MSG_NOSIGNAL);
    ::shutdown(caller, SHUT_WR);
    std::string answer;
    char bytes[4096];
    for (ssize_t got; (got = ::recv(caller, bytes, sizeof bytes, 0)) > 0;) answer.append(bytes, size_t(got));
    ::close(caller);
    if (answer.starts_with("HTTP/1.1 500")) std::abort();
    return 0;
}
