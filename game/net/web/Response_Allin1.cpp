#include "game/Common.h"

#include "game/net/web/Response_Allin1.h"
#include "game/net/web/Responses.h"

#include <boost/json/value.hpp>

RECORDS(Response_Allin1, Response_GetLoginToken, Response_QUICKSDK_Login, Response_WebBase, Response_WebRegister,
        Response_WebBinding, Response_Account_Anon, Response_API_BIND, Response_CreatePayOrder,
        Response_CreateBiliPayOrder, Response_PostApplePayVerify, Response_PostGooglePlayVerify, Response_GetBase,
        Response_GetMailDesc, Response_API_SECTION_RANK, Response_WorldCupMine, Response_WorldCupTeams);

std::string Response_Allin1::AssetCDN::ToString() const {
    HOOK_RETURN(this);
    return Format("CDN: {0} ,Ping: {1} ,Version: {2}", CDN, Ping, Version);
}

Ptr<Response_Allin1> Response_Allin1::GetByJson(const std::string& text) {
    HOOK_RETURN(text);
    engine::JsonValue json;
    if (!engine::ParseJson(text, json) || !json.is_object()) return {};
    auto reply = engine::New<Response_Allin1>();
    engine::ReadJson(json, *reply);
    return reply->OnAfterDeserialize() ? reply : nullptr;
}

bool Response_Allin1::OnAfterDeserialize() {
    HOOK_RETURN(this);
    Http_API_URL.clear();
    for (auto& entry : Keys) Http_API_URL[entry.Key] = entry.URL;
    return Http_API_URL.size() == Keys.size();
}
