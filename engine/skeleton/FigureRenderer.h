// Shows a skeletal figure in the world, with its first bone at the object's place. When disabled it is invisible but
// plays on, since others may be waiting for the end of an animation.
#pragma once
#include "engine/picture/Mesh.h"
#include "engine/picture/Renderer.h"
#include "engine/skeleton/Figure.h"

#include <utility>
#include <vector>

namespace engine {

class FigureRenderer : public Renderer, public Figure {
public:
    FigureRenderer() : Figure(static_cast<const Component&>(*this)) {}

    // Draws with another material wherever `source`, one of its own, would be used.
    void Replace(Held<Material> source, Held<Material> with);
    void ClearReplaced() { replaced_.clear(); }
    size_t ReplacedCount() const { return replaced_.size(); }

    const Mesh& BuildMesh(); // for the current pose; drawing calls it by itself

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override;
    static void PlayHidden();
    void Draw(Drawing& drawing) override;
    Component& AsComponent() override { return *this; }

private:
    std::vector<std::pair<Held<Material>, Held<Material>>> replaced_;
    Mesh mesh_;
    int64_t playedIn_ = 0; // the last frame in which its tracks advanced
};

} // namespace engine
