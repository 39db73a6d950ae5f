#include "game/ui/kit/CellList.h"

#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/BaseMono.h"
#include "game/ui/kit/UINode.h"

using engine::RecyclingList;

// Covers the town behind the cells with mist. A list that scrolls counts as full.
static void LayMist(RecyclingList& list) {
    SceneObject* view = list.content ? list.content->Owner().Parent() : nullptr;
    SceneObject* mist = view ? view->Find("mist") : nullptr;
    if (!mist) return;
    constexpr float thinEnd = 36, below = 16;
    const float room = view->Rect()->Size().y;
    float end = 0;
    for (const SceneObject* cell : list.Cells()) {
        const engine::UIRect& rect = *cell->Rect();
        end = std::max(end, rect.Size().y * rect.Pivot().y - rect.AnchoredPosition().y + below);
    }
    if (list.content->Size().y > room + 1) end = room + thinEnd;
    mist->Rect()->SetSizeDelta({0, end});
}

void CellList::Bind(BaseMono& screen, const UINode& list, std::string cellTemplate, Fill fill) {
    list_ = list ? BaseMono::GetSafeComponent<RecyclingList>(*list.SceneObject()) : nullptr;
    if (!list_) return;
    list_->cellName = std::move(cellTemplate);
    screen.AddNotifyListener(NotifyConst::SCROLL_CELL_CONTENT, [own = list_, fill](const Value::List& args) {
        auto* cell = args.at(0).To<SceneObject*>();
        if (own && own->content && cell && cell->Parent() == &own->content->Owner()) fill(*cell, args.at(1));
    });
}

void CellList::Show(Value::List entries) {
    if (!list_) return;
    list_->ClearCells();
    list_->totalCount = int(entries.size());
    list_->entries = std::move(entries);
    list_->RefillCells();
    LayMist(*list_);
}

std::vector<SceneObject*> CellList::Cells() const { return list_ ? list_->Cells() : std::vector<SceneObject*>(); }
