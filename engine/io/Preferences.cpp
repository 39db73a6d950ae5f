#include "engine/io/Preferences.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "engine/io/KeptFile.h"
#include "engine/io/MainQueue.h"
#include "engine/io/ProtectedStore.h"
#include "engine/io/ThreadPool.h"

#include <boost/json/value.hpp>
#include <cmath>
#include <map>
#include <mutex>
#include <variant>

namespace engine {

namespace {

using Entry = std::variant<int, float, std::string>;

constexpr const char* Refused = "The preferences can't be written";
constexpr float Patience = 3; // seconds from a change until it is saved; several changes in a row are written together

struct Store {
    std::string folder;
    std::map<std::string, Entry, std::less<>> entries;
    bool changed = false;
    float saveIn = 0; // seconds; 0 if nothing is pending, or after a failure until the next change
    int count = 0;    // numbers the writes, see Write

    std::string Path() const { return folder + "/preferences.json"; }

    void Change() {
        changed = true;
        if (saveIn <= 0) saveIn = Patience;
    }

    void Load() {
        entries.clear();
        changed = false;
        saveIn = 0;
        if (folder.empty()) return;
        const auto understand = [this](const std::string& text) {
            entries.clear();
            bool whole = false;
            ParseJson(text, [&](const JsonValue& all) {
                whole = all.is_object();
                EachMember(all, [this](std::string_view key, const JsonValue& value) {
                    if (value.is_int64()) {
                        int number = 0;
                        ReadJson(value, number);
                        entries.emplace(key, number);
                    } else if (value.is_double()) {
                        entries.emplace(key, float(value.get_double()));
                    } else if (value.is_string()) {
                        std::string read;
                        ReadJson(value, read);
                        entries.emplace(key, std::move(read));
                    }
                });
            });
            return whole;
        };
        if (KeptFile::Read(Path(), understand) != KeptFile::Found::Damaged) return;
        entries.clear();
        LogError("The preferences can't be read: starting with the defaults");
        KeptFile::Report(Mishap::SettingsLost);
    }

    std::string Text() const {
        JsonWriter writer(true);
        writer.BeginObject();
        for (auto& [key, entry] : entries) {
            writer.Key(key);
            if (auto* number = std::get_if<float>(&entry))
                writer.Write(double(*number)); // keeps all its digits
            else if (auto* whole = std::get_if<int>(&entry))
                writer.Write(*whole);
            else
                writer.Write(std::get<std::string>(entry));
        }
        writer.EndObject();
        return writer.Text();
    }

    // The key comes first: without it on the disk, its secrets could never be read again.
    bool Save() {
        saveIn = 0;
        if (!changed || folder.empty()) return true;
        changed = !ProtectedStore::KeepKey(folder) || !Write(Path(), Text(), ++count);
        if (changed) LogError(Refused);
        return !changed;
    }

    // Saves on another thread, so that the frame doesn't wait for the disk. `Save` still treats everything as changed,
    // because the result isn't known here.
    void SaveAside() {
        saveIn = 0;
        if (!changed || folder.empty()) return;
        if (!ProtectedStore::KeepKey(folder)) return LogError(Refused);
        RunJob([path = Path(), text = Text(), number = ++count] {
            if (!Write(path, text, number)) LogError(Refused);
        });
    }

    // Called from any thread. A job that runs late must not overwrite newer data.
    static bool Write(const std::string& path, const std::string& text, int number) {
        static std::mutex mutex;
        static int last = 0;
        std::lock_guard lock(mutex);
        if (number < last) return true;
        last = number;
        return KeptFile::Write(path, text);
    }
};

Store& Loaded() {
    NeedMainThread();
    static Store store;
    if (store.folder != GetFolders().persistent) {
        store.Save();
        store.folder = GetFolders().persistent;
        store.Load();
    }
    return store;
}

template <class T> T Get(std::string_view key, T fallback) {
    Store& store = Loaded();
    auto at = store.entries.find(key);
    const T* value = at == store.entries.end() ? nullptr : std::get_if<T>(&at->second);
    return value ? *value : fallback;
}

void Set(std::string_view key, Entry value) {
    Store& store = Loaded();
    auto at = store.entries.find(key);
    if (at == store.entries.end())
        store.entries.emplace(key, std::move(value));
    else if (at->second != value)
        at->second = std::move(value);
    else
        return;
    store.Change();
}

} // namespace

int Preferences::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    return Get(key, std::string(fallback));
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
void Preferences::SetFloat(std::string_view key, float value) {
    if (std::isfinite(value))
        Set(key, value);
    else
        LogError("The preference {0} needs a finite number", key);
}

bool Preferences::Has(std::string_view key) { return Loaded().entries.contains(key); }

void Preferences::Delete(std::string_view key) {
    Store& store = Loaded();
    if (auto at = store.entries.find(key); at != store.entries.end()) {
        store.entries.erase(at);
        store.Change();
    }
}

bool Preferences::Save() { return Loaded().Save(); }
void Preferences::TakeBack() {
    if (Store& store = Loaded(); store.changed && !store.folder.empty()) store.Load();
}
void Preferences::Tick(float dt) {
    Store& store = Loaded();
    if (store.saveIn <= 0) return;
    store.saveIn -= dt;
    if (store.saveIn <= 0) store.SaveAside();
}

} // namespace engine
