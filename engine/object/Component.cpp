#include "engine/object/Component.h"

#include "engine/object/SceneBook.h"
#include "engine/object/Scheduler.h"
#include "engine/object/Timers.h"
#include "engine/object/Transform.h"

namespace engine {

Transform& Component::GetTransform() const { return owner_->GetTransform(); }
const std::string& Component::Name() const { return owner_->Name(); }
bool Component::ActiveAndEnabled() const { return enabled_ && owner_->ActiveInHierarchy(); }

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    if (!created_ || destroyed_) return; // Activate reads the flag later
    SceneBook& book = SceneBook::Inst();
    if (enabled) return book.Activate({this});
    if (running_) book.Disable(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) { return Scheduler::Inst().Start(*this, std::move(routine)); }
void Component::StopRoutines() {
    if (routines_) Scheduler::Inst().StopAll(*this);
}

void Component::CallAfter(float seconds, Action<> action, std::string name) {
    Timers::Inst().After(*this, std::move(name), std::move(action), seconds, 0);
}
void Component::CallEvery(float seconds, float period, Action<> action, std::string name) {
    Timers::Inst().After(*this, std::move(name), std::move(action), seconds, period);
}
bool Component::HasTimer(std::string_view name) const { return Timers::Inst().Pending(*this, name); }
void Component::CancelTimer(std::string_view name) { Timers::Inst().Cancel(*this, name); }

} // namespace engine
