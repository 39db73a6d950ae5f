// The graphics card. It draws what the cameras see; only its source knows OpenGL. Everything else works without it.
#pragma once
#include "engine/base/Color.h"

#include <cstdint>
#include <vector>

namespace engine {

class Camera;
class Drawing;
class Material;
class Texture;
struct Matrix4;

class Graphics {
public:
    // What the last frame took. A draw call is what costs: pieces share one as long as material and texture agree.
    struct Count {
        int drawCalls = 0, triangles = 0, pieces = 0;
    };
    static const Count& LastFrame();

    static bool Open(bool window); // on the present context: draws into the window or into a picture in memory
    static void Close();           // textures go back to being pixels only
    static bool Ready();

    static void DrawFrame(); // every camera, those with a target texture first, then what lies over all
    static std::vector<Color32> Read(Texture* target = nullptr); // straight pixels from the bottom up; none: the screen

private:
    friend class Texture;
    static void Forget(Texture& texture);
    static uint32_t Bind(Texture& texture, bool scrolled = false);
    static void DrawInto(Texture* target);
    static void DrawCamera(Camera& camera);
    static void SetMaterial(const Material& material, bool masks, bool copies, const Matrix4& projection);
    static void DrawPieces(const Drawing& drawing, const Matrix4& projection, bool flat);
};

} // namespace engine
