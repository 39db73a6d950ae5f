#include "game/net/web/ProtocolGame_HttpRequest.h"

#include "engine/base/DateTime.h"
#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/update/BuildVersionBindings.h"
#include "game/config/LanguageType.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/AppConst.h"
#include "game/platform/ClientSettings.h"

#include <map>

using Calls = ProtocolGame_HttpRequest;
using Result = Calls::Result;
using FieldMap = Calls::FieldMap;
using Field = ServerConst;
using std::to_string;

static std::string Ticks() { return to_string(engine::DateTime::Now().ticks); }
static std::string Device() { return Tol::inst().deviceUniqueIdentifier(); }
static std::string PlayerId() { return to_string(DataCenter::UserId()); }

static FieldMap With(FieldMap fields, const FieldMap& more) {
    for (auto& [name, value] : more) fields[name] = value;
    return fields;
}

static Result Post(const char* name, const FieldMap& fields, const char* addressKey = nullptr) {
    return HttpRequestManager::Instance()->PostRequest(name, ServerConst::GetURL(addressKey ? addressKey : name),
                                                       fields);
}

// A login passes the player's language in the query: only the form is signed.
static Result PostLogin(const char* name, FieldMap fields) {
    Calls::Sign(ClientSettings::Inst().signKey, fields);
    return HttpRequestManager::Instance()->PostRequest(name, ServerConst::GetURL(name), fields,
                                                       {{ServerConst::Param_lang, Calls::languageName()}});
}

static Result PostSigned(const char* name, FieldMap fields, const char* addressKey = nullptr) {
    Calls::Sign(ClientSettings::Inst().signKey, fields);
    return Post(name, fields, addressKey);
}

// ---- values

std::string Calls::buildVerion() {
    HOOK_RETURN();
    return BuildVersionBindings::GetBuildVersion();
}

std::string Calls::language() {
    HOOK_RETURN();
    return to_string(int(Tol::inst().language));
}

std::string Calls::languageName() {
    HOOK_RETURN();
    return std::string(engine::NameOfValue(Tol::inst().language));
}

std::string Calls::platform() {
    HOOK_RETURN();
    return to_string(AppConst::platform());
}

std::string Calls::assetVerion() {
    HOOK_RETURN();
    return AssetVersionManager::AssetVersionSaved();
}

FieldMap Calls::GetDefaultParams() {
    HOOK_RETURN();
    FieldMap fields{{"n", Ticks()}, {Field::PARAM_DEVICE, Device()}};
    if (const std::string id = Tol::inst().advertisingIdentifier(); !id.empty()) fields["ad"] = id;
    fields[Field::PARAM_RETAIL] = retailID();
    fields[Field::PARAM_VERSION] = buildVerion();
    fields[Field::PARAM_MARK] = AppConst::Mark();
    if (const std::string token = Token(); !token.empty()) fields["t"] = token;
    return fields;
}

static bool IsSecret(std::string_view field) {
    return field == "p" || field == "t" || field == Field::PARAM_TOKEN || field == "gtoken" ||
           field == Field::Param_receipt_data;
}

void Calls::Sign(Text key, FieldMap& fields) {
    HOOK(key, fields);
    if (key.empty() || fields.empty()) return;
    std::map<std::string, std::string> byName;
    for (auto& [name, value] : fields) byName[name] = value;
    std::string text;
    for (auto& [name, value] : byName) text += value + ".";
    fields["sign"] = engine::Md5Hex(text + key);

    std::string line = "Sign";
    const std::string& password = byName["p"]; // some providers' ids are also their passwords
    for (auto& [name, value] : fields)
        line += " " + name + "=" + (IsSecret(name) || (!value.empty() && value == password) ? "***" : value);
    LogManager::NetworkLogger().Log(line);
}

// ---- calls

Result Calls::V3_POST_AllInOne(Text mark) {
    HOOK_RETURN(mark);
    return PostSigned(ServerConst::API_Allin1, With(GetDefaultParams(), {{Field::PARAM_MARK, mark}}));
}

Result Calls::V4_POST_Login(Text account, Text password, Text method) {
    HOOK_RETURN(account, password, method);
    const FieldMap login{
        {"u", account}, {"p", password}, {"method", method}, {Field::Param_platform, Tol::GetPlatform()}};
    return PostLogin(ServerConst::API_Login, With(GetDefaultParams(), login));
}

Result Calls::V3_POST_Anon(Text uniqueId, Text device) {
    HOOK_RETURN(uniqueId, device);
    const FieldMap fields{{"n", Ticks()},
                          {"u", uniqueId},
                          {"p", ServerConst::GuestPWD()},
                          {Field::PARAM_RETAIL, retailID()},
                          {Field::PARAM_DEVICE, device},
                          {Field::PARAM_VERSION, buildVerion()},
                          {Field::PARAM_MARK, AppConst::Mark()}};
    return PostLogin(ServerConst::API_account_anon, fields);
}

