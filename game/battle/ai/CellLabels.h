// A text on every cell of the board, on its own canvas: the base of the developers' overlays.
#pragma once
#include "game/Common.h"

class TerrainMono;

namespace engine {
class Text;
}

class CellLabels {
public:
    std::vector<Ref<TerrainMono>> list;
    Ref<SceneObject> DrawCanvas, MapRoot;
    OrderedMap<Vector2, Ref<engine::Text>> m_MapDic;

protected:
    void BuildLabels(const char* canvasName, int fontSize, Color color); // each shows the position of its cell
    void DestroyLabels();
    void FollowCells(); // call it every frame, as the camera and the board move
    bool LabelsShown() const { return DrawCanvas && DrawCanvas->Active(); }
};
