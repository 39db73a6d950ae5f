// The web server's replies.
#include "server/web/WebServer.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/io/PathParts.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/ErrorCode.h"
#include "server/GameServer.h"
#include "server/web/Pages.h"

#include <chrono>
#include <set>

namespace server {
using Tolvan::W5::Common::ErrorCode;

static const std::string StatisticsLog = "/w5/stat/log";
static const std::vector<std::string> StatisticsFields = {"id", "pid", "act", "type", "dev", "info"};
static constexpr auto LongestTurn = std::chrono::milliseconds(20);     // as for a step of the game
static constexpr size_t KeptStatistics = 1000, LongestStatistic = 200; // letters of each field

// The calls that clients know. Those that have no function here are listed all the same, and refused.
static const std::set<std::string> SignedCalls = {"API_Login", "API_Anon",      "API_Bind", "API_Pay",
                                                  "API_GIFT",  "API_SaveProps", "API_Mail", "API_QUICKSDK_AUTH"};
static const std::set<std::string> UnsignedCalls = {"MAIL_DESC", "API_SECTION_RANK", "WorldCup_Mine", "WorldCup_Fan",
                                                    "WorldCup_Teams"};
static const std::set<std::string> Pages = {"NoticeURL",    "UpgradeURL",     "HTML_Register", "HTML_Userinfo",
                                            "HTML_Binding", "HTML_ChangePwd", "HTML_ResetPwd", "HTML_Auth",
                                            "HTML_Term",    "HTML_Policy"};

static bool Signs(const WebCall& call, const std::vector<std::string>& fields, const std::string& key) {
    std::string text;
    for (auto& field : fields) text += call.Field(field) + ".";
    return call.Field("sign") == engine::Md5Hex(text + key);
}

static bool IsSigned(const WebCall& call, const WebSecrets& secrets) {
    if (call.path == StatisticsLog) return Signs(call, StatisticsFields, secrets.statisticsSalt);
    const std::string name = engine::FileNameOf(call.path), &key = secrets.signKey;
    if (key.empty() || UnsignedCalls.contains(name) || call.path.starts_with("/page/")) return true;
    if (name == "API_Mail") return Signs(call, {"nonce", "playerid", "bug", "device", "version", "asset"}, key);
    std::vector<std::string> fields;
    for (auto& [field, value] : call.fields)
        if (field != "sign") fields.push_back(field);
    return Signs(call, fields, key);
}

// The reply to a refused call, in the form that its client expects.
static std::string RefusalTo(const WebCall& call, int word) {
    const std::string name = engine::FileNameOf(call.path);
    if (call.path.starts_with("/page/")) return RefusalPage(word);
    if (name == "API_Mail" || name == "WorldCup_Fan") return std::to_string(word);
    if (name == "API_Pay" && call.Field("m") == "bilibilipay")
        return engine::ToJson(Response_CreateBiliPayOrder{.status = word});
    return Refusal(word);
}

WebReply WebServer::Answer(WebCall call) {
    Asked one{std::move(call)};
    one.reply = AtOnce(one.call);
    while (!one.reply) {
        Make([next = &one]() mutable { return std::exchange(next, nullptr); });
        if (one.call.lacks) Stretch(one);
    }
    return std::move(*one.reply);
}

void WebServer::Asked::Fail() {
    engine::LogException("the web call " + call.path);
    reply = {.status = 500};
}

std::optional<WebReply> WebServer::AtOnce(WebCall& call) {
    std::lock_guard guard(settings);
    if (!mischief) // which needs the game's lock
        if (auto reply = WithoutGame(call.path)) return reply;
    call.isSigned = IsSigned(call, secrets);
    return {};
}

void WebServer::Make(const std::function<Asked*()>& next) {
    std::lock_guard guard(lock_);
    const auto end = std::chrono::steady_clock::now() + LongestTurn;
    std::vector<Asked*> made;
    while (std::chrono::steady_clock::now() < end) {
        Asked* one = next();
        if (!one) break;
        Try(*one);
        made.push_back(one);
    }
    if (game_.Commit()) return;
    for (Asked* one : made) { // each by itself: some have nothing to save
        Try(*one);
        if (!game_.Commit() && one->reply) one->reply->body = RefusalTo(one->call, game_.WhyNotSaved());
    }
}

void WebServer::Try(Asked& one) {
    one.reply.reset(); // what was true before the commit failed may no longer be
    try {
        game_.Do([&] { one.reply = ReplyTo(one.call); });
        if (!mischief) return;
        one.reply->Load();
        mischief(one.call, *one.reply);
    } catch (Passwords::Missing& missing) { one.call.lacks = std::move(missing); } catch (...) {
        one.Fail();
    }
}

void WebServer::Stretch(Asked& one) {
    try {
        one.call.passwords.Stretch(*std::exchange(one.call.lacks, {}));
    } catch (...) { one.Fail(); }
}

WebReply WebServer::ReplyTo(const WebCall& call) {
    if (auto reply = WithoutGame(call.path)) return std::move(*reply);
    const std::string& path = call.path;
    if (path == "/ain1" || path == "/api/ain1" || path == "/v3/ain1")
        return {.body = call.isSigned ? Bootstrap(call) : Refusal(ErrorCode::DHMiss)};
    if (path == StatisticsLog) return Statistics(call);
    const auto parts = engine::Split(path, "/", true);
    if (parts.size() == 2 && parts[0] == "api") return Call(parts[1], call);
    if (parts.size() >= 2 && parts[0] == "page" && WebPages().contains(parts[1]))
        return {200, WebPages()[parts[1]](game_, *this, call), "text/html; charset=utf-8"};
    return WebReply::NotFound();
}

WebReply WebServer::Call(const std::string& name, const WebCall& call) {
    auto found = WebCalls().find(name);
    if (found == WebCalls().end() && !SignedCalls.contains(name) && !UnsignedCalls.contains(name))
        return WebReply::NotFound();
    if (!call.isSigned) return {.body = RefusalTo(call, ErrorCode::DHMiss)};
    if (found == WebCalls().end()) return {.body = RefusalTo(call, ErrorCode::ToOpenUp)};
    return {.body = found->second(game_, *this, call)};
}

std::string WebServer::Bootstrap(const WebCall& call) {
    const std::string version = ContentVersion();
    // When players are offered a new version, the game server also reads its tables again.
    if (version_ != version) game_.world.LoadTables(options_.content);
    version_ = version; // only now, so that the next call tries again if memory has run out
    Response_Allin1 reply = told;
    reply.Assets.push_back({.CDN = call.base + "/", .Version = version, .Ping = call.base + "/ping"});

    std::map<std::string, std::string> keys;
    for (auto* calls : {&SignedCalls, &UnsignedCalls})
        for (auto& name : *calls) keys[name] = "/api/" + name;
    for (auto& [name, handler] : WebCalls()) keys[name] = "/api/" + name;
    for (auto& name : Pages) keys[name] = "/page/" + name;
    for (auto& [name, handler] : WebPages()) keys[name] = "/page/" + name;
    for (const char* name : {"HTML_Term", "HTML_Policy"}) keys[name] += "/{0}"; // the language
    for (auto& [name, path] : keys) reply.Keys.push_back({name, call.base + path});

    // The game server is on the host where the caller has reached this one.
    std::string host = call.Host();
    if (host.starts_with('[')) host = host.substr(1, host.size() - 2);
    reply.Servers.push_back({host, game_.Port()});
    return engine::ToJson(reply);
}

WebReply WebServer::Statistics(const WebCall& call) {
    if (!call.isSigned) return {.body = Refusal(ErrorCode::DHMiss)};
    if (statistics.size() == KeptStatistics) statistics.pop_front();
    WebCall& record = statistics.emplace_back(); // whatever else the caller has sent isn't kept
    for (auto& field : StatisticsFields) record.fields[field] = call.Field(field).substr(0, LongestStatistic);
    return {.body = Refusal(0)};
}

} // namespace server
