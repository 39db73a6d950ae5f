#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Texture.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RawImage.h"
#include "engine/video/FilmPlayer.h"
#include "tests/engine/content/Fixture.h"

#include <cstdlib>

using namespace engine;

namespace {

struct FilmTest : ContentTest {
    FilmPlayer& Player(std::string_view film) {
        auto& player = SceneObject::MakeUI("film").Add<FilmPlayer>();
        player.playOnLoad = false;
        player.film = Assets::Load<Film>(film);
        player.prepared.Add([this](FilmPlayer&) { Note("prepared"); });
        player.started.Add([this](FilmPlayer&) { Note("started"); });
        player.ended.Add([this](FilmPlayer&) { Note("ended"); });
        player.failed.Add([this](FilmPlayer&, std::string why) { Note("failed: " + why); });
        return player;
    }
    void Note(const std::string& what) { told += what + ", "; }
    std::string TheFilm() {
        std::string bytes;
        EXPECT_TRUE(ReadFile(SOURCE_DIR "/tests/engine/video/film.ogv", bytes));
        return bytes;
    }
    std::string told;
};

const char* const dot = R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>)";

TEST_F(FilmTest, EventsComeInOrderAndInRealTime) {
    Write("one.svg", dot);
    Write("two.svg", dot);
    Write("opening.film", R"({"pictures": ["one", "two", "one"], "seconds": 0.5})");
    Time::SetScale(4);
    FilmPlayer& player = Player("opening");
    player.prepared.Add([](FilmPlayer& p) { p.Play(); });
    player.Prepare();
    EXPECT_EQ(told, "");
    game.Step(0.1f);
    EXPECT_EQ(told, "prepared, ");
    game.Step(0.1f);
    EXPECT_EQ(told, "prepared, started, ");
    game.Run(1.4f, 0.1f);
    EXPECT_EQ(told, "prepared, started, ");
    game.Run(0.2f, 0.1f);
    EXPECT_EQ(told, "prepared, started, ended, ");
    game.Run(2, 0.1f);
    EXPECT_EQ(told, "prepared, started, ended, ");
}

TEST_F(FilmTest, PreparingAlwaysAnswers) {
    Write("broken.ogv", TheFilm().substr(0, 300));
    FilmPlayer& player = Player("missing");
    player.Owner().SetActive(false); // it answers all the same
    player.Prepare();
    player.Prepare();
    game.Step(0.1f);
    EXPECT_EQ(told, "failed: there is no film, ");
    LogCapture log;
    EXPECT_FALSE(Assets::Load<Film>("broken"));

    told.clear();
    player.Play();
    player.Stop(); // no answer is wanted any more
    game.Run(1, 0.1f);
    EXPECT_EQ(told, "");
}

// Red dissolves into blue, over which something white goes from the left to the right.
TEST_F(FilmTest, PicturesDissolveAndMove) {
    const auto plain = [](const char* color, int width) {
        return Format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="1000"><rect width="{0}" )"
                      R"(height="1000" fill="{1}"/></svg>)",
                      width, color);
    };
    Write("red.svg", plain("#ff0000", 1334));
    Write("blue.svg", plain("#0000ff", 1334));
    Write("white.svg", plain("#ffffff", 300));
    Write("opening.film", R"({"scenes": [
        {"seconds": 2, "dissolve": 0, "layers": [{"picture": "red"}]},
        {"seconds": 4, "dissolve": 1, "layers": [{"picture": "blue"}, {"picture": "white", "x": "1 -500, 3 500"}]}]})");
    ASSERT_TRUE(Display::Open(Display::Mode::Offscreen, 133, 75));
    SceneObject& canvas = SceneObject::MakeUI("canvas");
    canvas.Add<Canvas>();
    FilmPlayer& player = Player("opening");
    player.Owner().GetTransform().SetParent(&canvas.GetTransform(), false);
    player.Owner().Add<RawImage>().Rect().SetSize({133, 75});
    const auto at = [](size_t x) { return Graphics::Read()[37 * 133 + x]; };
    const Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255};

    player.Play();
    while (!player.Playing()) game.Step(0.001f);
    game.Run(1, 0.1f);
    EXPECT_EQ(at(66), red);
    game.Run(1.5f, 0.1f);
    EXPECT_NEAR(at(66).r, 128, 20);
    EXPECT_NEAR(at(66).b, 128, 20);
    EXPECT_NEAR(at(16).b, 128, 20) << "the blue behind the white shines through";
    game.Run(0.5f, 0.1f);
    EXPECT_EQ(at(16), white);
    EXPECT_EQ(at(66), blue);
    game.Run(2, 0.1f);
    EXPECT_EQ(at(16), blue);
    EXPECT_EQ(at(116), white);
    game.Run(2, 0.1f);
    EXPECT_EQ(told, "prepared, started, ended, ");
    EXPECT_EQ(at(116), white) << "the last picture stays";
    Display::Close();
}

