// Which device this is, and the log of how players go through the story and the first steps.
#include "engine/io/Codec.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/Tol.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/ClientSettings.h"

using engine::Preferences;

static std::string NewGuid() {
    std::string digits = engine::Hex(engine::SecureRandom(16));
    for (size_t place : {20, 16, 12, 8}) digits.insert(place, "-");
    return digits;
}

std::string Tol::deviceUniqueIdentifier() const {
    HOOK_RETURN(this);
    if (auto& id = engine::ThisDevice().id; !id.empty() && id != "n/a") return id;
    const char* key = GamePlayerInfomation::deviceUniqueIdentifier;
    if (Preferences::GetText(key).empty()) {
        Preferences::SetText(key, NewGuid());
        Preferences::Save();
    }
    return Preferences::GetText(key);
}

std::string Tol::deviceModel() const {
    HOOK_RETURN(this);
    return engine::ThisDevice().model;
}

std::string Tol::GetMd5Hash(const std::string& text) {
    HOOK_RETURN(text);
    return engine::Md5Hex(text);
}

std::string Tol::m_url() {
    HOOK_RETURN();
    if (auto& address = ClientSettings::Inst().m_url; !address.empty()) return address;
    const std::string host = ServerConst::BootstrapHost();
    return ServerConst::IsBootstrapHost(host) ? host + "/w5/stat/log" : "";
}

void Tol::SeverAddUp(bool skipped, int id, const std::string& name) {
    HOOK(this, skipped, id, name);
    if (m_url().empty()) return;
    TolvanEngine::Net::FieldMap fields{{"id", deviceUniqueIdentifier()}, {"pid", std::to_string(DataCenter::UserId())},
                                       {"act", std::to_string(id)},      {"type", skipped ? "1" : "0"},
                                       {"dev", deviceModel()},           {"info", name}};
    std::string text;
    for (auto& [field, value] : fields) text += value + ".";
    fields["sign"] = GetMd5Hash(text + ClientSettings::Inst().statisticsSalt);

    // Nobody waits for the answer, but a request is cancelled when its owner drops it.
    std::erase_if(statisticsUnderWay, [](auto& request) { return request->Done(); });
    auto request = std::make_shared<engine::WebRequest>(HttpRequest::CreateURL({m_url()}, "", fields));
    request->SetTimeout(HttpRequest::timeout);
    request->Send();
    statisticsUnderWay.push_back(request);
}
