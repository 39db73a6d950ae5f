#include "engine/picture/Drawing.h"

#include "engine/base/Log.h"
#include "engine/object/SceneBook.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
std::vector<Drawable*>& Shown() {
    static auto* shown = new std::vector<Drawable*>;
    return *shown;
}
} // namespace

void Drawable::ShowDrawable() {
    if (index_) return;
    Shown().push_back(this);
    index_ = Shown().size();
}

void Drawable::HideDrawable() {
    if (!index_) return;
    auto& shown = Shown();
    shown[index_ - 1] = shown.back();
    shown[index_ - 1]->index_ = index_;
    shown.pop_back();
    index_ = 0;
}

bool Drawing::Sees(int layer) const { return !camera || camera->Sees(layer); }

void Drawing::Add(Piece piece) {
    if (!piece.mesh || piece.mesh->Empty()) return;
    if (camera && piece.distance == 0 && piece.world) {
        const Matrix4& eye = camera->GetTransform().LocalToWorld();
        Vector3 forward = eye.Column(2).XYZ(), way = piece.world->Column(3).XYZ() - eye.Column(3).XYZ();
        piece.distance = Dot(forward, way);
    }
    if (std::isnan(piece.distance)) piece.distance = 0; // otherwise sorting would break for the others, too
    piece.added = uint32_t(pieces.size());
    pieces.push_back(piece);
}

void Drawing::CountPlaces(const Transform& transform, uint32_t& count) {
    uint32_t slot = transform.Slot();
    if (slot >= places_.size()) places_.resize(slot + 256);
    places_[slot] = ++count;
    for (Transform* child : transform.Children()) CountPlaces(*child, count);
}

uint32_t Drawing::PlaceOf(const Transform& transform) {
    if (places_.empty()) {
        uint32_t count = 0;
        for (Scene* scene : {&SceneBook::Inst().scene, &SceneBook::Inst().kept})
            for (SceneObject* root : scene->Roots()) CountPlaces(root->GetTransform(), count);
    }
    return transform.Slot() < places_.size() ? places_[transform.Slot()] : 0;
}

void Drawing::Collect() {
    pieces.clear();
    places_.clear();
    for (size_t i = 0; i < Shown().size(); ++i) {
        try {
            Shown()[i]->Draw(*this);
        } catch (...) { LogException("drawing"); }
    }
    Sort();
}

void Drawing::Sort() {
    auto before = [](const Piece& a, const Piece& b) {
        if (a.drawLayer != b.drawLayer) return a.drawLayer < b.drawLayer;
        if (a.order != b.order) return a.order < b.order;
        if (a.distance != b.distance) return a.distance > b.distance;
        return a.place != b.place ? a.place < b.place : a.added < b.added;
    };
    if (!std::ranges::is_sorted(pieces, before)) std::ranges::sort(pieces, before);
}

} // namespace engine
