// A kind of record that the server keeps. Any struct that lists its members is one:
//
//   struct Mailbox {
//       int next = 1;
//       std::vector<Ptr<ProtoMail>> waiting;
//       using Wire = MEMBERS(Mailbox, next, waiting);
//   };
//
// It is kept as JSON under the struct's plain name. So members may come and go, but a renamed struct starts empty.
#pragma once
#include "server/RecordJson.h"

#include <map>
#include <memory>
#include <vector>

namespace server {
using engine::Named;

struct Kind {
    std::string_view name;
    std::shared_ptr<void> (*make)();
    void (*read)(const engine::JsonValue& from, void* record); // replaces all of the record
    void (*write)(engine::JsonWriter& to, const void* record);
    bool (*whole)(const void* record); // whether what was read can be used, if the struct has a `Whole()` to ask

    static const std::map<std::string_view, const Kind*>& All();
    static const Kind* Find(std::string_view name); // null for a kind that this program never uses
    static bool Add(const Kind& kind);

    template <class T> static const Kind& Of() {
        (void)known<T>;
        return of<T>;
    }

private:
    template <class T> static consteval std::string_view NameOf() {
        std::string_view text = __PRETTY_FUNCTION__; // "... [T = server::Mailbox]"
        text.remove_suffix(1);
        return text.substr(text.find_last_of(": ") + 1);
    }
    template <class T> static const Kind of;
    // Every kind that any code uses is known before the file is read.
    template <class T> static inline const bool known = Add(of<T>);
};

template <class T>
constinit const Kind Kind::of{
    NameOf<T>(),
    []() -> std::shared_ptr<void> { return std::make_shared<T>(); },
    [](const engine::JsonValue& from, void* record) {
        T& to = *static_cast<T*>(record);
        to = T{};
        engine::ReadJson(from, to);
    },
    [](engine::JsonWriter& to, const void* record) { engine::WriteJson(to, *static_cast<const T*>(record)); },
    []([[maybe_unused]] const void* record) {
        if constexpr (requires(const T& one) { one.Whole(); }) return static_cast<const T*>(record)->Whole();
        return true;
    },
};

// At most one record of each kind, made on first use.
class Parts {
public:
    template <class T> T& Get() { return *static_cast<T*>(Get(Kind::Of<T>())); }

    friend void WriteJson(engine::JsonWriter& writer, const Parts& parts);
    friend void ReadJson(const engine::JsonValue& value, Parts& parts);

private:
    void* Get(const Kind& kind);

    std::vector<std::pair<const Kind*, std::shared_ptr<void>>> records_;                // few, so a search is quick
    engine::OrderedMap<std::string, std::shared_ptr<const engine::JsonValue>> unknown_; // written back as read
};

} // namespace server
