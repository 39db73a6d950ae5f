#include "game/battle/ai/CellLabels.h"

#include "engine/content/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/text/Font.h"
#include "engine/text/Text.h"
#include "engine/ui/Canvas.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/TerrainMono.h"

void CellLabels::BuildLabels(const char* canvasName, int fontSize, Color color) {
    auto& tol = Tol::inst();
    DestroyLabels();
    if (!tol.nodeManager) return;
    if (!DrawCanvas) {
        DrawCanvas = &SceneObject::MakeUI(canvasName);
        DrawCanvas->Add<engine::Canvas>();
    }
    MapRoot = &SceneObject::MakeUI("MapIndexRoot", DrawCanvas.get());
    for (auto& [place, cell] : tol.nodeManager->dic_terrain) {
        list.push_back(cell->Get<TerrainMono>());
        auto& label = SceneObject::MakeUI(cell->Name(), MapRoot.get()).Add<engine::Text>();
        label.takesTaps = false;
        label.SetFont(engine::Assets::Load<engine::Font>(tol.m_fontSDFName()));
        label.SetSize(float(fontSize));
        label.SetAlignment(engine::TextAlignment::Center);
        label.SetColor(color);
        label.SetText(Format("{0},{1}", place.x, place.y));
        m_MapDic[place] = &label;
    }
    FollowCells();
}

void CellLabels::DestroyLabels() {
    if (MapRoot) Destroy(std::exchange(MapRoot, nullptr).get());
    list.clear();
    m_MapDic.clear();
}

void CellLabels::FollowCells() {
    auto& scene = Tol::inst().battleCenter;
    if (!scene || !scene->mainCamera) return;
    for (auto& cell : list)
        if (cell)
            m_MapDic.at(cell->m_place())
                ->GetTransform()
                .SetPosition(scene->mainCamera->WorldToScreen(cell->GetTransform().Position()).XY());
}
