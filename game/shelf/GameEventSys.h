// Events that are sent at once, or in the next logic frame. All handlers of an event take the same parameter: none, or
// a reference to one type, which each of them may change for the next. The first handler decides; handlers that differ
// are ignored.
//
//   GameEventSys<GameEventDef>::Instance().AddEventHandler(GameEventDef::Event_GameEnd, Action<>(...));
//   GameEventSys<GameEventDef>::Instance().AddEventHandler(GameEventDef::Event_GameEnd, RefAction<Score>(...));
#pragma once
#include "game/shelf/FrameSynchr.h"

template <class P> using RefAction = Action<P&>;

ENUMERATION(GameEventDef, int, Event_GameEnd);

struct TestEventClass {
    int a = 1;
};

class IPostEventWrapper {
public:
    virtual ~IPostEventWrapper() = default;
    virtual uint32_t GetFrameNum() const = 0;
    virtual void ExecCommand() = 0;
};

template <class P> class PostEventWrapper : public IPostEventWrapper {
public:
    PostEventWrapper(Signal<P&> _call, P _prm, uint32_t _delayFrame)
        : callback(std::move(_call)), prm(std::move(_prm)),
          frameNum(_delayFrame + FrameSynchr::Instance().CurFrameNum) {}
    uint32_t GetFrameNum() const override { return frameNum; }
    void ExecCommand() override { callback(prm); }

    Signal<P&> callback; // the handlers at the time when the event was posted
    P prm;
    uint32_t frameNum;
};

template <class T> class GameEventSys : public Singleton<GameEventSys<T>> {
public:
    template <class... P> void AddEventHandler(T evt, Action<P&...> handler) {
        Chain& chain = GetAction(evt);
        if (!CheckValidAdd<P...>(chain)) return;
        if (!chain.handlers) chain = {&typeid(Signal<P&...>), engine::New<Signal<P&...>>()};
        Find<P...>(evt)->Add(std::move(handler));
    }
    template <class... P> void RmvEventHandler(T evt, const Action<P&...>& handler) {
        auto* handlers = Find<P...>(evt);
        if (!handlers) return;
        handlers->Remove(handler);
        if (!*handlers) ActionTable[evt] = {};
    }

    void SendEvent(T evt) {
        if (auto* handlers = Find<>(evt)) (*handlers)();
    }
    template <class P> void SendEvent(T evt, P& prm) {
        if (auto* handlers = Find<P>(evt)) (*handlers)(prm);
    }
    template <class P> void PostEvent(T evt, const P& prm) {
        if (auto* handlers = Find<P>(evt))
            postEventList.push_back(std::make_shared<PostEventWrapper<P>>(*handlers, prm, 1));
    }
    void UpdateEvent() { // called once per frame; runs the posted events that are due
        for (size_t i = 0; i < postEventList.size();) {
            Ptr<IPostEventWrapper> posted = postEventList[i];
            if (posted->GetFrameNum() > FrameSynchr::Instance().CurFrameNum) {
                ++i;
                continue;
            }
            postEventList.erase(postEventList.begin() + long(i));
            posted->ExecCommand();
        }
    }

    struct Chain {
        const std::type_info* kind = nullptr;
        std::shared_ptr<void> handlers; // a Signal of that type; null without handlers
    };
    OrderedMap<T, Chain> ActionTable;
    std::vector<Ptr<IPostEventWrapper>> postEventList;

private:
    Chain& GetAction(T evt) { return ActionTable[evt]; } // an event seen for the first time gets an empty one
    template <class... P> static bool CheckValidAdd(const Chain& chain) {
        return !chain.handlers || CheckValidRmv<P...>(chain);
    }
    template <class... P> static bool CheckValidRmv(const Chain& chain) { // it has handlers of this kind
        return chain.handlers && *chain.kind == typeid(Signal<P&...>);
    }
    template <class... P> Signal<P&...>* Find(T evt) {
        Chain& chain = GetAction(evt);
        return CheckValidRmv<P...>(chain) ? static_cast<Signal<P&...>*>(chain.handlers.get()) : nullptr;
    }
};
