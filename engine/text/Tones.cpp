#include "engine/text/Tones.h"

#include "engine/object/Class.h"
#include "engine/picture/Mesh.h"

#include <algorithm>

namespace engine {

CLASS(Tones, Base<Component>, Implements<MeshEffect>, Member<&Tones::saturation>, Member<&Tones::brightness>);

void Tones::ChangeMesh(Mesh& mesh) {
    for (Vertex& vertex : mesh.vertices) {
        Color color = vertex.color;
        const auto [least, most] = std::minmax({color.r, color.g, color.b});
        if (most - least > saturation * most)
            color = Lerp({most, most, most, color.a}, color, saturation * most / (most - least));
        if (most > brightness) color = (color * (brightness / most)).WithAlpha(color.a);
        vertex.color = color.Bytes();
    }
}

} // namespace engine
