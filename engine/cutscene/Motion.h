// Moves properties of objects along curves: places, scale, rotation, colour, and whether they are shown. In a template:
//
//   <MotionPlayer>
//     <lines>
//       <line object="lbl_title" kind="Scale" curve="0 0, 0.2 1.2, 0.3 1"/>
//       <line object="lbl_title" kind="Alpha" curve="0 0, 0.2 1"/>
//     </lines>
//   </MotionPlayer>
#pragma once
#include "engine/base/Curve.h"
#include "engine/base/Enumeration.h"
#include "engine/base/Fields.h"
#include "engine/object/Object.h"

#include <vector>

namespace engine {

class SceneObject;

// Places are local; those of widgets are relative to their anchors. Turn is in degrees anticlockwise. Alpha fades the
// `Group` on the object if there is one, otherwise its picture. An object is active while the curve is above 0.
ENUMERATION(MotionKind, int, X, Y, Z, Scale, ScaleX, ScaleY, Turn, Alpha, Red, Green, Blue, Active);

struct MotionLine {
    Ref<SceneObject> object; // null is the one with the motion
    MotionKind kind = MotionKind::X;
    Curve curve;

    void Apply(SceneObject& carrier, float time) const;
    struct Members;
};
struct MotionLine::Members : MEMBERS(MotionLine, object, kind, curve) {};

void ApplyMotion(const std::vector<MotionLine>& lines, SceneObject& carrier, float time);
float LengthOf(const std::vector<MotionLine>& lines); // up to the last key

} // namespace engine
