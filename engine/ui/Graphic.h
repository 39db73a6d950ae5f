// The base of everything drawn inside a canvas: images, texts, skeleton graphics and the game's own shapes. It builds
// its mesh only when something about it has changed and a camera draws it.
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
    Color color{1, 1, 1, 1}; // call SetDirty after writing a field directly; the setters do
    bool takesTaps = true;
    Held<Material> material; // null is the default material

    void SetColor(Color value);
    void SetMaterial(Held<Material> value);
    void SetTakesTaps(bool value) { takesTaps = value; }
    void SetDirty();       // its mesh is rebuilt before it is next drawn
    void SetSizeChanged(); // its preferred size may have changed: the layout above it runs in this frame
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
    virtual bool HitBy(Vector2 /*localPoint*/) const { return true; } // checked after its rectangle

    ~Graphic() override { ++listChanges; }
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { SetAllDirty(); }

    // Counters that grow with every change of any graphic's mesh, or of what is shown and how.
    inline static uint32_t meshChanges = 0, listChanges = 0;

private:
    friend class CanvasPicture;
    Mesh mesh_;
    engine::Rect builtFor_;
    bool dirty_ = true;
};

} // namespace engine
