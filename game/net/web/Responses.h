// The replies of the web API, and the messages of its pages; `engine::FromJson` reads them. A `Status` of 0 is success,
// any other the word that tells the player what is wrong. "API_Mail" and "WorldCup_Fan" answer with that number alone.
#pragma once
#include "engine/io/Json.h"

// ---- accounts

struct Response_GetLoginToken { // "API_Login"
    int Status = 0;
    int64_t UserId = 0;
    std::string Token, Desc;
    int First = 0; // not 0: this login has made the account
    std::string method;
    bool BindFacebook = false, BindGoogle = false, BindGameCenter = false;
    bool RealName = false; // it has passed the check of its real name
    struct Wire;
};
struct Response_GetLoginToken::Wire
    : engine::Named<&Response_GetLoginToken::Status, &Response_GetLoginToken::UserId, &Response_GetLoginToken::Token,
                    &Response_GetLoginToken::Desc, &Response_GetLoginToken::First, &Response_GetLoginToken::method,
                    &Response_GetLoginToken::BindFacebook, &Response_GetLoginToken::BindGoogle,
                    &Response_GetLoginToken::BindGameCenter, &Response_GetLoginToken::RealName> {};

struct GameRoleInfo { // the player as the aggregating channel knows them
    std::string serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance, vipLevel, gameRoleLevel, partyName;
    struct Wire;
};
struct GameRoleInfo::Wire
    : engine::Named<&GameRoleInfo::serverName, &GameRoleInfo::serverID, &GameRoleInfo::gameRoleName,
                    &GameRoleInfo::gameRoleID, &GameRoleInfo::gameRoleBalance, &GameRoleInfo::vipLevel,
                    &GameRoleInfo::gameRoleLevel, &GameRoleInfo::partyName> {};

struct Response_QUICKSDK_Login : Response_GetLoginToken { // "API_Login" in the edition of the aggregating channel
    ::GameRoleInfo GameRoleInfo;
    struct Wire;
};
struct Response_QUICKSDK_Login::Wire
    : engine::Named<&Response_QUICKSDK_Login::Status, &Response_QUICKSDK_Login::UserId, &Response_QUICKSDK_Login::Token,
                    &Response_QUICKSDK_Login::Desc, &Response_QUICKSDK_Login::First, &Response_QUICKSDK_Login::method,
                    &Response_QUICKSDK_Login::BindFacebook, &Response_QUICKSDK_Login::BindGoogle,
                    &Response_QUICKSDK_Login::BindGameCenter, &Response_QUICKSDK_Login::RealName,
                    &Response_QUICKSDK_Login::GameRoleInfo> {};

struct Response_WebBase { // a message of a page in the web view
    std::string Type;     // "register", "auth", "binding" or "close"
    int Status = 0;
    struct Wire;
};
struct Response_WebBase::Wire : engine::Named<&Response_WebBase::Type, &Response_WebBase::Status> {};

struct Response_WebRegister : Response_WebBase {
    std::string desc;
    int64_t RoleId = 0, UserId = 0;
    std::string Account, Password;
    struct Wire;
};
struct Response_WebRegister::Wire
    : engine::Named<&Response_WebRegister::Type, &Response_WebRegister::Status, &Response_WebRegister::desc,
                    &Response_WebRegister::RoleId, &Response_WebRegister::UserId, &Response_WebRegister::Account,
                    &Response_WebRegister::Password> {};

struct Response_WebBinding : Response_WebRegister {
    int64_t OldUserId = 0; // the guest whom it replaces
    struct Wire;
};
struct Response_WebBinding::Wire
    : engine::Named<&Response_WebBinding::Type, &Response_WebBinding::Status, &Response_WebBinding::desc,
                    &Response_WebBinding::RoleId, &Response_WebBinding::UserId, &Response_WebBinding::Account,
                    &Response_WebBinding::Password, &Response_WebBinding::OldUserId> {};

struct Response_Account_Anon : Response_WebBase { // "API_Anon"
    int64_t RoleId = 0, UserId = 0;
    std::string Token, Desc;
    int Retail = 0, First = 0;
    struct Wire;
};
struct Response_Account_Anon::Wire
    : engine::Named<&Response_Account_Anon::Type, &Response_Account_Anon::Status, &Response_Account_Anon::RoleId,
                    &Response_Account_Anon::UserId, &Response_Account_Anon::Token, &Response_Account_Anon::Desc,
                    &Response_Account_Anon::Retail, &Response_Account_Anon::First> {};

struct Response_API_BIND { // "API_Bind"
    int First = 0;
    std::string Token;
    int UserId = 0, Status = 0;
    std::string Desc, method;
    bool BindFacebook = false, BindGoogle = false, BindGameCenter = false;
    struct Wire;
};
struct Response_API_BIND::Wire
    : engine::Named<&Response_API_BIND::First, &Response_API_BIND::Token, &Response_API_BIND::UserId,
                    &Response_API_BIND::Status, &Response_API_BIND::Desc, &Response_API_BIND::method,
                    &Response_API_BIND::BindFacebook, &Response_API_BIND::BindGoogle,
                    &Response_API_BIND::BindGameCenter> {};

// ---- purchases

