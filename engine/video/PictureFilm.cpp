// Films made of single pictures, see docs/content.md.
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/picture/Texture.h"
#include "engine/sound/SoundClip.h"
#include "engine/video/Film.h"

#include <algorithm>
#include <boost/json/value.hpp>

namespace engine {

namespace {
struct Pictures {
    std::vector<Held<Texture>> pictures;
    float seconds = 1; // each
    Held<SoundClip> sound;
    struct Members;
};
struct Pictures::Members : MEMBERS(Pictures, pictures, seconds, sound) {};

struct PictureReel : Film::Reel {
    explicit PictureReel(const Pictures& pictures) : shown(pictures) {}
    const Pictures shown;
    Held<Texture> At(double time) override {
        const double number = std::max(0.0, time) / double(shown.seconds);
        return shown.pictures[size_t(std::min(number, double(shown.pictures.size() - 1)))];
    }
};
Held<Film> LoadPictures(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    Pictures shown;
    SettingReader(file).Read(TypeOf<Pictures>(), &shown, TreeOf(json));
    std::erase_if(shown.pictures, [](auto& picture) { return !picture; }); // named in the log
    if (shown.pictures.empty() || !(shown.seconds > 0)) return nullptr;
    auto film = std::make_shared<Film>();
    film->length = double(shown.seconds) * double(shown.pictures.size());
    film->sound = shown.sound;
    film->open = [shown] { return std::make_unique<PictureReel>(shown); };
    return film;
}
} // namespace

ASSET_KIND(Film, ".film", LoadPictures);

} // namespace engine