Result Calls::POST_Binding(Text account, Text password, Text method) {
    HOOK_RETURN(account, password, method);
    const FieldMap link{{"method", method}, {"u", account}, {"p", password}};
    return PostSigned(ServerConst::API_Bind, With(GetDefaultParams(), link));
}

Result Calls::POST_QuickRealNameAge(Text account, Text password, Text mark, Text device, int age, int realName) {
    HOOK_RETURN(account, password, mark, device, age, realName);
    const FieldMap fields{{"n", Ticks()},
                          {Field::PARAM_RETAIL, retailID()},
                          {"u", account},
                          {"p", password},
                          {Field::PARAM_DEVICE, device},
                          {Field::PARAM_MARK, mark},
                          {Field::PARAM_TOKEN, Token()},
                          {"age", to_string(age)},
                          {"realname", to_string(realName)}};
    return PostSigned(ServerConst::API_QUICKSDK_AUTH, fields);
}

static FieldMap OrderFields(const FieldMap& more) {
    return With({{Field::PARAM_DEVICE, Device()}, {"n", Ticks()}, {"t", Calls::Token()}}, more);
}

Result Calls::V3_POST_Order_Create(int rechargeId, Text payType) {
    HOOK_RETURN(rechargeId, payType);
    const FieldMap order{
        {"r", to_string(rechargeId)}, {Field::PARAM_VERSION, buildVerion()}, {Field::PARAM_MARK, payType}};
    return PostSigned(ServerConst::API_Pay, OrderFields(order));
}

Result Calls::V3_POST_Order_Create_Steam(int rechargeId, Text payType, Text steamId, Text gameLanguage) {
    HOOK_RETURN(rechargeId, payType, steamId, gameLanguage);
    const FieldMap order{{"r", to_string(rechargeId)},
                         {"s", steamId},
                         {"l", gameLanguage},
                         {Field::PARAM_VERSION, buildVerion()},
                         {Field::PARAM_MARK, payType}};
    return PostSigned(ServerConst::API_Pay, OrderFields(order), ServerConst::API_Steam_Pay);
}

Result Calls::PostSteamVerify(Text steamId, uint64_t orderId, uint8_t authorized) {
    HOOK_RETURN(steamId, orderId, authorized);
    const FieldMap order{
        {"o", to_string(orderId)}, {"s", steamId}, {"a", to_string(authorized)}, {Field::PARAM_VERSION, buildVerion()}};
    return PostSigned(ServerConst::API_SteamVerify, OrderFields(order));
}

static Result PostStoreVerify(const char* name, const FieldMap& purchase) {
    const FieldMap buyer{{Field::Param_retail, Calls::retailID()},
                         {"role", PlayerId()},
                         {Field::PARAM_TOKEN, Calls::Token()},
                         {Field::Param_buildverion, Calls::buildVerion()}};
    return PostSigned(name, With(With({{Field::PARAM_DEVICE, Device()}, {"game", "1"}}, purchase), buyer));
}

Result Calls::PostApplePayVerify(Text receipt) {
    HOOK_RETURN(receipt);
    const std::string now = engine::DateTime::Now().Text();
    return PostStoreVerify(ServerConst::API_ApplePayVerify, {{Field::Param_receipt_data, receipt}, {"nonce", now}});
}

Result Calls::PostGooglePlayVerify(Text package, Text product, Text purchaseToken) {
    HOOK_RETURN(package, product, purchaseToken);
    const std::string now = engine::DateTime::Now().Text();
    return PostStoreVerify(ServerConst::API_GooglePlayVerify,
                           {{"gtoken", purchaseToken}, {"nonce", now}, {"package", package}, {"product", product}});
}

Result Calls::V3_POST_Gift(Text code) {
    HOOK_RETURN(code);
    return PostSigned(
        ServerConst::API_GIFT,
        {{"n", Ticks()}, {"s0", code}, {Field::PARAM_VERSION, buildVerion()}, {Field::PARAM_TOKEN, Token()}});
}

Result Calls::PostSaveProp(const FieldMap& fields) {
    HOOK_RETURN(fields);
    return PostSigned(ServerConst::API_SaveProps, With(GetDefaultParams(), fields));
}

Result Calls::QuestionSubmit(Text report) {
    HOOK_RETURN(report);
    FieldMap fields{{"nonce", Ticks()},
                    {"playerid", PlayerId()},
                    {"name", ""},
                    {"bug", report},
                    {"device", Tol::inst().deviceModel()},
                    {Field::Param_buildverion, buildVerion()},
                    {"asset", assetVerion()}};
    if (DataCenter::UserId()) fields["name"] = DataCenter::Instance()->User->Name;
    std::string text;
    for (auto& [name, value] : fields)
        if (name != "name") text += value + ".";
    fields["sign"] = engine::Md5Hex(text + ClientSettings::Inst().signKey);
    return Post(ServerConst::API_Mail, fields);
}

