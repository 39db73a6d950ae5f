#include "game/ui/kit/CellList.h"

#include "engine/ui/widgets/RecyclingList.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/BaseMono.h"
#include "game/ui/kit/UINode.h"

using engine::RecyclingList;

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
}

std::vector<SceneObject*> CellList::Cells() const { return list_ ? list_->Cells() : std::vector<SceneObject*>(); }