// A picture goes on beyond the sides of its drawing, but never above or below the frame, however near the view is.
TEST_F(FilmTest, EndsAtTheSameHeightAndAtNoWidth) {
    Write("sea.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="1834" height="1000">
        <rect width="917" height="1000" fill="#ff0000"/><rect x="917" width="917" height="1000" fill="#0000ff"/></svg>)");
    Write("wide.film", R"({"scenes": [{"layers": [{"picture": "sea"}]}]})");
    Write("high.film", R"({"scenes": [{"zoom": "0 1.5", "layers": [{"picture": "sea"}]}]})");
    const Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, black{0, 0, 0, 255};
    struct {
        const char* film;
        int width, height;
        std::vector<std::pair<Vector2, Color32>> seen;
    } cases[] = {{"wide", 360, 75, {{{2, 37}, red}, {{170, 37}, red}, {{190, 37}, blue}, {{357, 37}, blue}}},
                 {"high", 133, 200, {{{10, 47}, black}, {{10, 53}, red}, {{120, 147}, blue}, {{120, 153}, black}}}};
    for (auto& [film, width, height, seen] : cases) {
        SCOPED_TRACE(film);
        ASSERT_TRUE(Display::Open(Display::Mode::Offscreen, width, height));
        SceneObject& canvas = SceneObject::MakeUI("canvas");
        canvas.Add<Canvas>();
        FilmPlayer& player = Player(film);
        player.Owner().GetTransform().SetParent(&canvas.GetTransform(), false);
        player.Owner().Add<RawImage>().Rect().SetSize({133, 75});
        player.Play();
        game.Run(1.5f, 0.1f);
        const auto pixels = Graphics::Read();
        for (auto& [at, color] : seen) EXPECT_EQ(pixels[size_t(at.y) * size_t(width) + size_t(at.x)], color) << at.x;
        Destroy(&canvas);
        game.Step(0.1f);
        Display::Close();
    }
}

// Half a second of red, half a second of blue, with a white bar on top and a tone of 440 Hz.
TEST_F(FilmTest, OggFilmsHavePicturesAndSound) {
    Write("film.ogv", TheFilm());
    auto film = Assets::Load<Film>("film");
    ASSERT_TRUE(film);
    EXPECT_NEAR(film->length, 1, 0.01);
    auto reel = film->open();
    auto& sheet = SceneObject::MakeUI("sheet").Add<RawImage>();
    auto near = [](Color32 a, Color32 b) {
        return std::abs(a.r - b.r) < 40 && std::abs(a.g - b.g) < 40 && std::abs(a.b - b.b) < 40 && a.a == b.a;
    };
    const Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255};
    for (auto [time, color] : {std::pair(0.0, red), {0.45, red}, {0.55, blue}, {5.0, blue}}) {
        reel->Show(sheet, time);
        const auto& picture = sheet.texture;
        ASSERT_EQ(picture->Width(), 24);
        EXPECT_TRUE(near(picture->Pixels()[5 * 24 + 12], color)) << time;
        EXPECT_TRUE(near(picture->Pixels()[15 * 24 + 12], white)) << time;
    }
    const Samples samples = film->sound->Decode();
    EXPECT_EQ(samples.rate, 22050);
    EXPECT_NEAR(double(samples.values.size()), 22050, 1000);
    int rises = 0;
    for (size_t i = 1; i < samples.values.size(); ++i) rises += samples.values[i - 1] < 0 && samples.values[i] >= 0;
    EXPECT_NEAR(rises, 440, 22);

    ASSERT_TRUE(Display::Open(Display::Mode::Offscreen, 60, 40));
    FilmPlayer& player = Player("film");
    auto& image = player.Owner().Add<RawImage>();
    player.Play();
    game.Run(0.3f, 0.1f);
    EXPECT_TRUE(near(image.texture->Pixels()[5 * 24 + 12], red));
    game.Run(0.5f, 0.1f);
    EXPECT_TRUE(near(image.texture->Pixels()[5 * 24 + 12], blue));
    EXPECT_TRUE(player.Owner().Get<SoundSource>()->Playing());
    Display::Close();
    game.Run(1, 0.1f);
    EXPECT_EQ(told, "prepared, started, ended, ");
}

} // namespace
