// The web API calls. Each gathers its fields, signs them if the server requires it, and queues the request. The answer
// goes to the callbacks that are registered for the call's name; its records are in Responses.h.
//
//   RegisterHttpRequestCallBack(ServerConst::API_GIFT, Tol::OnHttpRequestFinish::Of<&GiftPanel::OnAnswer>(this));
//   ProtocolGame_HttpRequest::V3_POST_Gift(code);
#pragma once
#include "game/net/web/HttpRequest.h"

class ProtocolGame_HttpRequest {
public:
    using Result = Ptr<HttpRequest>;
    using FieldMap = TolvanEngine::Net::FieldMap;
    using Text = const std::string&;

    static Result V3_POST_AllInOne(Text mark); // the bootstrap call, which returns the addresses of all others

    // ---- accounts. `method` names an outside provider; it is empty for the game's own accounts and for a channel's.
    static Result V4_POST_Login(Text account, Text password, Text method);
    static Result V3_POST_Anon(Text uniqueId, Text device);
    static Result POST_Binding(Text account, Text password, Text method);
    static Result POST_QuickRealNameAge(Text account, Text password, Text mark, Text device, int age, int realName);

    // ---- purchases
    static Result V3_POST_Order_Create(int rechargeId, Text payType);
    static Result V3_POST_Order_Create_Steam(int rechargeId, Text payType, Text steamId, Text gameLanguage);
    static Result PostSteamVerify(Text steamId, uint64_t orderId, uint8_t authorized);
    static Result PostApplePayVerify(Text receipt);
    static Result PostGooglePlayVerify(Text package, Text product, Text purchaseToken);
    static Result V3_POST_Gift(Text code);

    // ---- calls by screens and battles
    static Result PostSaveProp(const FieldMap& fields);
    static Result QuestionSubmit(Text report);
    static Result POST_GetMailDescAll(Text mailIds); // "[1,2,3]"
    static Result POST_API_SECTION_RANK(int sectionId, int level);
    static Result WorldCup_Mine(int activityId);
    static Result WorldCup_Fan(int activityId, int team);
    static Result WorldCup_Teams(int activityId);

    // ---- addresses of pages; nothing is sent. By default the base is the one from the bootstrap call; if that is
    // missing, there is no address.
    static std::string GetNoticeURL(Text base = "");
    static std::string GetRegisterURL(Text base = "");
    static std::string GetChangePwdURL(Text base = "");
    static std::string GetResetPwdURL(Text base = "");
    static std::string GetBindingURL(Text device);
    static std::string GetUserinfoURL();
    static std::string GetBindRealNameURL();
    static std::string GetTermURL(Text base = "");
    static std::string GetPrivatePolicyURL(Text base = "");
    static std::string GetShopDetailURL(Text base);

    // ---- the values of fields
    static std::string buildVerion();
    static std::string retailID();
    static std::string Token(); // empty before the login
    static std::string language();
    static std::string languageName();
    static std::string platform();
    static std::string assetVerion();
    static FieldMap GetDefaultParams();
    // Adds "sign": the MD5 of the values in the order of their names and of the key, joined by dots.
    static void Sign(Text key, FieldMap& fields);
};
