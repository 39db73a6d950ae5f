// Everything that the server keeps: records by kind (`Kind.h`) and key. They live in memory and, if a file is named,
// each also in a row of it. A record is saved if it was asked for with `Change`:
//
//   store.Change<Ranking>("arena").places[id] = points;       // made where there is none
//   if (const Account* account = store.Look<Account>(member)) ...
//
// Changes are settled in two steps. `Accept` ends a piece of work, such as one request; `Reject` undoes it. `Commit`
// writes everything accepted to disk, or undoes all of it. Call `Change` anew in every piece of work: an older
// reference stays valid, but what is changed through it isn't saved.
#pragma once
#include "server/Database.h"
#include "server/Kind.h"

#include <array>
#include <map>

namespace server {

class Store {
public:
    // Returns an empty text, or why the file cannot be used. Without a file the records last until the next `Open`.
    std::string Open(const std::string& file);
    void Close() { database_.Close(); }
    std::string Copy(const std::string& to) { return database_.Copy(to); } // copies the file while it is in use

    template <class T> const T* Look(const std::string& key = "") const {
        return static_cast<const T*>(Record(Kind::Of<T>(), key).get());
    }
    template <class T> T& Change(const std::string& key = "") { return *static_cast<T*>(Change(Kind::Of<T>(), key)); }
    template <class T> void Remove(const std::string& key) { Remove(Kind::Of<T>(), key); }
    template <class T> std::vector<std::string> Keys() const { return Keys(Kind::Of<T>()); } // sorted

    std::shared_ptr<void> Record(const Kind& kind, const std::string& key) const;

    bool Changed() const { return !open_.empty() || !unsaved_.empty(); }
    void Accept();
    void Reject();
    std::string Commit(); // accepts what is open; an empty text, or why everything was undone
    bool LacksRoom() const { return database_.LacksRoom(); } // the disk was full at the last `Commit`

private:
    using Digest = std::array<unsigned char, 32>; // zeros for no text
    struct Entry {
        const Kind* kind = nullptr;
        std::string key;
        std::shared_ptr<void> record;
        bool there = false;
        Digest saved{}; // of its text in the file
        // Its text at the last commit and after the last piece of work, as long as these may be undone; empty for none.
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
