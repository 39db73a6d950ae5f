#include "game/framework/core/ObservableValues.h"

#include <algorithm>
#include <mutex>

namespace TolvanEngine::ViewModels {

namespace {
struct Living {
    std::mutex lock;
    std::vector<const ViewModel*> models;
};
Living& All() {
    static auto* all = new Living; // outlives whatever ends late
    return *all;
}
} // namespace

ViewModel::ViewModel(Ptr<ViewModel> parent) : m_parent(std::move(parent)) {
    std::scoped_lock guard(All().lock);
    All().models.push_back(this);
}
ViewModel::~ViewModel() {
    std::scoped_lock guard(All().lock);
    std::erase(All().models, this);
}

void ViewModel::Unsubscribe(const Ptr<IViewModelHandler>& handler) {
    auto found = std::ranges::find(m_handlers, handler);
    if (found != m_handlers.end()) m_handlers.erase(found);
}

void ViewModel::SetDirty() {
    ++m_version;
    for (auto& handler : std::vector(m_handlers)) handler->OnChange();
    if (auto above = m_parent) above->SetDirty();
}

void ViewModel::Dump() {
    engine::LogInfo("dump view models");
    std::scoped_lock guard(All().lock);
    for (auto* model : All().models) engine::LogInfo("{0}", engine::PlainName(typeid(*model)));
}

} // namespace TolvanEngine::ViewModels
