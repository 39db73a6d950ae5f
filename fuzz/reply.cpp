// The replies of the web API. The first byte chooses the call. A reply that can be read can also be written, and the
// result reads the same.
#include "engine/base/Log.h"
#include "fuzz/Samples.h"
#include "game/net/web/Response_Allin1.h"
#include "game/net/web/Responses.h"
#include "game/net/web/SteamOrder.h"

namespace {

struct Kind {
    void (*read)(std::string_view text);
    std::string sample;
};

template <class T> Kind KindOf(const T& sample = {}) {
    auto read = [](std::string_view text) {
        T reply, again;
        if (!engine::FromJson(text, reply)) return;
        const std::string written = engine::ToJson(reply);
        if (!engine::FromJson(written, again) || engine::ToJson(again) != written) std::abort();
    };
    return {read, engine::ToJson(sample)};
}

const Response_Allin1 bootstrap{.Assets = {{"http://a/", "1.0.2", "http://a/ping"}},
                                .Keys = {{"API_Login", "http://a/login"}, {"API_Pay", "http://a/pay"}},
                                .Servers = {{"a", 8000}}};
const Kind kinds[] = {
    {[](std::string_view text) { Response_Allin1::GetByJson(std::string(text)); }, engine::ToJson(bootstrap)},
    KindOf(bootstrap),
    KindOf<Response_GetLoginToken>(),
    KindOf<Response_QUICKSDK_Login>(),
    KindOf<Response_WebBinding>(),
    KindOf<Response_Account_Anon>(),
    KindOf<Response_API_BIND>(),
    KindOf<Response_CreatePayOrder>(),
    KindOf<Response_CreateBiliPayOrder>(),
    KindOf<SteamOrder>(),
    KindOf(Response_PostApplePayVerify{.Data = {{"7", "gems", true}}}),
    KindOf<Response_PostGooglePlayVerify>(),
    KindOf<Response_GetBase>(),
    KindOf(Response_GetMailDesc{.KList = {1, 2}, .VList = {"one", "two"}}),
    KindOf<Response_API_SECTION_RANK>(),
    KindOf<Response_WorldCupMine>(),
    KindOf(Response_WorldCupTeams{.Teams = {1, 2}}),
};

} // namespace

std::vector<std::string> Samples() {
    std::vector<std::string> samples;
    for (auto& kind : kinds) samples.push_back(char(samples.size()) + kind.sample);
    return samples;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::SetLogEnabled(false);
    if (size > 0) kinds[data[0] % std::size(kinds)].read({reinterpret_cast<const char*>(data) + 1, size - 1});
    return 0;
}
