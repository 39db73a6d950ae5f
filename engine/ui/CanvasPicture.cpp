#include "engine/ui/CanvasPicture.h"

#include "engine/base/Action.h"
#include "engine/base/Format.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"

#include <algorithm>
#include <cmath>

namespace engine {

// ---- the list
namespace {
struct Lister {
    std::vector<CanvasPicture::Item>& items;

    void List(Transform& at, const Canvas* top, Canvas* canvas, float alpha, int masks) {
        if (!at.Owner().Active()) return;
        Graphic* graphic = nullptr;
        Mask* mask = nullptr;
        for (Component* component : at.Owner().Components()) {
            if (Canvas* one = As<Canvas>(component); one && one != top) {
                if (one->overrideSorting || !one->Enabled()) return; // it draws what is below itself, or not at all
                canvas = one;
            }
            if (!component->Enabled()) continue;
            if (Group* group = As<Group>(component)) alpha = group->ignoresAbove ? group->alpha : alpha * group->alpha;
            if (Graphic* one = As<Graphic>(component)) graphic = one;
            if (Mask* one = As<Mask>(component)) mask = one;
        }
        UIRect* rect = As<UIRect>(&at);
        if (!rect) {
            graphic = nullptr;
            mask = nullptr;
        }
        const int layer = at.Owner().Layer();
        if (mask) items.push_back({graphic, rect, canvas, alpha, masks, layer, Piece::OpensMask, graphic != nullptr});
        if (graphic && (!mask || mask->showGraphic))
            items.push_back({graphic, rect, canvas, alpha, masks + (mask ? 1 : 0), layer, Piece::Draws, !mask});
        for (Transform* child : at.Children()) List(*child, top, canvas, alpha, masks + (mask ? 1 : 0));
        if (mask) items.push_back({graphic, rect, canvas, alpha, masks, layer, Piece::ClosesMask, false});
    }
};

float AlphaAbove(const Canvas& canvas) {
    float alpha = 1;
    Group* own = canvas.Owner().Get<Group>();
    if (own && own->Enabled() && own->ignoresAbove) return 1;
    for (const SceneObject* at = canvas.Owner().Parent(); at; at = at->Parent()) {
        Group* group = at->Get<Group>();
        if (!group || !group->Enabled()) continue;
        alpha *= group->alpha;
        if (group->ignoresAbove) break;
    }
    return alpha;
}
} // namespace

bool CanvasPicture::List() {
    if (treeSeen_ == UIRect::changes.tree && listSeen_ == Graphic::listChanges) return false;
    treeSeen_ = UIRect::changes.tree;
    listSeen_ = Graphic::listChanges;
    auto before = std::exchange(items_, {});
    items_.reserve(before.size());
    Lister{items_}.List(canvas_.GetTransform(), &canvas_, &canvas_, AlphaAbove(canvas_), 0);
    ++Layout::counts.lists;
    return items_ != before;
}

const std::vector<CanvasPicture::Item>& CanvasPicture::Items() {
    if (List()) batched_ = false;
    return items_;
}

// ---- batches
void CanvasPicture::Batch::Cover(const Rect& area) {
    auto merged = [](const Rect& a, const Rect& b) {
        return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)},
                             {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)});
    };
    if (parts.size() % 16 == 0)
        groups.push_back(area);
    else
        groups.back() = merged(groups.back(), area);
    parts.push_back(area);
}

bool CanvasPicture::Batch::Touches(const Rect& area) const {
    for (size_t g = 0; g < groups.size(); ++g)
        if (groups[g].Overlaps(area))
            for (size_t i = g * 16; i < std::min(parts.size(), g * 16 + 16); ++i)
                if (parts[i].Overlaps(area)) return true;
    return false;
}

// Places are relative to the canvas, so moving it changes nothing.
bool CanvasPicture::Changed() {
    bool changed = false;
    if (movesSeen_ != Transform::Moves() || !batched_) {
        movesSeen_ = Transform::Moves();
        places_.resize(items_.size());
        Matrix4 toCanvas;
        bool known = false;
        for (size_t i = 0; i < items_.size(); ++i) {
            const UIRect& rect = *items_[i].rect;
            Place& place = places_[i];
            if (batched_ && place.version == rect.Version()) continue;
            if (!known) {
                toCanvas = canvas_.GetTransform().WorldToLocal();
                known = true;
            }
            const Matrix4 now = toCanvas * rect.LocalToWorld();
            place.version = rect.Version();
            bool same = batched_;
            for (int v = 0; v < 16 && same; ++v) // ignores rounding errors
                same = std::abs(now.values[v] - place.inCanvas.values[v]) < (v < 12 ? 1e-5f : 0.02f);
            if (same && items_[i].graphic && !items_[i].graphic->dirty_ && items_[i].graphic->builtFor_ == rect.Area())
                continue;
            place.inCanvas = now;
            changed = true;
        }
    }
    if (meshesSeen_ != Graphic::meshChanges) {
        meshesSeen_ = Graphic::meshChanges;
        for (const Item& item : items_) changed |= item.graphic && item.graphic->dirty_;
    }
    return changed;
}

