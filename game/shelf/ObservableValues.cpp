#include "game/shelf/ObservableValues.h"

#include <algorithm>
#include <mutex>

namespace TolvanEngine::ViewModels {

namespace {
struct Living {
    std::mutex lockRoot;
    std::vector<const ViewModel*> s_viewModels;
};
Living& All() {
    static auto* all = new Living; // never destroyed, since some models may end late
    return *all;
}
} // namespace

ViewModel::ViewModel(Ptr<ViewModel> parent) : m_parent(std::move(parent)) { Add(*this); }
ViewModel::~ViewModel() { Remove(*this); }

void ViewModel::Add(const ViewModel& manager) {
    std::scoped_lock guard(All().lockRoot);
    All().s_viewModels.push_back(&manager);
}

void ViewModel::Remove(const ViewModel& manager) {
    std::scoped_lock guard(All().lockRoot);
    std::erase(All().s_viewModels, &manager);
}

std::string ViewModel::ToString() const { return engine::PlainName(typeid(*this)); }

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
    std::scoped_lock guard(All().lockRoot);
    for (auto* model : All().s_viewModels) engine::LogInfo("{0}", model->ToString());
}

} // namespace TolvanEngine::ViewModels
