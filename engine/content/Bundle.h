// Many content files in one, as the client downloads them. Its assets are found by name like any other; while it is
// open, `Assets` finds them too. Assets already taken from it stay when it closes.
//
//   auto opening = Bundle::Open(path);
//   co_await opening;
//   if (Held<Bundle> bundle = opening.Get<Bundle>()) icon = bundle->Take<Sprite>("icon");
#pragma once
#include "engine/content/Assets.h"

#include <cstdint>
#include <map>

namespace engine {

class Bundle : public Asset, public AssetSource {
public:
    static Held<Bundle> Read(std::string bytes, std::string name); // null if this isn't a valid bundle
    // Finishes in one of the next frames, with null for a missing or broken file.
    static Loading Open(const std::string& file, Action<Held<Bundle>> whenOpen = {});
    ~Bundle() override;
    void Close(); // references to it are null from now on

    template <class T> Held<T> Take(std::string_view name) const {
        return dynamic_cast<T*>(AssetSource::Load(name, typeid(T)).get());
    }
    Loading TakeAsync(std::string_view name, const std::type_info& type, Action<Held<Asset>> whenDone = {});

    // Finds the bundle that an asset is in, and opens it at once. `Assets` calls it for every name; it returns null for
    // everything built in.
    using Finder = std::function<Held<Bundle>(std::string_view name)>;
    static Finder& HomeFinder();

    bool Read(const std::string& path, std::string& bytes) const override;
    std::string Where() const override { return name + ":"; }
    bool Trusted() const override { return false; }

private:
    struct Entry {
        size_t at;
        uint32_t packedSize, size, crc;
    };
    bool ReadTable();
    std::string bytes_;
    std::map<std::string, Entry, std::less<>> entries_;
};

} // namespace engine
