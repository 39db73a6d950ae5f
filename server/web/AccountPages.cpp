// The pages of the game's own accounts. Each shows one form and receives its fields. It answers the game by going on to
// an address "webview://". There is no mail here: whoever knows the recovery word can replace a forgotten password.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Words.h"
#include "server/web/OwnAccounts.h"
#include "server/web/Pages.h"

namespace server {

static constexpr int NameIsTaken = 80977001, TooShort = 80977003; // ids of texts

static bool IsSent(const WebCall& call) { return call.fields.contains("sent"); }
static std::string AccountOf(const GameServer& server, const WebCall& call) {
    return AccountNamed(server.world, call.Field("account"));
}
static bool Fits(const std::string& text, size_t least) {
    return text.size() >= least && text.size() <= 64 && IsPlainText(text);
}

// A refused form says why, and still has what was typed.
static std::string Form(const engine::ServiceTexts& texts, const char* about, std::initializer_list<const char*> fields,
                        const WebCall& call = {}, const std::string& refusal = "") {
    std::string html = "<p>" + Escaped(refusal.empty() ? texts[about] : refusal) +
                       "</p>\n<form method=\"post\"><input type=\"hidden\" name=\"sent\" value=\"1\">\n";
    for (const std::string field : fields)
        html += engine::Format("<input type=\"{0}\" name=\"{1}\" placeholder=\"{2}\" value=\"{3}\">\n",
                               field.ends_with("password") ? "password" : "text", field,
                               Escaped(texts["Field " + field]), Escaped(call.Field(field)));
    return HtmlPage(html +
                    engine::Format("<input type=\"submit\" value=\"{0}\"><input type=\"reset\" value=\"{1}\"></form>\n",
                                   Escaped(texts["Continue"]), Escaped(texts["Cancel"])));
}

static std::string ToTheGame(const char* type, int status, Response_WebBinding answer = {}) {
    answer.Type = type;
    answer.Status = status;
    return HtmlPage("<meta http-equiv=\"refresh\" content=\"0;url=webview://" + Escaped(engine::ToJson(answer)) +
                    "\">\n");
}

std::string RefusalPage(int word) { return ToTheGame("register", word); }

static std::string RegisterForm(GameServer& server, const WebCall& call, int refusal = 0) {
    return Form(PageTexts(server, call.Language()), "AboutAccount", {"account", "password", "recovery"}, call,
                WordIn(server.world, call.Language(), refusal));
}

// Makes an account for the guest's player or, without a guest, for a new player.
static std::string Register(GameServer& server, const WebCall& call, const char* type, Player* guest) {
    World& world = server.world;
    const std::string name = AccountOf(server, call);
    if (!Fits(name, 3) || !Fits(call.Field("account"), 3) || !Fits(call.Field("password"), 6) ||
        !Fits(call.Field("recovery"), 6))
        return RegisterForm(server, call, TooShort);
    if (world.store.Look<OwnAccount>(name)) return RegisterForm(server, call, NameIsTaken);

    // Checked before the passwords are stretched, or endless new accounts would keep half of the cores busy.
    if (!guest && !server.TakesNewcomers(call.from)) return ToTheGame(type, ErrorCode::WaitAMoment);
    const Password password = call.passwords.New(call.Field("password"));
    const Password recovery = call.passwords.New(call.Field("recovery"));
    Player* made = guest ? guest : NewNamelessPlayer(server, call);
    if (!made) return ToTheGame(type, ErrorCode::WaitAMoment);
    Player& player = world.Change(*made); // kept, since somebody has chosen its name
    world.store.Change<OwnAccount>(name) = {password, recovery, player.key, HomeOf(call)};
    auto& logins = player.Kept<Logins>();
    if (guest) world.store.Remove<GuestAccount>(std::exchange(logins.guest, ""));
    logins.account = name;
    logins.language = call.Language();

    Response_WebBinding answer;
    answer.RoleId = answer.UserId = player.state.User->Id;
    answer.OldUserId = guest ? answer.UserId : 0;
    answer.Account = call.Field("account");
    answer.Password = call.Field("password");
    return ToTheGame(type, 0, answer);
}

WEB_PAGE(HTML_Register) {
    return IsSent(call) ? Register(server, call, "register", nullptr) : RegisterForm(server, call);
}

WEB_PAGE(HTML_Binding) {
    Player* player = PlayerOfToken(server.world, call.Field("token"));
    if (!player || player->Kept<Logins>().guest.empty()) return ToTheGame("binding", ErrorCode::NoUser);
    return IsSent(call) ? Register(server, call, "binding", player) : RegisterForm(server, call);
}

static std::string NewPassword(GameServer& server, const WebCall& call, const char* field,
                               Password OwnAccount::* proof) {
    const auto texts = PageTexts(server, call.Language());
    const auto form = [&](const std::string& refusal) {
        return Form(texts, "AboutPassword", {"account", field, "newpassword"}, call, refusal);
    };
    if (!IsSent(call)) return form("");
    if (const int doubt = Prove(server, call, AccountOf(server, call), proof, call.Field(field)))
        return ToTheGame("register", doubt);
    if (!Fits(call.Field("newpassword"), 6)) return form(WordIn(server.world, call.Language(), TooShort));

    // Whoever came in with the old password is logged out.
    OwnAccount& account = server.world.store.Change<OwnAccount>(AccountOf(server, call));
    account.password = call.passwords.New(call.Field("newpassword"));
    const std::string key = account.player;
    server.world.ForgetTokens(key);
    server.Dismiss(*server.world.Players().at(key), Commands::CmdTokenMiss);
    return TextPage(texts["PasswordChanged"]);
}

WEB_PAGE(HTML_ChangePwd) { return NewPassword(server, call, "password", &OwnAccount::password); }
WEB_PAGE(HTML_ResetPwd) { return NewPassword(server, call, "recovery", &OwnAccount::recovery); }

WEB_PAGE(HTML_Userinfo) {
    const Player* player = PlayerOfToken(server.world, call.Field("token"));
    if (!player) return ToTheGame("auth", ErrorCode::NoUser);
    const Logins& logins = player->Kept<Logins>();
    return TextPage(
        engine::Format(PageTexts(server, logins.language)["Account"], logins.account, player->state.User->Id));
}

// The name is asked for, but not kept.
WEB_PAGE(HTML_Auth) {
    Player* player = PlayerOfToken(server.world, call.Field("token"));
    if (!player) return ToTheGame("auth", ErrorCode::NoUser);
    if (!IsSent(call))
        return Form(PageTexts(server, player->Kept<Logins>().language), "AboutRealName", {"realname", "age"});
    const int age = engine::ToInt(call.Field("age"));
    if (!Fits(call.Field("realname"), 2) || age < 1 || age > 150) return ToTheGame("auth", ErrorCode::Input);
    player->Kept<Logins>().realName = true;
    SetAge(*player, age);
    return ToTheGame("auth", ErrorCode::OK);
}

} // namespace server