Result Calls::POST_GetMailDescAll(Text mailIds) {
    HOOK_RETURN(mailIds);
    return Post(ServerConst::MAIL_DESC, {{Field::Param_lang, languageName()}, {"a", mailIds}});
}

Result Calls::POST_API_SECTION_RANK(int sectionId, int level) {
    HOOK_RETURN(sectionId, level);
    return Post(ServerConst::API_SECTION_RANK, {{"section", to_string(sectionId)}, {"level", to_string(level)}});
}

Result Calls::WorldCup_Mine(int activityId) {
    HOOK_RETURN(activityId);
    return Post(ServerConst::WorldCup_Mine, {{"activity", to_string(activityId)}, {Field::PARAM_TOKEN, Token()}});
}

Result Calls::WorldCup_Fan(int activityId, int team) {
    HOOK_RETURN(activityId, team);
    return Post(ServerConst::WorldCup_Fan,
                {{"activity", to_string(activityId)}, {"team", to_string(team)}, {Field::PARAM_TOKEN, Token()}});
}

Result Calls::WorldCup_Teams(int activityId) {
    HOOK_RETURN(activityId);
    return Post(ServerConst::WorldCup_Teams, {{"activity", to_string(activityId)}});
}

// ---- pages

static std::string BaseOr(const std::string& base, const char* key) {
    return base.empty() ? ServerConst::GetURL(key) : base;
}

static std::string Page(const std::string& base, const FieldMap& fields) {
    return base.empty() ? "" : HttpRequestManager::GetURLWithFields(base, fields);
}

static std::string PageInLanguage(const std::string& base) {
    return Page(engine::Replace(base, "{0}", Calls::languageName()), {});
}

static FieldMap WithClient(const FieldMap& first) {
    return With(first, {{Field::Param_platform, Calls::platform()},
                        {Field::Param_lang, Calls::language()},
                        {Field::Param_buildverion, Calls::buildVerion()}});
}

std::string Calls::GetNoticeURL(Text base) {
    HOOK_RETURN(base);
    return Page(BaseOr(base, ServerConst::HTML_Notice), WithClient({{Field::Param_retail, retailID()}}));
}

std::string Calls::GetRegisterURL(Text base) {
    HOOK_RETURN(base);
    return Page(BaseOr(base, ServerConst::HTML_Register), WithClient({{Field::PARAM_DEVICE, Device()},
                                                                      {Field::PARAM_RETAIL, retailID()},
                                                                      {Field::PARAM_MARK, AppConst::Mark()}}));
}

std::string Calls::GetChangePwdURL(Text base) {
    HOOK_RETURN(base);
    return Page(BaseOr(base, ServerConst::HTML_ChangePwd), WithClient({{Field::Param_retail, retailID()}}));
}

std::string Calls::GetResetPwdURL(Text base) {
    HOOK_RETURN(base);
    return Page(BaseOr(base, ServerConst::HTML_ResetPwd), WithClient({{Field::Param_retail, retailID()}}));
}

std::string Calls::GetBindingURL(Text device) {
    HOOK_RETURN(device);
    const FieldMap fields{{Field::PARAM_RETAIL, retailID()},
                          {Field::PARAM_MARK, AppConst::Mark()},
                          {Field::PARAM_VERSION, buildVerion()},
                          {Field::PARAM_DEVICE, device},
                          {Field::PARAM_TOKEN, Token()},
                          {Field::Param_lang, language()},
                          {"g", "1"}};
    return Page(ServerConst::GetURL(ServerConst::HTML_Binding), fields);
}

std::string Calls::GetUserinfoURL() {
    HOOK_RETURN();
    return Page(ServerConst::GetURL(ServerConst::HTML_Userinfo), {{Field::PARAM_TOKEN, Token()}});
}

std::string Calls::GetBindRealNameURL() {
    HOOK_RETURN();
    return Page(ServerConst::GetURL(ServerConst::HTML_BindRealName), {{Field::PARAM_TOKEN, Token()}});
}

std::string Calls::GetTermURL(Text base) {
    HOOK_RETURN(base);
    return PageInLanguage(BaseOr(base, ServerConst::HTML_Term));
}

std::string Calls::GetPrivatePolicyURL(Text base) {
    HOOK_RETURN(base);
    return PageInLanguage(BaseOr(base, ServerConst::HTML_Policy));
}

std::string Calls::GetShopDetailURL(Text base) {
    HOOK_RETURN(base);
    return PageInLanguage(base);
}
