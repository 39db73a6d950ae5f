// All that the server keeps: records by kind (`Kind.h`) and key. They live in memory and, where a file is named, each
// in a row of it. Asking for a record with `Change` is what has it saved:
//
//   store.Change<Ranking>("arena").places[id] = points;       // made where there is none
//   if (const Account* account = store.Look<Account>(member)) ...
//
// Changes are settled in two steps. `Accept` closes a piece of work, such as one request, and `Reject` takes it back.
// `Commit` puts all that was accepted on disk, or takes all of it back. Ask anew in every piece of work: a reference
// that is held beyond it stays good, but what is done through it is not noticed.
#pragma once
#include "server/Database.h"
#include "server/Kind.h"

#include <array>
#include <map>

namespace server {

class Store {
public:
    // An empty text, or why the file cannot be used. Without a file the records last until the next `Open`.
    std::string Open(const std::string& file);
    void Close() { database_.Close(); }
    std::string Copy(const std::string& to) { return database_.Copy(to); } // of the file, while it is in use

    template <class T> const T* Look(const std::string& key = "") const {
        return static_cast<const T*>(Record(Kind::Of<T>(), key).get());
    }
    template <class T> T& Change(const std::string& key = "") { return *static_cast<T*>(Change(Kind::Of<T>(), key)); }
    template <class T> void Remove(const std::string& key) { Remove(Kind::Of<T>(), key); }
    template <class T> std::vector<std::string> Keys() const { return Keys(Kind::Of<T>()); } // in their own order

    std::shared_ptr<void> Record(const Kind& kind, const std::string& key) const;

    bool Changed() const { return !open_.empty() || !unsaved_.empty(); }
    void Accept();
    void Reject();
    std::string Commit(); // accepts what is open; an empty text, or why nothing has changed
    bool LacksRoom() const { return database_.LacksRoom(); } // the disk was full at the last `Commit`

private:
    using Digest = std::array<unsigned char, 32>; // zeros for no text
    struct Entry {
        const Kind* kind = nullptr;
        std::string key;
        std::shared_ptr<void> record;
        bool there = false;
        Digest saved{}; // of its text in the file
        // Its text at the last commit and after the last piece of work, while these may be taken back; empty for none.
        std::string before, accepted;
        bool open = false, unsaved = false;
    };

    void* Change(const Kind& kind, const std::string& key);
    void Remove(const Kind& kind, const std::string& key);
    std::vector<std::string> Keys(const Kind& kind) const;
    Entry& Opened(const Kind& kind, const std::string& key);
    bool Understand(const Database::Row& row);
    static Digest DigestOf(std::string_view text);
    static void Restore(Entry& entry, const std::string& text);

    Database database_;
    std::map<const Kind*, std::map<std::string, Entry>> entries_;
    std::vector<Entry*> open_, unsaved_;
};

} // namespace server