struct WeInfo { // an order for the prepaid wallet
    std::string appId, partnerId, prepayId, nonceStr, timeStamp, sign, package;
    struct Wire;
};
struct WeInfo::Wire : engine::Named<&WeInfo::appId, &WeInfo::partnerId, &WeInfo::prepayId, &WeInfo::nonceStr,
                                    &WeInfo::timeStamp, &WeInfo::sign, &WeInfo::package> {};

struct OrderInfo { // an order for the aggregating channel
    std::string goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl, extrasParams;
    double price = 0, amount = 0;
    int count = 0;
    struct Wire;
};
struct OrderInfo::Wire
    : engine::Named<&OrderInfo::goodsID, &OrderInfo::goodsName, &OrderInfo::goodsDesc, &OrderInfo::quantifier,
                    &OrderInfo::cpOrderID, &OrderInfo::callbackUrl, &OrderInfo::extrasParams, &OrderInfo::price,
                    &OrderInfo::amount, &OrderInfo::count> {};

struct Response_CreatePayOrder { // "API_Pay"
    using WeInfo = ::WeInfo;
    int Status = 0;
    std::string m; // the pay mark that was sent
    WeInfo WeiXinData;
    std::string AliData;
    OrderInfo QuickSDKData;
    bool ShowTips = false;   // when the payment ends
    bool WaitServer = false; // the purchase is over once the game server has confirmed it
    struct Wire;
};
struct Response_CreatePayOrder::Wire
    : engine::Named<&Response_CreatePayOrder::Status, &Response_CreatePayOrder::m, &Response_CreatePayOrder::WeiXinData,
                    &Response_CreatePayOrder::AliData, &Response_CreatePayOrder::QuickSDKData,
                    &Response_CreatePayOrder::ShowTips, &Response_CreatePayOrder::WaitServer> {};

struct Response_CreateBiliPayOrder { // "API_Pay" for the games portal
    int status = 0, uid = 0;
    std::string server_id;
    int total_fee = 0, game_money = 0;
    std::string out_trade_no, subject, body, extension_info, notify_url, order_sign;
    struct Wire;
};
struct Response_CreateBiliPayOrder::Wire
    : engine::Named<&Response_CreateBiliPayOrder::status, &Response_CreateBiliPayOrder::uid,
                    &Response_CreateBiliPayOrder::server_id, &Response_CreateBiliPayOrder::total_fee,
                    &Response_CreateBiliPayOrder::game_money, &Response_CreateBiliPayOrder::out_trade_no,
                    &Response_CreateBiliPayOrder::subject, &Response_CreateBiliPayOrder::body,
                    &Response_CreateBiliPayOrder::extension_info, &Response_CreateBiliPayOrder::notify_url,
                    &Response_CreateBiliPayOrder::order_sign> {};

struct transaction {
    std::string trans_id, product;
    bool success = false;
    struct Wire;
};
struct transaction::Wire : engine::Named<&transaction::trans_id, &transaction::product, &transaction::success> {};

struct Response_PostApplePayVerify {
    int Status = 0;
    std::vector<transaction> Data;
    struct Wire;
};
struct Response_PostApplePayVerify::Wire
    : engine::Named<&Response_PostApplePayVerify::Status, &Response_PostApplePayVerify::Data> {};

struct Response_PostGooglePlayVerify {
    int Status = 0;
    std::string OrderId;
    struct Wire;
};
struct Response_PostGooglePlayVerify::Wire
    : engine::Named<&Response_PostGooglePlayVerify::Status, &Response_PostGooglePlayVerify::OrderId> {};

// ---- screens

struct Response_GetBase { // "API_GIFT"
    int Status = 0;
    std::string Desc;
    struct Wire;
};
struct Response_GetBase::Wire : engine::Named<&Response_GetBase::Status, &Response_GetBase::Desc> {};

struct Response_GetMailDesc { // "MAIL_DESC"
    int Status = 0;
    std::vector<int> KList;         // ids of letters
    std::vector<std::string> VList; // their texts, at the same places
    struct Wire;
};
struct Response_GetMailDesc::Wire
    : engine::Named<&Response_GetMailDesc::Status, &Response_GetMailDesc::KList, &Response_GetMailDesc::VList> {};

struct Response_API_SECTION_RANK {
    std::string LowerLimit, UpperLimit;
    std::string Rate; // per cent
    struct Wire;
};
struct Response_API_SECTION_RANK::Wire
    : engine::Named<&Response_API_SECTION_RANK::LowerLimit, &Response_API_SECTION_RANK::UpperLimit,
                    &Response_API_SECTION_RANK::Rate> {};

struct Response_WorldCupMine {
    int Status = 0, ActivityId = 0;
    int Team = 0; // 0 or less: none is chosen yet
    struct Wire;
};
struct Response_WorldCupMine::Wire
    : engine::Named<&Response_WorldCupMine::Status, &Response_WorldCupMine::ActivityId, &Response_WorldCupMine::Team> {
};

struct Response_WorldCupTeams {
    int Status = 0;
    std::vector<int> Teams;
    struct Wire;
};
struct Response_WorldCupTeams::Wire : engine::Named<&Response_WorldCupTeams::Status, &Response_WorldCupTeams::Teams> {};
