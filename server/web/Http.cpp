#include "server/web/Http.h"

#include "engine/base/Format.h"
#include "engine/base/Strings.h"

#include <curl/curl.h>
#include <memory>

namespace server {

// The caller's address. A proxy adds it at the end, some in another header line. All before that may be made up.
static std::string CallerOf(const HttpHead& head, std::string line) {
    if (line.starts_with("::ffff:")) line.erase(0, 7); // as a listener at "::" writes an IPv4 address
    const auto [first, last] = head.equal_range("X-Forwarded-For");
    if (first == last || (line != "127.0.0.1" && line != "::1")) return line;
    const std::string told(std::prev(last)->value());
    const std::string heard = engine::Trim(told.substr(told.rfind(',') + 1));
    return heard.empty() ? line : heard;
}

static std::string Decoded(const std::string& text) {
    int size = 0;
    char* bytes = curl_easy_unescape(nullptr, text.data(), int(text.size()), &size);
    const std::unique_ptr<char, void (*)(void*)> owner(bytes, curl_free);
    return {bytes, size_t(size)};
}

WebCall CallOf(const HttpHead& head, const std::string& line, const std::string& own) {
    const std::string target(head.target()), host(head["Host"]);
    const size_t query = target.find('?');
    WebCall call{.path = Decoded(target.substr(0, query)), .from = CallerOf(head, line)};
    // Behind a proxy, the caller must stay on https: it sends its secrets to the addresses that it gets here.
    call.base = host.empty() ? own : (head["X-Forwarded-Proto"] == "https" ? "https://" : "http://") + host;
    if (query != target.npos) AddFields(target.substr(query + 1), call);
    // Only a call's form is signed: its query holds a number that defeats caches and, for a login, the language.
    if (head.method() == boost::beast::http::verb::post && !call.path.starts_with("/page/")) {
        call.language = call.Field("lang");
        call.fields.clear();
    }
    return call;
}

void AddFields(const std::string& form, WebCall& call) {
    for (const std::string& one : engine::Split(engine::Replace(form, "+", " "), "&", true)) {
        const size_t end = one.find('=');
        call.fields.emplace(Decoded(one.substr(0, end)), end == one.npos ? "" : Decoded(one.substr(end + 1)));
    }
}

std::string HeadOf(const WebReply& reply, size_t size) {
    const std::string reason(boost::beast::http::obsolete_reason(boost::beast::http::status(reply.status)));
    return engine::Format("HTTP/1.1 {0} {1}\r\nContent-Type: {2}\r\nContent-Length: {3}\r\nConnection: close\r\n\r\n",
                          reply.status, reason, reply.type, size);
}

} // namespace server
