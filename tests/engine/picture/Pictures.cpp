#include "tests/engine/picture/Pictures.h"

#include "engine/object/SceneObject.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine {

Camera& PictureTest::MakeCamera(float depth) {
    auto& camera = SceneObject::Make("camera").Add<Camera>();
    camera.size = Display::Size().y / 2;
    camera.near = -1000;
    camera.depth = depth;
    camera.background = {0.2f, 0.4f, 0.6f, 0};
    return camera;
}

Color32 PictureTest::At(int x, int y) { return Graphics::Read()[size_t(y * int(Display::Size().x) + x)]; }

void PictureTest::ExpectPicture(const std::string& name) {
    const std::string stored = SOURCE_DIR "/tests/engine/picture/" + name + ".png",
                      drawn = SCRATCH_DIR "/" + name + ".png";
    std::filesystem::create_directories(SCRATCH_DIR);
    ASSERT_TRUE(Display::SavePng(drawn));
    auto read = [](const std::string& file) {
        std::stringstream bytes;
        bytes << std::ifstream(file, std::ios::binary).rdbuf();
        return Texture::Decode(bytes.str());
    };
    auto expected = read(stored), found = read(drawn);
    ASSERT_TRUE(expected) << "There is no " << stored << ". Look at " << drawn << " and copy it there if it is right.";
    ASSERT_EQ(expected->Width(), found->Width());
    ASSERT_EQ(expected->Height(), found->Height());
    long total = 0, wrong = 0;
    for (size_t i = 0; i < found->Pixels().size(); ++i) {
        Color32 a = expected->Pixels()[i], b = found->Pixels()[i];
        int difference = std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
        total += difference, wrong += difference > 150;
    }
    const double pixels = double(found->Pixels().size());
    EXPECT_LT(double(total) / pixels, 3) << "Compare " << drawn << " with " << stored;
    EXPECT_LT(double(wrong) / pixels, 0.01) << "Compare " << drawn << " with " << stored;
}

} // namespace engine
