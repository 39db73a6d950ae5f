#include "engine/service/StandInKit.h"

#include "engine/base/Format.h"
#include "engine/base/Value.h"
#include "engine/io/Codec.h"
#include "engine/io/Json.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/Class.h"
#include "engine/object/Component.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/service/OwnMembers.h"
#include "engine/service/Reply.h"

namespace engine {

static constexpr const char *DeviceKey = "services.key", *PaidKey = "services.paid";
static constexpr float TellingPause = 10; // seconds

// ---- orders that are paid, but not answered for

struct PaidOrder {
    struct Field {
        std::string name, value;
        using Wire = MEMBERS(Field, name, value);
    };
    std::string call, server; // the player may have a game at several servers
    std::vector<Field> fields;
    using Wire = MEMBERS(PaidOrder, call, server, fields);
};

struct PaidOrders {
    std::vector<PaidOrder> orders;
    using Wire = MEMBERS(PaidOrders, orders);

    static PaidOrders Load() {
        PaidOrders all;
        FromJson(ProtectedStore::Get(PaidKey), all);
        return all;
    }
    void Save() const {
        if (orders.empty())
            ProtectedStore::Delete(PaidKey);
        else
            ProtectedStore::Put(PaidKey, ToJson(*this));
    }
};

static void Forget(const PaidOrder& order) {
    PaidOrders all = PaidOrders::Load();
    std::erase_if(all.orders, [text = ToJson(order)](auto& one) { return ToJson(one) == text; });
    all.Save();
}

struct PaymentClock : Component { // goes when no order is left
    void OnCreate() override {
        CallEvery(TellingPause, TellingPause, [this] {
            if (!StandInKit::Inst().TellAgain()) Destroy(&Owner());
        });
    }
};
CLASS(PaymentClock, Base<Component>);

static void TellLater() {
    if (FindActive("Payments")) return;
    SceneObject& clock = SceneObject::Make("Payments");
    clock.KeepOverScenes();
    clock.Add<PaymentClock>();
}

// Without the port, which is another one each time that the game has its server inside.
static std::string ServerOf(const std::string& address) {
    const std::string server = address.substr(0, address.find('/', address.find("//") + 2));
    const size_t port = server.find_last_not_of("0123456789");
    return port != server.npos && server[port] == ':' ? server.substr(0, port) : server;
}

static PaidOrder Keep(const std::string& call, const std::string& address, const StandInKit::Fields& fields) {
    PaidOrder order{call, ServerOf(address), {}};
    for (auto& [name, value] : fields) order.fields.push_back({name, value});
    PaidOrders all = PaidOrders::Load();
    all.orders.push_back(order);
    all.Save();
    return order;
}

void BeginOutsideServices(OutsideSettings settings) {
    StandInKit::Inst().settings = std::move(settings);
    if (!PaidOrders::Load().orders.empty()) TellLater();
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
    // These two give the game nothing but the number, which is its secret then.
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

void StandInKit::Confirm(Outcome scripted, const std::string& text, const std::string& yesName, Action<Answer<>> done) {
    if (scripted != Outcome::Success || !ServiceScript::Inst().sheets)
        return Reply("a question", scripted, nullptr, done);
    const ServiceTexts texts = Texts();
    ShowServiceSheet(texts, text, texts[yesName], texts["Cancel"], [done](bool yes) {
        Reply("a question", yes ? Outcome::Success : Outcome::Cancel, nullptr, done);
    });
}

void StandInKit::Login(const std::string& service, Action<Answer<ChannelMember>> done) {
    const ChannelMember person = PersonAt(service);
    Confirm(ServiceScript::Inst().login, Format(Texts()["Login"], person.name), "Continue",
            [=](const Answer<>& answer) {
                done({answer.outcome, answer.code, answer.message,
                      answer.outcome == Outcome::Success ? person : ChannelMember()});
            });
}

void StandInKit::AskToPay(const std::string& goods, const std::string& price, Action<Answer<>> done) {
    const std::string name = settings.goodsName ? settings.goodsName(goods) : goods;
    Confirm(ServiceScript::Inst().purchase, Format(Texts()["Purchase"], name, price, "RMB"), "Pay", done);
}

void StandInKit::Pay(const std::string& order, const std::string& goods, const std::string& price,
                     Action<Answer<>> done) {
    AskToPay(goods, price, [=, this](const Answer<>& answer) {
        if (answer.outcome != Outcome::Success) return done(answer);
        TellPaid("API_OrderPaid", {{"order", order}}, [=, this](int status) {
            const Answer<> failed{Outcome::Failure, status, Texts()[WhyNotPaid(status)]};
            Deliver("a payment", status == 0 || status == NotAnswered ? Answer<>() : failed, done);
        });
    });
}

void StandInKit::TellPaid(const std::string& call, const Fields& fields, std::function<void(int)> heard) {
    if (!settings.paidAddress) return heard(0);
    const std::string address = settings.paidAddress(call);
    const PaidOrder order = Keep(call, address, fields); // first: the game may end at any moment
    Tell(address, settings.key, fields, [=](int status) {
        status == NotAnswered ? TellLater() : Forget(order);
        heard(status);
    });
}

void StandInKit::TellPaidLater(const std::string& call, const Fields& fields) {
    if (!settings.paidAddress) return;
    Keep(call, settings.paidAddress(call), fields);
    TellLater();
}

bool StandInKit::TellAgain() {
    const std::vector<PaidOrder> orders = PaidOrders::Load().orders;
    if (!calls_.empty()) return true;
    for (const PaidOrder& order : orders) {
        const std::string address = settings.paidAddress(order.call), text = ToJson(order);
        if (address.empty() || ServerOf(address) != order.server || refused_.contains(text)) continue;
        Fields fields;
        for (auto& [name, value] : order.fields) fields[name] = value;
        Tell(address, settings.key, fields, [=, this](int status) {
            if (status == 0) Forget(order);
            if (status > 0) refused_.insert(text);
        });
    }
    return !orders.empty();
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
            int Status = NotAnswered;
            using Wire = MEMBERS(Taken, Status);
        } reply;
        if (!call->MayHaveArrived())
            reply.Status = NotReached;
        else if (call->Status() != 200 || call->NetworkError() || !FromJson(call->Reply(), reply))
            reply = {};
        heard(reply.Status);
        calls_.erase(call);
    });
    call->Send();
}

} // namespace engine
