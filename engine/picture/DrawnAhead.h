// Draws the pictures of a content folder in advance, on its own thread, while the player is still at the title: first
// those in films, then the other sprites, figures and their portraits. Whatever the screen waits for comes first.
// Drawing a backdrop takes several frames and an icon half a millisecond; unpacking them takes a tenth of that. Only
// one can exist at a time.
//
// A file can keep them for the next start. It is only used if it is complete and from this program; a picture whose SVG
// has changed is drawn again.
#pragma once
#include "engine/picture/PixelRuns.h"

#include <memory>
#include <string>
#include <string_view>
#include <thread>

namespace engine {

class DrawnAhead {
public:
    explicit DrawnAhead(std::string content, std::string file = "");
    ~DrawnAhead(); // waits for the picture that is being drawn, and frees them all

    // From now on also draws each sprite twice as large, since the window has become large, see Graphics::Density.
    static void DrawLarger();

    bool Done() const;
    // Null if it isn't ready: then the caller has to draw it.
    static std::shared_ptr<const PixelRuns> Find(std::string_view svg, float scale, PixelRuns::Part part);
    static bool Has(std::string_view svg, float scale, PixelRuns::Part part);
    // True if it isn't ready but still being drawn ahead. Then it comes next.
    static bool Awaited(std::string_view svg, float scale, PixelRuns::Part part);

private:
    void Begin();
    void Work(bool larger, const std::stop_token& stop);

    const std::string folder_, file_;
    std::jthread thread_;
};

} // namespace engine
