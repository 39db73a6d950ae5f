// Draws the pictures of a content folder on a thread of its own, while the player still looks at the title: first what
// films show, then the other sprites, figures and their portraits. What the screen waits for comes before them all. A
// backdrop takes several frames to draw and an icon half a millisecond; to unpack them takes a tenth of that. There is
// one at a time.
//
// A file can keep them for the next start. It is believed only if it is whole and from this program; a picture whose
// text has changed is drawn anew.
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
    ~DrawnAhead(); // waits for the picture that is being drawn, and forgets all

    // Each sprite twice as large, too, from now on: the window has become large, see Graphics::Density.
    static void DrawLarger();

    bool Done() const;
    // None if it isn't ready: then whoever needs it draws it.
    static std::shared_ptr<const PixelRuns> Find(std::string_view svg, float scale, PixelRuns::Part part);
    static bool Has(std::string_view svg, float scale, PixelRuns::Part part);
    // True if it is still to be drawn. Then it comes next.
    static bool Awaited(std::string_view svg, float scale, PixelRuns::Part part);

private:
    void Begin();
    void Work(bool larger, const std::stop_token& stop);

    const std::string folder_, file_;
    std::jthread thread_;
};

} // namespace engine
