#include "game/Common.h"

#include "game/net/web/Response_Allin1.h"

#include "engine/object/Secrets.h"
#include "game/net/web/Responses.h"

#include <boost/json/value.hpp>

RECORDS(Response_Allin1, Response_WebBase, Response_GetBase, Response_GetMailDesc, Response_API_SECTION_RANK,
        Response_WorldCupMine, Response_WorldCupTeams);
RECORD_WITHOUT(Response_GetLoginToken, Token);
RECORD_WITHOUT(Response_QUICKSDK_Login, Token);
RECORD_WITHOUT(Response_Account_Anon, Token);
RECORD_WITHOUT(Response_API_BIND, Token);
RECORD_WITHOUT(Response_WebRegister, Password);
RECORD_WITHOUT(Response_WebBinding, Password);
RECORD_WITHOUT(Response_CreatePayOrder, WeiXinData, AliData, QuickSDKData);
RECORD_WITHOUT(Response_CreateBiliPayOrder, out_trade_no, extension_info, order_sign);
RECORD_WITHOUT(Response_PostApplePayVerify, Data);
RECORD_WITHOUT(Response_PostGooglePlayVerify, OrderId);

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
