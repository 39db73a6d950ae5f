// The base of everything drawn inside a canvas: images, texts, skeleton graphics and the game's own shapes. It builds
// its mesh when something about it has changed and a camera draws it, and never otherwise.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/object/Component.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

namespace engine {

class Canvas;
class UIRect;

class Graphic : public Component {
public:
    Color color{1, 1, 1, 1}; // after writing a field directly call SetDirty; the setters do
    bool takesTaps = true;
    Held<Material> material; // none is the toolkit's default

    void SetColor(Color value);
    void SetMaterial(Held<Material> value);
    void SetTakesTaps(bool value) { takesTaps = value; }
    void SetDirty();       // its mesh is built anew before the next drawing
    void SetSizeChanged(); // the size it prefers may have changed: the layout above it runs in this frame
    void SetAllDirty() {
        SetDirty();
        SetSizeChanged();
    }

    UIRect& Rect() const;
    Canvas* GetCanvas() const; // the nearest one above it
    const Mesh& GetMesh();     // in the rectangle's own space; built first if something has changed

    virtual Texture* MainTexture() const { return nullptr; }
    virtual Held<Material> DrawMaterial() const { return material; }
    virtual void BuildMesh(Mesh& /*mesh*/) {}                         // in the rectangle's own space
    virtual bool HitBy(Vector2 /*localPoint*/) const { return true; } // beyond lying in its rectangle

    ~Graphic() override { ++listChanges; }
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { SetAllDirty(); }

    // Grow with every change of any graphic's mesh, or of what is shown and how.
    inline static uint32_t meshChanges = 0, listChanges = 0;

private:
    friend class CanvasPicture;
    Mesh mesh_;
    engine::Rect builtFor_;
    bool dirty_ = true;
};

} // namespace engine
