// Many content files in one, as the client downloads them. Its assets are found by name like any other; while it is
// open, `Assets` finds them too. What was taken out of it lives on when it closes.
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
    static Held<Bundle> Read(std::string bytes, std::string name); // none if this is no sound bundle
    // Answers in one of the next frames, with none for a missing or broken file.
    static Loading Open(const std::string& file, Action<Held<Bundle>> whenOpen = {});
    ~Bundle() override;
    void Close(); // references to it read none from now on

    template <class T> Held<T> Take(std::string_view name) const {
        return dynamic_cast<T*>(AssetSource::Load(name, typeid(T)).get());
    }
    Loading TakeAsync(std::string_view name, const std::type_info& type, Action<Held<Asset>> whenDone = {});

    // Who knows in which bundle an asset lies, and opens it at once. `Assets` asks it for every name; it answers
    // none for all that is built in.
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
