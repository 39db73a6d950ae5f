// The pages that only have something to say. Their texts are the stand-in services' own, in the content.
#include "engine/base/Text.h"
#include "engine/io/Files.h"
#include "engine/service/ServiceSheet.h"
#include "server/GameServer.h"
#include "server/web/WebCall.h"

namespace server {

// The first line is the heading, and each further one a paragraph.
static std::string Page(const GameServer& server, const WebCall& call, const std::string& name) {
    std::string json;
    engine::ReadFile(server.world.content + "/texts/ServiceTexts.json", json);
    const std::string text = engine::ServiceTexts(json, call.Language())[name];
    const auto lines = engine::Split(engine::Replace(engine::Replace(text, "&", "&amp;"), "<", "&lt;"), "\n", true);
    std::string page = "<!DOCTYPE html>\n<html><head><meta charset=\"utf-8\"><title>Tolvan</title></head><body>\n";
    for (size_t i = 0; i < lines.size(); ++i)
        page += i == 0 ? "<h1>" + lines[i] + "</h1>\n" : "<p>" + lines[i] + "</p>\n";
    return page + "</body></html>\n";
}

WEB_PAGE(NoticeURL) { return Page(server, call, "Notice"); }
WEB_PAGE(HTML_Term) { return Page(server, call, "Terms"); }
WEB_PAGE(HTML_Policy) { return Page(server, call, "Privacy"); }
WEB_PAGE(Contact) { return Page(server, call, "Contact"); }
WEB_PAGE(Social) { return Page(server, call, "Social"); }

} // namespace server
