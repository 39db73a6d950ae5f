#include "engine/video/FullScreenMovie.h"

#include "engine/base/Format.h"
#include "engine/content/Assets.h"
#include "engine/gui/Gui.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Taps.h"
#include "engine/video/FilmPlayer.h"

namespace engine {

CLASS(FullScreenMovie, Base<Component>, Implements<ClickHandler>);

static PerGame<Ref<FullScreenMovie>> playing;

Ref<FullScreenMovie> FullScreenMovie::Playing() { return *playing; }

Ref<FullScreenMovie> FullScreenMovie::Play(const std::string& file, MovieControl control, MovieScaling scaling,
                                           Action<bool> whenOver) {
    SceneObject& root = SceneObject::MakeUI("FullScreenMovie");
    root.KeepOverScenes();
    root.Add<Canvas>().SetOrder(Canvas::MovieOrder); // its controls are drawn in immediate mode, so they are on top
    root.Add<TapTester>();
    root.Add<Image>().SetColor(Color::Black);
    auto& movie = root.Add<FullScreenMovie>();
    movie.control_ = control;
    movie.scaling_ = scaling;
    movie.whenOver_ = std::move(whenOver);

    SceneObject& picture = SceneObject::MakeUI("picture", &root);
    picture.Add<RawImage>().SetColor({1, 1, 1, 0});
    auto& player = picture.Add<FilmPlayer>();
    player.film = Assets::Load<Film>(file.substr(0, file.rfind('.')));
    player.ended.Add({&movie, [&movie](FilmPlayer&) { movie.End(true); }});
    player.failed.Add({&movie, [&movie](FilmPlayer&, std::string) { movie.End(false); }});
    player.playOnLoad = false;
    player.Play();
    if (control == MovieControl::Full || control == MovieControl::Minimal)
        Gui::Pass().Add(Action<>::Of<&FullScreenMovie::DrawControls>(&movie));
    *playing = &movie;
    return *playing;
}

static Vector2 Scaled(Vector2 own, Vector2 room, MovieScaling scaling) {
    const float across = room.x / own.x, up = room.y / own.y;
    switch (scaling) {
    case MovieScaling::Fill: return room;
    case MovieScaling::AspectFit: return own * std::min(across, up);
    case MovieScaling::AspectFill: return own * std::max(across, up);
    default: return own;
    }
}

void FullScreenMovie::LateUpdate() {
    auto& image = *Owner().Child(0).Get<RawImage>();
    const auto& film = Owner().Child(0).Get<FilmPlayer>()->film;
    if (!film) return;
    if (image.texture) image.SetColor(Color::White);
    image.Rect().SetSize(Scaled(film->size, Display::Size(), scaling_));
}

void FullScreenMovie::DrawControls() {
    const auto& player = *Owner().Child(0).Get<FilmPlayer>();
    const float bottom = Display::Size().y - 50;
    if (Gui::Button("Done", Rect{20, bottom, 100, 36})) return End(true);
    if (control_ == MovieControl::Full && player.film)
        Gui::Label(Format("{0:0.0} / {1:0.0} s", player.Position(), player.film->length), Rect{140, bottom, 200, 36});
}

void FullScreenMovie::OnPointerClick(PointerEvent&) {
    if (control_ == MovieControl::CancelOnInput) End(true);
}

void FullScreenMovie::End(bool played) {
    Destroy(&Owner());
    std::exchange(whenOver_, {})(played);
}

} // namespace engine
