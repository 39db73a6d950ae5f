// Two eyes for the camera on the same object. They look in the same direction, side by side, and their pictures are
// shifted to match at one distance. The camera itself still draws one picture; the projections are for callers that
// draw two.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Matrix4.h"
#include "engine/object/Component.h"

namespace engine {

class Camera;

ENUMERATION(Eye, int, Left, Right);

class StereoRig : public Component {
public:
    float separation = 0.022f; // between the eyes, in the world's units
    float convergence = 10;    // the distance at which both pictures match
};

// The camera's own projection if it has no rig or is orthographic.
Matrix4 StereoProjection(const Camera& camera, Eye eye);

} // namespace engine
