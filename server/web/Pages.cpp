#include "server/web/Pages.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "server/GameServer.h"

namespace server {

engine::ServiceTexts PageTexts(const GameServer& server, const std::string& language) {
    std::string json;
    engine::ReadFile(server.world.content + "/texts/ServiceTexts.json", json);
    return {json, language};
}

std::string Escaped(const std::string& text) {
    std::string safe = engine::Replace(text, "&", "&amp;");
    for (auto [letter, entity] : {std::pair{"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}})
        safe = engine::Replace(safe, letter, entity);
    return safe;
}

std::string HtmlPage(const std::string& body) {
    return "<!DOCTYPE html>\n<html><head><meta charset=\"utf-8\"><title>Tolvan</title></head><body>\n" + body +
           "</body></html>\n";
}

std::string TextPage(const std::string& text) {
    std::string body;
    for (const std::string& line : engine::Split(Escaped(text), "\n", true))
        body += body.empty() ? "<h1>" + line + "</h1>\n" : "<p>" + line + "</p>\n";
    return HtmlPage(body);
}

// ---- the pages that only show a text

static std::string Page(const GameServer& server, const WebCall& call, const std::string& name) {
    return TextPage(PageTexts(server, call.Language())[name]);
}

WEB_PAGE(NoticeURL) { return Page(server, call, "Notice"); }
WEB_PAGE(HTML_Term) { return Page(server, call, "Terms"); }
WEB_PAGE(HTML_Policy) { return Page(server, call, "Privacy"); }
WEB_PAGE(Contact) { return Page(server, call, "Contact"); }
WEB_PAGE(Social) { return Page(server, call, "Social"); }

} // namespace server
