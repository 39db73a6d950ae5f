// Every text that the player sees is a row of the table of words, in the language of the table that is loaded.
#include "engine/base/FormatValues.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "game/config/Settings.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/FeatureLock.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::Commands, Tolvan::W5::Common::ErrorCode;

static constexpr int FirstLoadingTip = 80400000;

// Tables write a line break as two characters, "\n", and three spaces as "\0".
static std::string Breaks(std::string_view text) { return engine::Replace(text, "\\n", "\n"); }

std::string Tol::Word(int id, const Value::List& arguments) const {
    HOOK_RETURN(this, id, arguments);
    if (id == 0) return "";
    auto& row = GetExcelData<WordData>(id);
    std::string text = row ? row->cn : "error:" + std::to_string(id);
    if (!arguments.empty()) text = engine::FormatValues(text, arguments);
    return text.find('\\') == text.npos ? text : Breaks(engine::Replace(text, "\\0", "   "));
}

bool Tol::HasWord(int id) const {
    HOOK_RETURN(this, id);
    return bool(dataManager.TryGet<WordData>(id));
}

std::string Tol::ColorWord(const std::string& color, int id, const Value::List& arguments) const {
    HOOK_RETURN(this, color, id, arguments);
    return "<color=#" + color + ">" + Word(id, arguments) + "</color>";
}

std::string Tol::GetQualityColorText(const std::string& text, int quality) {
    HOOK_RETURN(text, quality);
    static constexpr const char* colors[] = {"ededed", "00c0ff", "e400ff", "ffb400", "ff005c", "0ecca6"};
    return Format("<color=#{0}>{1}</color>", colors[quality >= 1 && quality <= 5 ? quality : 0], text);
}

int Tol::GetRandomLoadingGameTips() {
    HOOK_RETURN();
    auto& count = inst().GetExcelData<SysconfData>(settings::LoadingTipCount);
    return FirstLoadingTip + engine::effectRandom.Int(0, count ? engine::ToInt(count->value) : 0);
}

std::string BaseData::NameByWord() const {
    HOOK_RETURN(this);
    return Tol::inst().Word(nameId);
}
std::string BaseData::DescribeByWord() const {
    HOOK_RETURN(this);
    return Tol::inst().Word(describeId);
}
std::string BaseData::Describe1ByWord() const {
    HOOK_RETURN(this);
    return Tol::inst().Word(describe1Id);
}
std::string BaseData::NameByQualityWord() const {
    HOOK_RETURN(this);
    return Tol::GetQualityColorText(NameByWord(), quality);
}
std::string BaseData::NameByQualityWord2() const {
    HOOK_RETURN(this);
    return Tol::GetQualityColorText("[" + NameByWord() + "]", quality);
}

// ---- the message box

void Tol::TipsText(int word, int ok, Action<> action, int cancel, int title, const Value::List& arguments) {
    HOOK(this, word, ok, action, cancel, title, arguments);
    Value::List all{word, title, ok, cancel, action};
    all.insert(all.end(), arguments.begin(), arguments.end());
    Notify(NotifyConst::TIPS_TEXT_BIG_SHOW, all);
}

void Tol::TipsTextWithCustomText(const std::string& content, const std::string& ok, Action<> action,
                                 const std::string& cancel, const std::string& title, const Value::List& arguments) {
    HOOK(this, content, ok, action, cancel, title, arguments);
    TipsText(0, 0, std::move(action), cancel.empty() ? -1 : 0, 0, arguments);
    Notify(NotifyConst::TIPS_TEXT_CUSTOMTEXT, {Breaks(content), Breaks(ok), Breaks(cancel), Breaks(title)});
}

void Tol::TipsError(const std::string& message, int errorCode) {
    HOOK(this, message, errorCode);
    if (HasWord(errorCode))
        TipsText(errorCode);
    else
        TipsTextWithCustomText(message);
}

// Tells the player that the connection is over. At the login gate the next tap connects again; on any other screen, OK
// leads back to the gate.
static void TellTheEnd(int word) {
    Tol::inst().TipsText(word, 0, [] {
        const auto isOpen = [](const char* screen) { return bool(GUIScreenManager::GetScreenFromName(screen)); };
        if (!isOpen("LoginGatePanel") || isOpen("SetGameNamePanel")) Tol::GameLogout(false);
    });
    TipsTextPanelMono::Insist();
}

void Tol::TipsCommandsError(int command) {
    HOOK(this, command);
    if (!engine::IsListed<Commands>(command))
        return TipsTextWithCustomText("UnKnowCommandError : " + std::to_string(command));
    switch (Commands(command)) {
        using enum Commands;
    case CmdDupLogin:
        engine::LogInfo("ErrorCode.DupLogin SDKManager LogOut 被T了");
        return TipsText(ErrorCode::DupLogin, 0, [] { SDKManager::Instance()->LogOut(true); });
    case CmdReLogin:
        engine::LogInfo("ErrorCode.Reconnect SDKManager LogOut");
        return TipsText(ErrorCode::Reconnect, 0, [] { SDKManager::Instance()->LogOut(false); });
    case CmdFreeze: return TellTheEnd(ErrorCode::Freeze);
    case CmdAccountNotExists: return TellTheEnd(ErrorCode::AccountNotExist);
    case CmdPasswordNotCorrect: return TellTheEnd(ErrorCode::PasswordError);
    case CmdRetailNotExists: return TellTheEnd(ErrorCode::RetailNotExists);
    case CmdAccountExists: return TellTheEnd(ErrorCode::AccountExists);
    case CmdMaintain: return TellTheEnd(ErrorCode::Maintain);
    case CmdTokenMiss: LoginManager::Instance()->UserInfo->Token.clear(); return SDKManager::Instance()->LogOut(true);
    default: return;
    }
}

std::string Tol::TipsSysconfOffDescribe(int id) {
    HOOK_RETURN(this, id);
    auto& row = GetExcelData<SysconfData>(id);
    if (!row) return "";
    const auto parts = BaseData::SplitToInt32ListError(row->value, '|', 0);
    FeatureLock{parts.at(0)}.Tell(parts.at(2));
    return "";
}

bool Tol::IsEquipOverload() {
    HOOK_RETURN(this);
    auto player = DataCenter::Instance();
    if (!player || int(player->Equips.size()) < player->EquipMax()) return true;
    TipsText(ErrorCode::WarehouseFull);
    return false;
}
