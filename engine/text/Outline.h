// A line around the letters of the text on the same object.
#pragma once
#include "engine/base/Color.h"
#include "engine/object/Component.h"
#include "engine/ui/MeshEffect.h"

namespace engine {

class Outline : public Component, public MeshEffect {
public:
    Color color{0, 0, 0, 0.5f};
    float width = 1; // in the text's units; at most about a tenth of its size

    Color GetColor() const { return color; }
    void SetColor(Color value);
    void SetWidth(float value);

    void ChangeMesh(Mesh& mesh) override;
    void OnEnable() override { Refresh(); }
    void OnDisable() override { Refresh(); }
    void OnSettings() override { Refresh(); }

private:
    void Refresh();
};

} // namespace engine
