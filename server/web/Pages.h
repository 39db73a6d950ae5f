// Puts the web API's pages together. Their texts are the stand-in services' own, in the content.
#pragma once
#include "engine/service/ServiceSheet.h"
#include "server/web/WebCall.h"

namespace server {

engine::ServiceTexts PageTexts(const GameServer& server, const std::string& language);
std::string Escaped(const std::string& text); // for the text of a page and for its attributes
std::string HtmlPage(const std::string& body);
std::string RefusalPage(int word);             // the game shows the word and closes the page
std::string TextPage(const std::string& text); // the first line is the heading, and each further one a paragraph

} // namespace server
