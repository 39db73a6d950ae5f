#include "game/battle/view/CurrentDownMono.h"

#include "engine/picture/SpriteRenderer.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <algorithm>

CLASS(CurrentDownMono, Base<BaseMono>, Call<&CurrentDownMono::Hide>);

void CurrentDownMono::Piece::Show(bool shown) const {
    if (!object || object->Active() == shown) return;
    object->SetActive(shown);
    if (shown)
        flashing.Restart();
    else
        flashing.Pause();
}

void CurrentDownMono::Start() {
    HOOK(this);
    auto find = [this](const std::string& name) {
        Piece piece{GetSelfChild(name), {}};
        if (auto* renderer = piece.object ? piece.object->Get<engine::SpriteRenderer>() : nullptr) {
            piece.flashing = engine::Tween::Alpha(*renderer, 0.3f, 0.8f).BackAndForth();
            piece.flashing.Pause();
        }
        return piece;
    };
    downTip = find("downTip");
    for (size_t i = 0; i < corners.size(); ++i) corners[i] = find(Format("downTip{0}", i));
    Hide();
}

void CurrentDownMono::ShowCurrent(RoleNews* news) {
    HOOK(this, news);
    GetTransform().SetLocalPosition({Tol::Dir * news->m_place.x, Tol::Dir * news->m_place.y, 0});
    const std::string& form = news->actorShow->formRange;
    downTip.Show(form.empty());
    for (auto& corner : corners) corner.Show(!form.empty());

    auto cells = TolvanExtensions::StrToListRangeV2(form, news->currentToRight());
    std::ranges::stable_sort(cells, [](Vector2 a, Vector2 b) { return Tol::CompareV2(a, b) < 0; });
    constexpr size_t cornerOfCell[] = {3, 2, 0, 1}; // lower left, upper left, lower right, upper right
    for (size_t i = 0; i < std::min(cells.size(), corners.size()); ++i)
        if (auto& corner = corners[cornerOfCell[i]].object)
            corner->GetTransform().SetLocalPosition({cells[i].x * Tol::Dir, cells[i].y * Tol::Dir, 0});
}

void CurrentDownMono::Hide() {
    HOOK(this);
    downTip.Show(false);
    for (auto& corner : corners) corner.Show(false);
}
