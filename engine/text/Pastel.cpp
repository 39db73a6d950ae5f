#include "engine/text/Pastel.h"

#include "engine/object/Class.h"
#include "engine/picture/Mesh.h"

#include <algorithm>

namespace engine {

CLASS(Pastel, Base<Component>, Implements<MeshEffect>, Member<&Pastel::saturation>);

void Pastel::ChangeMesh(Mesh& mesh) {
    for (Vertex& vertex : mesh.vertices) {
        const Color color = vertex.color;
        const auto [least, most] = std::minmax({color.r, color.g, color.b});
        if (most - least <= saturation * most) continue;
        vertex.color = Lerp({most, most, most, color.a}, color, saturation * most / (most - least)).Bytes();
    }
}

} // namespace engine
