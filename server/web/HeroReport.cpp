// The clients' daily report of their heroes' values in a battle. This server keeps none: it only says that it has come.
#include "server/web/WebCall.h"

WEB_CALL(API_SaveProps) { return server::Refusal(0); }
