// What the web API does with a request. Each call and each page is one function, which registers itself:
//
//   WEB_CALL(API_GIFT) {
//       if (call.Field("s0") != "WELCOME") return Refusal(NoSuchGift);
//       return engine::ToJson(Response_GetBase{});
//   }
//   WEB_PAGE(HTML_Term) { return call.Language() == "jp" ? ... : ...; }
//
// A call is at "/api/NAME", a page at "/page/NAME", and the bootstrap reply lists both. When the function runs, the
// signature has been checked and the game server stands still. Its changes are saved before the reply is sent.
#pragma once
#include "server/web/Passwords.h"

#include <map>
#include <optional>
#include <string>

namespace server {

class GameServer;
class WebServer;

struct WebCall {
    std::string path;                          // without the query
    std::map<std::string, std::string> fields; // of the form and of the query
    std::string base;                          // this server as the caller reached it: "http://127.0.0.1:40123"
    std::string from;                          // the caller's address
    bool isSigned = false;                     // with the right signature, or it needs none
    Passwords passwords;
    std::string language;                    // named in a signed call's query; a page has a field for it
    std::optional<Passwords::Missing> lacks; // a password that has yet to be stretched

    std::string Field(const std::string& name) const; // "" if it wasn't sent
    std::string Host() const;                         // of `base`, without the port: "127.0.0.1", "[::1]"
    std::string Language() const; // "cn", "en"...: from the end of a page's path or from "lang"; "en" without either
};

std::string Refusal(int word); // a reply with nothing but this `Status`

using WebHandler = std::string (*)(GameServer& server, WebServer& web, const WebCall& call); // returns the body
std::map<std::string, WebHandler>& WebCalls();
std::map<std::string, WebHandler>& WebPages();

} // namespace server

#define WEB_HANDLER_(List, Name)                                                                                       \
    static std::string Name##Handler(server::GameServer&, server::WebServer&, const server::WebCall&);                 \
    static const bool Name##Listed = server::List().emplace(#Name, Name##Handler).second;                              \
    static std::string Name##Handler([[maybe_unused]] server::GameServer& server,                                      \
                                     [[maybe_unused]] server::WebServer& web,                                          \
                                     [[maybe_unused]] const server::WebCall& call)
#define WEB_CALL(Name) WEB_HANDLER_(WebCalls, Name)
#define WEB_PAGE(Name) WEB_HANDLER_(WebPages, Name)
