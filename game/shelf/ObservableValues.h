// Values that report their changes, and a tree of models that passes changes up to its root.
#pragma once
#include "game/Common.h"

// Reports every write, even of the same value.
template <class T> class BoundProperty {
public:
    BoundProperty() = default;
    BoundProperty(T initialValue) : PropertyValue(std::move(initialValue)) {}

    const T& Value() const { return PropertyValue; }
    operator const T&() const { return PropertyValue; }
    void SetValue(T value) {
        PropertyValue = std::move(value);
        changed(PropertyValue);
    }
    void SetValueWithoutCallbacks(T value) { PropertyValue = std::move(value); }

    T PropertyValue{};
    Signal<T> changed;
};
using BoundBool = BoundProperty<bool>;
using BoundInt = BoundProperty<int>;
using BoundFloat = BoundProperty<float>;
using BoundString = BoundProperty<std::string>;

struct PropertyChangedEventArgs {
    std::string name;
    Value value;
};

namespace TolvanEngine::DataStructures {

template <class T> class ObservedValue { // reports only real changes
public:
    explicit ObservedValue(T initialValue = {}) : currentValue(std::move(initialValue)) {}

    const T& Value() const { return currentValue; }
    void SetValue(T value) {
        if (value == currentValue) return;
        currentValue = std::move(value);
        OnValueChange();
    }
    void SetSilently(T value) { currentValue = std::move(value); }

    T currentValue;
    Signal<> OnValueChange;
};

} // namespace TolvanEngine::DataStructures

namespace TolvanEngine::ViewModels {

class IViewModelHandler {
public:
    virtual ~IViewModelHandler() = default;
    virtual void OnChange() = 0;
};

class ViewModel {
public:
    explicit ViewModel(Ptr<ViewModel> parent = nullptr);
    virtual ~ViewModel(); // may run on any thread
    ViewModel(const ViewModel&) = delete;
    ViewModel& operator=(const ViewModel&) = delete;

    void Subscribe(Ptr<IViewModelHandler> handler) { m_handlers.push_back(std::move(handler)); }
    void Unsubscribe(const Ptr<IViewModelHandler>& handler); // removes one entry, if it was added several times

    const Ptr<ViewModel>& parent() const { return m_parent; }
    void SetParent(Ptr<ViewModel> parent) { m_parent = std::move(parent); }
    int version() const { return m_version; } // how often it, or anything below it, has changed
    void SetDirty();                          // calls its own handlers, then those of each model above

    void Dispose() {}
    virtual std::string ToString() const; // its class name

    // The list of all existing models. Each one adds and removes itself.
    static void Add(const ViewModel& manager);
    static void Remove(const ViewModel& manager);
    static void Dump(); // logs them

private:
    std::vector<Ptr<IViewModelHandler>> m_handlers;
    Ptr<ViewModel> m_parent;
    int m_version = 0;
};

} // namespace TolvanEngine::ViewModels
