// The tasks of a behaviour tree: conditions, which return at once, and actions, which may take time. The game derives
// and registers its own, and a tree refers to them by name, with their settings:
//
//   class WalkTo : public TreeAction {
//   public:
//       Parameter<Vector2> place;
//       void Execute() override { Agent<Unit>().Walk(place, Action<>::Of<&WalkTo::Arrived>(this)); }
//       void Arrived() { EndAction(); }
//   };
//   CLASS(WalkTo, Base<TreeAction>, Member<&WalkTo::place>);
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Fields.h"
#include "engine/base/Value.h"
#include "engine/object/SceneObject.h"

#include <string>

namespace engine {

class TreeOwner;
class TreeRun;

class TreeTask : public Object {
public:
    TreeOwner& Owner() const;
    template <class T> T& Agent() const { return *Checked(AgentObject().template Get<T>()); } // on the owner's object
    virtual std::string Info() const; // describes the task to people; by default the class's name

private:
    friend class TreeAction;
    friend class TreeRun;
    SceneObject& AgentObject() const;
    TreeRun* run_ = nullptr;
};

class TreeCondition : public TreeTask {
public:
    virtual bool Check() = 0;
};

class TreeAction : public TreeTask {
public:
    virtual void Execute() = 0;          // it runs until EndAction, which may be called inside or later
    virtual void OnStop() {}             // it has ended or was aborted
    void EndAction(bool success = true); // no effect unless it is running
    bool Running() const { return running_; }

private:
    friend class TreeRun;
    bool running_ = false, success_ = false;
};

namespace detail {
struct ParameterLink { // the base of every parameter
    std::string variable;
    void* shared = nullptr;
};
std::string DescribeParameter(const std::string& variable, const Value& value);
} // namespace detail

// A setting of a task: a value of its own, or a variable that all tasks of the tree share by name. The tree says which:
// place="3 1" or place="$target".
template <class T> class Parameter : public detail::ParameterLink {
public:
    T value{}; // its own

    const T& Get() const { return shared ? *static_cast<const T*>(shared) : value; }
    operator const T&() const { return Get(); }
    Parameter& operator=(const T& to) {
        (shared ? *static_cast<T*>(shared) : value) = to;
        return *this;
    }
    std::string Text() const { // for labels
        if constexpr (requires { TextOfEnumeration(T{}); })
            return detail::DescribeParameter(variable, std::string(NameOfValue(Get())));
        else
            return detail::DescribeParameter(variable, Value(Get()));
    }

    struct Members;
};
template <class T>
struct Parameter<T>::Members : Fields<Field<&Parameter<T>::variable>, Field<&Parameter<T>::value>> {};

} // namespace engine
