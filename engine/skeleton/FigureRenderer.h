// Shows a skeletal figure in the world, with its first bone at the object's place.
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

    const Mesh& BuildMesh(); // as it stands now; drawing does it by itself

    void OnCreate() override;
    void Update() override;
    void Draw(Drawing& drawing) override;
    Component& AsComponent() override { return *this; }

private:
    std::vector<std::pair<Held<Material>, Held<Material>>> replaced_;
    Mesh mesh_;
};

} // namespace engine
