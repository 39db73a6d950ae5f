#include "engine/picture/Camera.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

CLASS(Camera, Base<Component>, Member<&Camera::orthographic>, Member<&Camera::size>, Member<&Camera::fieldOfView>,
      Member<&Camera::near>, Member<&Camera::far>, Member<&Camera::mask>, Member<&Camera::depth>,
      Member<&Camera::viewport>, Member<&Camera::clearing>, Member<&Camera::background>, Member<&Camera::target>,
      Member<&Camera::main>);

namespace {
std::vector<Camera*>& Active() {
    static auto* active = new std::vector<Camera*>;
    return *active;
}
float Slope(const Camera& camera) { return std::tan(camera.fieldOfView * std::numbers::pi_v<float> / 360); }
} // namespace

void Camera::OnEnable() { Active().push_back(this); }
void Camera::OnDisable() { std::erase(Active(), this); }

const std::vector<Camera*>& Camera::All() {
    auto& all = Active();
    std::ranges::sort(all, {}, [](Camera* camera) { return std::pair(camera->depth, camera->InstanceId()); });
    return all;
}

Camera* Camera::Main() {
    auto& all = All();
    auto found = std::ranges::find_if(all, &Camera::main);
    return found != all.end() ? *found : all.empty() ? nullptr : all.front();
}

Vector2 Camera::TargetSize() const {
    return target ? Vector2(float(target->Width()), float(target->Height())) : Display::Size();
}
Vector2 Camera::PixelSize() const { return TargetSize() * viewport.Size(); }
float Camera::Aspect() const {
    Vector2 pixels = PixelSize();
    return pixels.y > 0 ? pixels.x / pixels.y : 1;
}

Matrix4 Camera::View() const {
    const Transform& place = GetTransform();
    Matrix4 view = Matrix4::Place(place.Position(), place.Rotation(), {1, 1, 1}).Inverse();
    for (int column = 0; column < 4; ++column) view(2, column) = -view(2, column); // projections look along -z
    return view;
}

Matrix4 Camera::Projection() const {
    float top = orthographic ? size : near * Slope(*this), right = top * Aspect();
    return orthographic ? Matrix4::Orthographic(-right, right, -top, top, near, far)
                        : Matrix4::Perspective(-right, right, -top, top, near, far);
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    Vector3 seen = View().Point(point), place = Projection().Project(seen);
    Vector2 pixels = PixelSize(), corner = viewport.Min() * TargetSize();
    return {corner.x + (place.x + 1) / 2 * pixels.x, corner.y + (place.y + 1) / 2 * pixels.y, -seen.z};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    Vector2 pixels = PixelSize(), corner = viewport.Min() * TargetSize();
    if (pixels.x <= 0 || pixels.y <= 0) return GetTransform().Position();
    float top = orthographic ? size : point.z * Slope(*this);
    Vector2 place = (point.XY() - corner) / pixels * 2 - Vector2(1, 1);
    Vector3 seen(place.x * top * Aspect(), place.y * top, point.z);
    return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Ray Camera::ScreenRay(Vector2 point) const {
    Vector3 origin = ScreenToWorld(Vector3(point, near)), on = ScreenToWorld(Vector3(point, near + 1));
    return {origin, (on - origin).Normalized()};
}

} // namespace engine
