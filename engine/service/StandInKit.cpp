#include "engine/service/StandInKit.h"

#include "engine/base/Format.h"
#include "engine/base/Value.h"
#include "engine/io/Codec.h"
#include "engine/io/Json.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/service/OwnMembers.h"
#include "engine/service/PaidOrders.h"
#include "engine/service/Reply.h"

namespace engine {

static constexpr const char* DeviceKey = "services.key";

void BeginOutsideServices(OutsideSettings settings) {
    StandInKit::Inst().settings = std::move(settings);
    PaidOrders::Begin();
}
void SetOutsideLanguage(std::function<std::string()> language) { StandInKit::Inst().language = std::move(language); }

StandInKit& StandInKit::Inst() {
    static PerGame<StandInKit> one;
    return *one;
}

ServiceTexts StandInKit::Texts() const { return ServiceTexts::Load(language ? language() : "en"); }

ChannelMember StandInKit::PersonAt(const std::string& service) {
    std::string key = ProtectedStore::Get(DeviceKey);
    if (key.empty()) {
        key = Hex(SecureRandom(20));
        ProtectedStore::Put(DeviceKey, key);
    }
    const std::string id = Sha1Hex(key + " id " + service).substr(0, 24);
    // These two give the game only the id, which then also serves as the secret.
    const bool hasToken = service != "players" && service != "publisher";
    const ChannelMember person{id, hasToken ? Sha1Hex(key + " token " + service) : id, "Player " + id.substr(0, 4)};
    OwnMembers::Add(person, Sha1Hex(key + " device"));
    return person;
}

void StandInKit::Later(Action<> action) {
    Assets::Later("a service", [] { return nullptr; }, [action](Held<Asset>) { action(); });
}

void StandInKit::Message(std::string object, std::string method, std::string text) {
    Later([=] {
        if (SceneObject* found = FindActive(object)) found->Send(method, text);
    });
}

void StandInKit::Show(const std::string& textName) {
    if (!ServiceScript::Inst().sheets) return;
    const ServiceTexts texts = Texts();
    ShowServiceSheet(texts, texts[textName], texts["Close"], "");
}

static void Ask(const ServiceTexts& texts, Outcome scripted, const std::string& text, const std::string& yesName,
                std::function<void(Outcome)> done) {
    if (scripted != Outcome::Success || !ServiceScript::Inst().sheets) return done(scripted);
    ShowServiceSheet(texts, text, texts[yesName], texts["Cancel"],
                     [done](bool yes) { done(yes ? Outcome::Success : Outcome::Cancel); });
}

void StandInKit::Confirm(Outcome scripted, const std::string& text, const std::string& yesName, Action<Answer<>> done) {
    Ask(Texts(), scripted, text, yesName, [done](Outcome outcome) { Reply("a question", outcome, nullptr, done); });
}

void StandInKit::Login(const std::string& service, Action<Answer<ChannelMember>> done) {
    const ChannelMember person = PersonAt(service);
    Confirm(ServiceScript::Inst().login, Format(Texts()["Login"], person.name), "Continue",
            [=](const Answer<>& answer) {
                done({answer.outcome, answer.code, answer.message,
                      answer.outcome == Outcome::Success ? person : ChannelMember()});
            });
}

void StandInKit::AskToPay(const ServiceTexts& texts, const ChannelProduct& product, std::function<void(Outcome)> done) {
    Ask(texts, ServiceScript::Inst().purchase, Format(texts["Purchase"], product.name, product.price, product.currency),
        "Pay", std::move(done));
}

void StandInKit::Pay(const std::string& order, const std::string& goods, const std::string& price,
                     Action<Answer<>> done) {
    const std::string name = settings.goodsName ? settings.goodsName(goods) : goods;
    AskToPay(Texts(), {name, price, "RMB"}, [=, this](Outcome outcome) {
        if (outcome != Outcome::Success) return Reply("a payment", outcome, nullptr, done);
        PaidOrders::Tell("API_OrderPaid", {{"order", order}}, [=, this](int refusal) {
            const Answer<> failed{Outcome::Failure, refusal, Texts()[PaidOrders::WhyNot(refusal)]};
            Deliver("a payment", refusal ? failed : Answer<>(), done);
        });
    });
}

void StandInKit::Tell(const std::string& address, const std::string& key, const Fields& fields,
                      std::function<void(int)> heard) {
    WebForm form;
    std::string signedText;
    for (auto& [field, value] : fields) {
        form.AddText(field, value);
        signedText += value + ".";
    }
    form.AddText("sign", Md5Hex(signedText + key));

    const auto call = calls_.emplace(calls_.end(), address);
    call->SetForm(std::move(form));
    call->SetTimeout(25);
    call->SetWhenDone([=, this] {
        struct Taken {
            int Status = NoAnswer;
            using Wire = MEMBERS(Taken, Status);
        } reply;
        if (call->Status() != 200 || call->NetworkError() || !FromJson(call->Reply(), reply)) reply = {};
        heard(reply.Status);
        calls_.erase(call);
    });
    call->Send();
}

} // namespace engine
