// What a behaviour tree is made of: conditions that answer at once and actions that may take their time. The game
// derives its own, registers them, and a tree names them with their settings:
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
    template <class T> T& Agent() const { return *Checked(AgentObject().template Get<T>()); } // beside the owner
    virtual std::string Info() const; // what a reader of the tree sees; the class's name unless it says more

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
    virtual void Execute() = 0;          // it runs until EndAction, which may come inside or later
    virtual void OnStop() {}             // it has ended or was broken off
    void EndAction(bool success = true); // of no effect unless it runs
    bool Running() const { return running_; }

private:
    friend class TreeRun;
    bool running_ = false, success_ = false;
};

namespace detail {
struct ParameterLink { // the first part of every parameter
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
