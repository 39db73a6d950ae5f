#include "engine/service/PaidOrders.h"

#include "engine/io/Json.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/Class.h"
#include "engine/object/Component.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/service/StandInKit.h"

#include <algorithm>
#include <set>

namespace engine {

static constexpr const char* Key = "services.paid";
static constexpr float Pause = 10; // seconds
static constexpr int RareTurn = 6; // refused orders are only sent again every so many pauses

struct PaidOrder {
    struct Field {
        std::string name, value;
        using Wire = MEMBERS(Field, name, value);
    };
    std::string id, call, server;
    std::vector<Field> fields;
    using Wire = MEMBERS(PaidOrder, id, call, server, fields);
};

struct PaidBook {
    std::vector<PaidOrder> orders;
    using Wire = MEMBERS(PaidBook, orders);
};

static PerGame<std::set<std::string>> underWay, refusedLately; // by the order's id

static std::vector<PaidOrder> Load() {
    PaidBook book;
    FromJson(ProtectedStore::Get(Key), book);
    return book.orders;
}

static bool Save(std::vector<PaidOrder> orders) {
    if (!orders.empty()) return ProtectedStore::Put(Key, ToJson(PaidBook{std::move(orders)}));
    ProtectedStore::Delete(Key);
    return true;
}

static void Forget(const std::string& id) {
    auto orders = Load();
    std::erase_if(orders, [&](auto& order) { return order.id == id; });
    Save(std::move(orders));
}

static void Ask(const PaidOrder& order, bool again, std::function<void(int)> heard) {
    const OutsideSettings& settings = StandInKit::Inst().settings;
    StandInKit::Fields fields;
    for (auto& [name, value] : order.fields) fields[name] = value;
    if (again) fields["late"] = "1"; // the player is owed it, even if it has sold out meanwhile
    underWay->insert(order.id);
    StandInKit::Inst().Tell(settings.paidAddress(order.call), settings.key, fields, [=, id = order.id](int status) {
        underWay->erase(id);
        heard(status);
    });
}

// A refusal may be temporary: the server's disk was full, or it has restarted and the player has yet to log in again.
static void AskAgain(bool alsoRefused) {
    if (alsoRefused) refusedLately->clear();
    const OutsideSettings& settings = StandInKit::Inst().settings;
    for (const PaidOrder& order : Load()) {
        const bool waits = underWay->contains(order.id) || refusedLately->contains(order.id);
        if (waits || order.server != settings.server() || settings.paidAddress(order.call).empty()) continue;
        Ask(order, true, [id = order.id](int status) {
            if (status == 0) Forget(id);
            if (status > 0) refusedLately->insert(id);
        });
    }
}

struct PaidOrdersClock : Component {
    void OnCreate() override { StartRoutine(Run()); }
    Routine Run() {
        for (int turn = 1;; ++turn) {
            co_await RealSeconds(Pause);
            AskAgain(turn % RareTurn == 0);
        }
    }
};
CLASS(PaidOrdersClock, Base<Component>);

void PaidOrders::Begin() {
    constexpr const char* name = "PaidOrders";
    if (FindActive(name)) return;
    SceneObject& clock = SceneObject::Make(name);
    clock.KeepOverScenes();
    clock.Add<PaidOrdersClock>();
}

bool PaidOrders::AnyLeft() {
    const auto& server = StandInKit::Inst().settings.server;
    return server && std::ranges::any_of(Load(), [&](auto& order) {
               return order.server == server() && !refusedLately->contains(order.id);
           });
}

const char* PaidOrders::WhyNot(int refusal) { return refusal == NotKept ? "NotKept" : "NotTaken"; }

void PaidOrders::Tell(const std::string& call, const std::map<std::string, std::string>& fields,
                      std::function<void(int)> refused) {
    const OutsideSettings& settings = StandInKit::Inst().settings;
    if (!settings.paidAddress) return refused(0);
    PaidOrder order{fields.at("order"), call, settings.server(), {}};
    for (auto& [name, value] : fields) order.fields.push_back({name, value});
    auto orders = Load();
    orders.push_back(order);
    if (!Save(orders)) { // saved first, or it would be lost if this program ended
        Forget(order.id);
        return refused(NotKept);
    }
    Save(std::move(orders)); // again, so that the backup copy has it, too
    Ask(order, false, [=](int status) {
        if (status >= 0) Forget(order.id);
        refused(std::max(status, 0));
    });
}

} // namespace engine
