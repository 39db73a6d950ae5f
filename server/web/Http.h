// Reads an HTTP request as a call of the web API, and writes the head of a reply.
#pragma once
#include "server/web/WebServer.h"

#include <boost/beast/http/message.hpp>

namespace server {

using HttpHead = boost::beast::http::request_header<>; // the first line and the headers

// The call without its form. `line` is the address at the other end, and `own` is this server's, for callers that don't
// say how they reached it.
WebCall CallOf(const HttpHead& head, const std::string& line, const std::string& own);
void AddFields(const std::string& form, WebCall& call); // of several with one name, the first counts
std::string HeadOf(const WebReply& reply, size_t size); // `size` is the body's

} // namespace server
