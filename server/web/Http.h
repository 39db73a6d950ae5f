// What an HTTP request says, as a call of the web API, and how a reply begins.
#pragma once
#include "server/web/WebServer.h"

#include <boost/beast/http/message.hpp>

namespace server {

using HttpHead = boost::beast::http::request_header<>; // the first line and the headers

// The call but for its form. `line` is the other end's address, and `own` this server's, for a caller who doesn't say
// how it has reached it.
WebCall CallOf(const HttpHead& head, const std::string& line, const std::string& own);
void AddFields(const std::string& form, WebCall& call); // of several with one name, the first counts
std::string HeadOf(const WebReply& reply, size_t size); // of the body

} // namespace server
