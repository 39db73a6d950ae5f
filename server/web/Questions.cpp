// The questions that players send from the settings. Nobody is here to answer them, so none is kept.
#include "server/web/WebCall.h"

namespace server {

WEB_CALL(API_Mail) { return "0"; }

} // namespace server
