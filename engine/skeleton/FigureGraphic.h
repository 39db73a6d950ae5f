// Shows a skeletal figure in the interface, with its first bone at the pivot of its rectangle. One pixel of its drawing
// is one unit of the canvas.
#pragma once
#include "engine/skeleton/Figure.h"
#include "engine/ui/Graphic.h"

namespace engine {

class FigureGraphic : public Graphic, public Figure {
public:
    FigureGraphic() : Figure(static_cast<const Component&>(*this)) {}

    void Update() override;
    Texture* MainTexture() const override;
    void BuildMesh(Mesh& mesh) override;
    Component& AsComponent() override { return *this; }
    float UnitsPerUnit() const override { return 100; }

    void OnEnable() override;
    void OnDisable() override;
    static void PoseAll(); // marks the meshes of those that have moved

private:
    uint32_t drawn_ = 0; // the version of the pose that was last drawn
};

} // namespace engine
