// Films made of pictures and figures that move, see docs/content.md.
#include "engine/base/Curve.h"
#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/sound/SoundClip.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/video/Film.h"

#include <algorithm>
#include <boost/json/value.hpp>

namespace engine {

namespace {
// The curves run over the scene's seconds. Places are in pixels from the centre of the frame.
struct Layer {
    std::string picture, figure; // one of them is set; a figure has its feet at its place
    std::string plays;           // the figure's animation, from when it is first seen
    Curve x, y, scale, turn, alpha;
    Color color{1, 1, 1, 1}, later{1, 1, 1, 1};
    Curve change;    // from the one colour at 0 to the other at 1
    float depth = 1; // how far it shifts as the view moves: not at all at 0, twice as far at 2
    int times = 1;   // how many of the picture side by side
    bool mirrored = false, glows = false;
    struct Members;

    Held<Sprite> sprite; // set shortly before its scene begins
    Held<Skeleton> skeleton;
    bool Load() { // false if it was loaded already
        if (sprite || skeleton) return false;
        if (figure.empty())
            sprite = Assets::Load<Sprite>(picture);
        else
            skeleton = Assets::Load<Skeleton>(figure);
        return true;
    }
};
struct Layer::Members : MEMBERS(Layer, picture, figure, plays, x, y, scale, turn, alpha, color, later, change, depth,
                                times, mirrored, glows) {};

struct FilmScene {
    float seconds = 4, dissolve = 1; // `dissolve` is part of `seconds`; the previous scene goes on meanwhile
    Curve x, y, zoom;                // where the view is
    std::vector<Layer> layers;       // from back to front
    struct Members;
};
struct FilmScene::Members : MEMBERS(FilmScene, seconds, dissolve, x, y, zoom, layers) {};

struct PictureFilm {
    std::vector<FilmScene> scenes;
    std::vector<std::string> pictures; // instead of scenes: one for each picture
    float seconds = 4, dissolve = 1;
    Held<SoundClip> sound;
    struct Members;
};
struct PictureFilm::Members : MEMBERS(PictureFilm, scenes, pictures, seconds, dissolve, sound) {};

constexpr Vector2 frame{1334, 1000}; // like the game's backgrounds: a wide screen shows less of its height
constexpr float widest = 1834;       // a picture that reaches a side of this is continued beyond that side

float ValueOf(const Curve& curve, double time, float otherwise) {
    return curve.keys.empty() ? otherwise : curve.At(float(time));
}

// Where a scene is played: in front of its own camera, far from everything else. So it results in one picture, which
// can dissolve as a whole.
class Stage {
public:
    Stage(FilmScene& scene, SceneObject& sheet) : scene_(scene), sheet_(&SceneObject::MakeUI("scene", &sheet)) {
        sheet_->SetLayer(sheet.Layer()); // seen by the same cameras
        sheet_->Add<RawImage>().SetTakesTaps(false);
        root_ = &SceneObject::Make("film");
        root_->KeepOverScenes();
        root_->GetTransform().SetLocalPosition({0, 0, -100'000});
        auto& camera = root_->Add<Camera>();
        camera.far = 200;
        camera.depth = -100;
        camera.background = Color::Black;
        SceneObject& canvas = SceneObject::MakeUI("canvas", &*root_);
        canvas.Add<Canvas>().SetMode(CanvasMode::ByCamera);
        canvas.Get<Canvas>()->SetCamera(&camera);
        layers_ = &SceneObject::MakeUI("layers", &canvas);
        for (Layer& layer : scene.layers) {
            layer.Load();
            Add(layer);
        }
    }
    Stage(const Stage&) = delete;
    ~Stage() { // its last picture stays on the sheet
        if (root_) Destroy(&*root_);
    }

    void TakePictureAway() {
        if (sheet_) Destroy(&*sheet_);
    }

    // `area` is the place of the film's sheet on the screen, in pixels.
    void Show(const Rect& area, float unit, double time) {
        if (!root_ || !sheet_) return;
        const Vector2 screen = Display::Size();
        if (!picture_ || Vector2(float(picture_->Width()), float(picture_->Height())) != screen) {
            picture_ = MakeAsset<Texture>("a film's scene", int(screen.x), int(screen.y));
            picture_->smooth = false; // shown pixel for pixel
        }
        root_->Get<Camera>()->target = picture_;
        auto& image = *sheet_->Get<RawImage>();
        image.SetTexture(picture_);
        image.SetColor({1, 1, 1, std::min(1.0f, (float(time) + 1e-3f) / (scene_.dissolve + 1e-3f))});

        const Vector2 room = area.Size() / frame;
        const float scale = std::max(room.x, room.y);
        const float half = (frame.y / 2 + 1) * scale; // a tall screen is black above and below the frame
        const float low = std::clamp(area.Center().y - half, 0.0f, screen.y);
        const float high = std::clamp(area.Center().y + half, 0.0f, screen.y);
        image.part = {0, low / screen.y, 1, (high - low) / screen.y};
        sheet_->Rect()->SetSize(Vector2(screen.x, high - low) / unit);
        sheet_->Rect()->SetAnchoredPosition((Vector2(screen.x, high + low) / 2 - area.Center()) / unit);
        layers_->GetTransform().SetLocalScale({scale, scale, 1});
        layers_->Rect()->SetAnchoredPosition(area.Center() - screen / 2);
        for (size_t i = 0; i < scene_.layers.size(); ++i) Place(layers_->Child(int(i)), scene_.layers[i], time);
    }

private:
    void Add(const Layer& layer) {
        SceneObject& object = SceneObject::MakeUI("layer", &*layers_);
        if (layer.skeleton) {
            auto& figure = object.Add<FigureGraphic>();
            figure.skeleton = layer.skeleton;
            figure.animation = layer.plays;
            return;
        }
        auto& image = object.Add<Image>();
        if (!layer.sprite) return image.SetColor(Color::Clear); // the log names it
        image.SetSprite(layer.sprite);
        image.SetMode(layer.times > 1 ? ImageMode::Tiled : ImageMode::Simple);
        if (layer.glows) image.SetMaterial(std::make_shared<Material>("UI/Add"));
        object.Rect()->SetPivot(layer.sprite->pivot);
        object.Rect()->SetSize(layer.sprite->Size() * Vector2(float(layer.times), 1));
        const float left = layer.sprite->pivot.x * layer.sprite->Size().x, right = layer.sprite->Size().x - left;
        const bool leftmost = left > widest / 2 - 1, rightmost = right > widest / 2 - 1;
        image.mirrorAt = leftmost && rightmost ? MirrorSide::Both
                         : leftmost            ? MirrorSide::Left
                         : rightmost           ? MirrorSide::Right
                                               : MirrorSide::None;
    }
    void Place(SceneObject& object, const Layer& layer, double time) const {
        const float alpha = layer.sprite || layer.skeleton ? ValueOf(layer.alpha, time, 1) : 0;
        object.SetActive(alpha > 0);
        if (alpha <= 0) return;
        const float near = 1 + (ValueOf(scene_.zoom, time, 1) - 1) * layer.depth;
        const float scale = ValueOf(layer.scale, time, 1) * near;
        const Vector2 view(scene_.x.At(float(time)), scene_.y.At(float(time)));
        const Vector2 at(layer.x.At(float(time)), layer.y.At(float(time)));
        object.Rect()->SetAnchoredPosition((at - view * layer.depth) * near);
        object.GetTransform().SetLocalScale({layer.mirrored ? -scale : scale, scale, 1});
        object.GetTransform().SetLocalEuler({0, 0, layer.turn.At(float(time))});
        auto& graphic = *object.Get<Graphic>();
        const Color color = Lerp(layer.color, layer.later, layer.change.At(float(time))) * Color(1, 1, 1, alpha);
        if (color != graphic.color) graphic.SetColor(color);
    }

    FilmScene& scene_;
    Held<Texture> picture_;
    Ref<SceneObject> sheet_, root_, layers_;
};

class PictureReel : public Film::Reel {
public:
    explicit PictureReel(const std::vector<FilmScene>& scenes) : scenes_(scenes), stages_(scenes.size()) {}

    void Show(RawImage& sheet, double time) override {
        if (!root_) Clear(sheet);
        const Rect rect = sheet.Rect().Area();
        const Matrix4& place = sheet.Rect().LocalToWorld();
        const auto seen = [&](Vector2 at) { return Canvas::WorldToScreen(sheet.Rect(), place.Point(Vector3(at))); };
        const Rect area = Rect::Between(seen(rect.Min()), seen(rect.Max()));
        if (!(rect.width > 0 && area.width > 0)) return;

        for (size_t i = 0; i < scenes_.size(); ++i) {
            FilmScene& scene = scenes_[i];
            const double over = i + 1 < scenes_.size() ? double(scene.seconds + scenes_[i + 1].dissolve) : INFINITY;
            if (time >= 0 && time < over) {
                if (!stages_[i]) stages_[i] = std::make_unique<Stage>(scene, *root_);
                stages_[i]->Show(area, area.width / rect.width, time);
            } else if (stages_[i]) {
                stages_[i]->TakePictureAway();
                stages_[i] = nullptr;
            } else if (time > -loadedAhead) {
                for (Layer& layer : scene.layers)
                    if (layer.Load()) break; // one per frame
            }
            time -= double(scene.seconds);
        }
    }

private:
    static constexpr double loadedAhead = 2; // seconds before its scene begins

    void Clear(RawImage& sheet) {
        sheet.SetColor(Color::Clear);
        if (SceneObject* before = sheet.Owner().Find("film")) Destroy(before); // its last picture has stayed
        root_ = &SceneObject::MakeUI("film", &sheet.Owner());
        root_->SetLayer(sheet.Owner().Layer());
    }

    std::vector<FilmScene> scenes_;
    std::vector<std::unique_ptr<Stage>> stages_; // of the scenes that are seen
    Ref<SceneObject> root_;                      // below the sheet, and gone with it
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
        std::erase_if(scene.layers, [&file](const Layer& layer) {
            const std::string& name = layer.figure.empty() ? layer.picture : layer.figure;
            const bool missing = !Assets::Has(name);
            if (missing) LogError("{0}: there is no \"{1}\"", file.Place(), name);
            return missing;
        });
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
