// The clients' daily report of their heroes' values in a battle. This server keeps none, and only confirms it.
#include "server/web/WebCall.h"

WEB_CALL(API_SaveProps) { return server::Refusal(0); }
