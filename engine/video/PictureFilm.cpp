// Films made of pictures and figures that move, see docs/content.md.
#include "engine/base/Curve.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/sound/SoundClip.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/video/Film.h"

#include <algorithm>
#include <boost/json/value.hpp>

namespace engine {

namespace {
// The curves run over the seconds of the scene. Places are in pixels from the middle of the frame.
struct Layer {
    Held<Sprite> picture;
    Held<Skeleton> figure; // stands on its place
    std::string plays;     // the figure's animation, from when it is first seen
    Curve x, y, scale, turn, alpha;
    Color color{1, 1, 1, 1}, later{1, 1, 1, 1};
    Curve change;    // from the one colour at 0 to the other at 1
    float depth = 1; // how far it goes along with the view: not at all at 0, more than all at 2
    int times = 1;   // so many of the picture side by side
    bool mirrored = false, glows = false;
    struct Members;
};
struct Layer::Members : MEMBERS(Layer, picture, figure, plays, x, y, scale, turn, alpha, color, later, change, depth,
                                times, mirrored, glows) {};

struct FilmScene {
    float seconds = 4, dissolve = 1; // the second are part of the first; the scene before goes on meanwhile
    Curve x, y, zoom;                // where the view is
    std::vector<Layer> layers;       // from back to front
    struct Members;
};
struct FilmScene::Members : MEMBERS(FilmScene, seconds, dissolve, x, y, zoom, layers) {};

struct PictureFilm {
    std::vector<FilmScene> scenes;
    std::vector<Held<Sprite>> pictures; // or a scene of each, with these
    float seconds = 4, dissolve = 1;
    Held<SoundClip> sound;
    struct Members;
};
struct PictureFilm::Members : MEMBERS(PictureFilm, scenes, pictures, seconds, dissolve, sound) {};

constexpr Vector2 frame{1334, 1000}; // like the game's backgrounds: a wide screen shows less of its height

float ValueOf(const Curve& curve, double time, float otherwise) {
    return curve.keys.empty() ? otherwise : curve.At(float(time));
}

class PictureReel : public Film::Reel {
public:
    explicit PictureReel(const std::vector<FilmScene>& scenes) : scenes_(scenes) {}

    void Show(RawImage& sheet, double time) override {
        if (!root_) Build(sheet);
        const Vector2 room = sheet.Rect().Size() / frame;
        const float scale = std::max(room.x, room.y);
        root_->GetTransform().SetLocalScale({scale, scale, 1});
        for (size_t i = 0; i < scenes_.size(); ++i) {
            const FilmScene& scene = scenes_[i];
            const bool last = i + 1 == scenes_.size();
            SceneObject& object = root_->Child(int(i));
            object.SetActive(time >= 0 && (last || time < double(scene.seconds + scenes_[i + 1].dissolve)));
            if (object.Active()) {
                object.Get<Group>()->SetAlpha(std::min(1.0f, (float(time) + 1e-3f) / (scene.dissolve + 1e-3f)));
                for (size_t l = 0; l < scene.layers.size(); ++l)
                    Place(object.Child(int(l)), scene, scene.layers[l], time);
            }
            time -= double(scene.seconds);
        }
    }

private:
    void Build(RawImage& sheet) {
        sheet.SetColor(Color::Clear);
        if (SceneObject* before = sheet.Owner().Find("film")) Destroy(before); // its last picture has stayed
        root_ = &Make("film", sheet.Owner());
        for (const FilmScene& scene : scenes_) {
            SceneObject& object = Make("scene", *root_);
            object.SetActive(false);
            object.Add<Group>().SetBlocksTaps(false);
            for (const Layer& layer : scene.layers) Add(object, layer);
        }
    }
    static SceneObject& Make(const char* name, SceneObject& parent) {
        SceneObject& object = SceneObject::MakeUI(name, &parent);
        object.SetLayer(parent.Layer()); // seen by the same cameras
        return object;
    }
    static void Add(SceneObject& scene, const Layer& layer) {
        SceneObject& object = Make("layer", scene);
        if (layer.figure) {
            auto& figure = object.Add<FigureGraphic>();
            figure.skeleton = layer.figure, figure.animation = layer.plays;
            return;
        }
        auto& image = object.Add<Image>();
        image.SetSprite(layer.picture);
        image.SetMode(layer.times > 1 ? ImageMode::Tiled : ImageMode::Simple);
        if (layer.glows) image.SetMaterial(std::make_shared<Material>("UI/Add"));
        object.Rect()->SetPivot(layer.picture->pivot);
        object.Rect()->SetSize(layer.picture->Size() * Vector2(float(layer.times), 1));
    }
    static void Place(SceneObject& object, const FilmScene& scene, const Layer& layer, double time) {
        const float alpha = ValueOf(layer.alpha, time, 1);
        object.SetActive(alpha > 0);
        if (alpha <= 0) return;
        const float near = 1 + (ValueOf(scene.zoom, time, 1) - 1) * layer.depth;
        const float scale = ValueOf(layer.scale, time, 1) * near;
        const Vector2 view(scene.x.At(float(time)), scene.y.At(float(time)));
        const Vector2 at(layer.x.At(float(time)), layer.y.At(float(time)));
        object.Rect()->SetAnchoredPosition((at - view * layer.depth) * near);
        object.GetTransform().SetLocalScale({layer.mirrored ? -scale : scale, scale, 1});
        object.GetTransform().SetLocalEuler({0, 0, layer.turn.At(float(time))});
        auto& graphic = *object.Get<Graphic>();
        const Color color = Lerp(layer.color, layer.later, layer.change.At(float(time))) * Color(1, 1, 1, alpha);
        if (color != graphic.color) graphic.SetColor(color);
    }

    const std::vector<FilmScene> scenes_;
    Ref<SceneObject> root_; // below the sheet, and gone with it
};

Held<Film> LoadPictures(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    PictureFilm read;
    SettingReader(file).Read(TypeOf<PictureFilm>(), &read, TreeOf(json));
    for (auto& picture : read.pictures)
        read.scenes.push_back({.seconds = read.seconds, .dissolve = read.dissolve, .layers = {{.picture = picture}}});
    auto film = std::make_shared<Film>();
    film->size = frame;
    film->sound = read.sound;
    for (FilmScene& scene : read.scenes) {
        std::erase_if(scene.layers, [](auto& layer) { return !layer.picture && !layer.figure; }); // named in the log
        film->length += double(scene.seconds);
        if (!(scene.seconds > 0 && scene.seconds < 3600 && scene.dissolve >= 0)) return nullptr;
    }
    if (std::ranges::all_of(read.scenes, [](auto& scene) { return scene.layers.empty(); })) return nullptr;
    film->open = [scenes = read.scenes] { return std::make_unique<PictureReel>(scenes); };
    return film;
}
} // namespace

ASSET_KIND(Film, ".film", LoadPictures);

} // namespace engine