void CanvasPicture::Add(const Item& item, const Matrix4& place) {
    Mesh shape;
    const Mesh* mesh = &shape;
    Key key{.masks = item.masks, .layer = item.layer, .role = item.role};
    if (item.graphic) {
        mesh = &item.graphic->GetMesh();
        key.material = item.graphic->DrawMaterial();
        key.texture = item.graphic->MainTexture();
    } else {
        shape.AddQuad(item.rect->Area(), {}, {255, 255, 255, 255});
    }
    if (mesh->Empty()) {
        if (item.role == Piece::Draws) return;
        shape.AddQuad({}, {}, {255, 255, 255, 255}); // a mask without a shape hides everything below it
        mesh = &shape;
    }

    thread_local std::vector<Vertex> vertices;
    vertices = mesh->vertices;
    Vector2 low(INFINITY, INFINITY), high(-INFINITY, -INFINITY);
    const Vector3 x = place.Column(0).XYZ(), y = place.Column(1).XYZ(), z = place.Column(2).XYZ();
    const Vector3 corner = place.Column(3).XYZ();
    for (Vertex& vertex : vertices) {
        Vector3& p = vertex.position;
        p = corner + x * p.x + y * p.y + z * p.z;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        if (item.role != Piece::Draws)
            vertex.color.a = 255; // a mask keeps its shape however faint it is
        else if (item.alpha < 1)
            vertex.color.a = uint8_t(float(vertex.color.a) * std::max(0.0f, item.alpha) + 0.5f);
    }
    const Rect area = Rect::Between(low, high);

    // A graphic joins the earliest batch of its kind, as long as it covers nothing drawn since. So the cells of a list
    // share their batches. Nothing moves past the start or end of a mask.
    Batch* batch = nullptr;
    for (size_t i = batchCount_; i-- > 0 && key.role == Piece::Draws;) {
        Batch& one = batches_[i];
        if (one.key == key) batch = &one;
        if (one.key.role != Piece::Draws || one.Touches(area)) break;
    }
    if (!batch) {
        if (batchCount_ == batches_.size()) batches_.emplace_back();
        batch = &batches_[batchCount_++];
        batch->textured = bool(key.texture);
        batch->key = std::move(key);
        batch->mesh.Clear();
        batch->parts.clear();
        batch->groups.clear();
    }
    batch->Cover(area);
    const auto first = uint32_t(batch->mesh.vertices.size());
    batch->mesh.vertices.insert(batch->mesh.vertices.end(), vertices.begin(), vertices.end());
    for (uint32_t index : mesh->indices) batch->mesh.indices.push_back(first + index);
}

void CanvasPicture::MakeBatches() {
    batchCount_ = 0;
    for (size_t i = 0; i < items_.size(); ++i) {
        if (items_[i].role == Piece::Draws && items_[i].alpha <= 0) continue;
        try {
            Add(items_[i], places_[i].inCanvas);
        } catch (...) {
            LogException(items_[i].graphic ? Format("the mesh of \"{0}\"", items_[i].graphic->Name()) : "a mask");
        }
    }
    for (size_t i = batchCount_; i < batches_.size(); ++i) batches_[i].key = {}; // releases what it no longer draws
    batched_ = true;
    ++Layout::counts.batches;
}

void CanvasPicture::Draw(Drawing& drawing, int drawLayer, int order) {
    if (List()) batched_ = false;
    if (Changed() || !batched_) MakeBatches();
    const uint32_t place = batchCount_ ? drawing.PlaceOf(canvas_.GetTransform()) : 0;
    for (size_t i = 0; i < batchCount_; ++i) {
        const Batch& batch = batches_[i];
        if (!drawing.Sees(batch.key.layer)) continue;
        if (batch.textured && !batch.key.texture) continue; // unloaded since
        drawing.Add({.mesh = &batch.mesh,
                     .world = &canvas_.GetTransform().LocalToWorld(),
                     .material = batch.key.material.get(),
                     .texture = batch.key.texture.get(),
                     .drawLayer = drawLayer,
                     .order = order,
                     .place = place,
                     .stencil = batch.key.masks,
                     .role = batch.key.role});
    }
}

} // namespace engine
