// The replies of the web API, and the messages of its pages; `engine::FromJson` reads them. A `Status` of 0 is success,
// any other is the word that tells the player what is wrong. "API_Mail" and "WorldCup_Fan" return only that number.
#pragma once
#include "engine/io/Json.h"

// ---- accounts

struct Response_GetLoginToken { // "API_Login"
    int Status = 0;
    int64_t UserId = 0;
    std::string Token, Desc;
    int First = 0; // not 0: this login has created the account
    std::string method;
    bool BindFacebook = false, BindGoogle = false, BindGameCenter = false;
    bool RealName = false; // the account has passed the real-name check
    struct Wire;
};
struct Response_GetLoginToken::Wire : MEMBERS(Response_GetLoginToken, Status, UserId, Token, Desc, First, method,
                                              BindFacebook, BindGoogle, BindGameCenter, RealName) {};

struct GameRoleInfo { // the player as the aggregating channel knows them
    std::string serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance, vipLevel, gameRoleLevel, partyName;
    struct Wire;
};
struct GameRoleInfo::Wire : MEMBERS(GameRoleInfo, serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance,
                                    vipLevel, gameRoleLevel, partyName) {};

struct Response_QUICKSDK_Login : Response_GetLoginToken { // "API_Login" in the edition of the aggregating channel
    ::GameRoleInfo GameRoleInfo;
    struct Wire;
};
struct Response_QUICKSDK_Login::Wire : MEMBERS(Response_QUICKSDK_Login, Status, UserId, Token, Desc, First, method,
                                               BindFacebook, BindGoogle, BindGameCenter, RealName, GameRoleInfo) {};

struct Response_WebBase { // a message of a page in the web view
    std::string Type;     // "register", "auth", "binding" or "close"
    int Status = 0;
    struct Wire;
};
struct Response_WebBase::Wire : MEMBERS(Response_WebBase, Type, Status) {};

struct Response_WebRegister : Response_WebBase {
    std::string desc;
    int64_t RoleId = 0, UserId = 0;
    std::string Account, Password;
    struct Wire;
};
struct Response_WebRegister::Wire
    : MEMBERS(Response_WebRegister, Type, Status, desc, RoleId, UserId, Account, Password) {};

struct Response_WebBinding : Response_WebRegister {
    int64_t OldUserId = 0; // the guest account that the new account replaces
    struct Wire;
};
struct Response_WebBinding::Wire
    : MEMBERS(Response_WebBinding, Type, Status, desc, RoleId, UserId, Account, Password, OldUserId) {};

struct Response_Account_Anon : Response_WebBase { // "API_Anon"
    int64_t RoleId = 0, UserId = 0;
    std::string Token, Desc;
    int Retail = 0, First = 0;
    struct Wire;
};
struct Response_Account_Anon::Wire
    : MEMBERS(Response_Account_Anon, Type, Status, RoleId, UserId, Token, Desc, Retail, First) {};

struct Response_API_BIND { // "API_Bind"
    int First = 0;
    std::string Token;
    int UserId = 0, Status = 0;
    std::string Desc, method;
    bool BindFacebook = false, BindGoogle = false, BindGameCenter = false;
    struct Wire;
};
struct Response_API_BIND::Wire
    : MEMBERS(Response_API_BIND, First, Token, UserId, Status, Desc, method, BindFacebook, BindGoogle, BindGameCenter) {
};

// ---- purchases

struct WeInfo { // an order for the prepaid wallet
    std::string appId, partnerId, prepayId, nonceStr, timeStamp, sign, package;
    struct Wire;
};
struct WeInfo::Wire : MEMBERS(WeInfo, appId, partnerId, prepayId, nonceStr, timeStamp, sign, package) {};

struct OrderInfo { // an order for the aggregating channel
    std::string goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl, extrasParams;
    double price = 0, amount = 0;
    int count = 0;
    struct Wire;
};
struct OrderInfo::Wire : MEMBERS(OrderInfo, goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl,
                                 extrasParams, price, amount, count) {};

struct Response_CreatePayOrder { // "API_Pay"
    using WeInfo = ::WeInfo;
    int Status = 0;
    std::string m; // the pay mark that was sent
    WeInfo WeiXinData;
    std::string AliData;
    OrderInfo QuickSDKData;
    bool ShowTips = false;   // a failed purchase is explained to the player
    bool WaitServer = false; // the purchase is over once the game server has confirmed it
    struct Wire;
};
struct Response_CreatePayOrder::Wire
    : MEMBERS(Response_CreatePayOrder, Status, m, WeiXinData, AliData, QuickSDKData, ShowTips, WaitServer) {};

struct Response_CreateBiliPayOrder { // "API_Pay" for the games portal
    int status = 0, uid = 0;
    std::string server_id;
    int total_fee = 0, game_money = 0;
    std::string out_trade_no, subject, body, extension_info, notify_url, order_sign;
    struct Wire;
};
struct Response_CreateBiliPayOrder::Wire
    : MEMBERS(Response_CreateBiliPayOrder, status, uid, server_id, total_fee, game_money, out_trade_no, subject, body,
              extension_info, notify_url, order_sign) {};

struct transaction {
    std::string trans_id, product;
    bool success = false;
    struct Wire;
};
struct transaction::Wire : MEMBERS(transaction, trans_id, product, success) {};

struct Response_PostApplePayVerify {
    int Status = 0;
    std::vector<transaction> Data;
    struct Wire;
};
struct Response_PostApplePayVerify::Wire : MEMBERS(Response_PostApplePayVerify, Status, Data) {};

struct Response_PostGooglePlayVerify {
    int Status = 0;
    std::string OrderId;
    struct Wire;
};
struct Response_PostGooglePlayVerify::Wire : MEMBERS(Response_PostGooglePlayVerify, Status, OrderId) {};

// ---- screens

struct Response_GetBase { // "API_GIFT"
    int Status = 0;
    std::string Desc;
    struct Wire;
};
struct Response_GetBase::Wire : MEMBERS(Response_GetBase, Status, Desc) {};

struct Response_GetMailDesc { // "MAIL_DESC"
    int Status = 0;
    std::vector<int> KList;         // ids of letters
    std::vector<std::string> VList; // their texts, in the same order
    struct Wire;
};
struct Response_GetMailDesc::Wire : MEMBERS(Response_GetMailDesc, Status, KList, VList) {};

struct Response_API_SECTION_RANK {
    std::string LowerLimit, UpperLimit;
    std::string Rate; // per cent
    struct Wire;
};
struct Response_API_SECTION_RANK::Wire : MEMBERS(Response_API_SECTION_RANK, LowerLimit, UpperLimit, Rate) {};

struct Response_WorldCupMine {
    int Status = 0, ActivityId = 0;
    int Team = 0; // 0 or less: none is chosen yet
    struct Wire;
};
struct Response_WorldCupMine::Wire : MEMBERS(Response_WorldCupMine, Status, ActivityId, Team) {};

struct Response_WorldCupTeams {
    int Status = 0;
    std::vector<int> Teams;
    struct Wire;
};
struct Response_WorldCupTeams::Wire : MEMBERS(Response_WorldCupTeams, Status, Teams) {};
