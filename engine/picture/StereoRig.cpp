#include "engine/picture/StereoRig.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/picture/Camera.h"

namespace engine {

CLASS(StereoRig, Base<Component>, Member<&StereoRig::separation>, Member<&StereoRig::convergence>);

Matrix4 StereoProjection(const Camera& camera, Eye eye) {
    Matrix4 projection = camera.Projection();
    const auto* rig = camera.Owner().Get<StereoRig>();
    if (!rig || camera.orthographic || rig->convergence <= 0) return projection;
    const float toCentre = (eye == Eye::Left ? 0.5f : -0.5f) * rig->separation / rig->convergence; // at distance 1
    projection(0, 2) += toCentre * projection(0, 0);
    return projection;
}

} // namespace engine
