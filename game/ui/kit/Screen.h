// How the game's screens are written. `n` holds the widgets by name; what never changes about a screen is in its Info.
//
//   class MailMono : public Screen<MailMono, MailpanelNode> {
//   public:
//       static constexpr ScreenInfo Info{.asset = "MailPanel", .title = Letterbox};
//       void Start() override { n.btn_close.click([this] { CloseThis(); }); }
//   };
//   SCREEN(MailMono);
//
// docs/screens.md shows a complete one.
#pragma once
#include "game/ui/kit/BaseNode.h"
#include "game/ui/kit/GUIScreenBaseMono.h"

#include <ranges>

namespace Tolvan::W5::Net {
class ProtocolGame_SendRequest;
}

namespace screen_words {
void Open(const std::string& screen, const std::string& param);
void Rows(const UINode& grid, const char* asset, size_t count, Action<SceneObject&, size_t> fill);
} // namespace screen_words

// Shorthands shared by screens and parts of screens.
template <class Mono> class WithWords : public Mono {
protected:
    using send = Tolvan::W5::Net::ProtocolGame_SendRequest; // send::GetMails() asks the game server
    using OperationCode = Tolvan::W5::Common::OperationCode;

    // Sets what runs when the server has answered. The handler gets the request, with the answer and what was asked.
    void reply(OperationCode code, Tol::OnProccessRequestFinish handler) {
        this->RegisterDataProccessCallBack(code, std::move(handler));
    }
    void on(std::string_view key, Tol::NotifyDelegate handler) { this->AddNotifyListener(key, std::move(handler)); }
    template <class... A> static void tips(int word, const A&... arguments) { // the message box
        Mono::TextTips(word, 0, {}, -1, 0, {Value(arguments)...});
    }
    template <class... A> static void ask(int word, Action<> ok, const A&... arguments) { // with a cancel button
        Mono::TextTips(word, 0, std::move(ok), 0, 0, {Value(arguments)...});
    }
    static void open(const std::string& screen, const std::string& param = "") { screen_words::Open(screen, param); }

    // One copy of the template Row for each entry: existing rows are reused, and those left over are hidden. If the
    // template has to be loaded first, the last list given for a grid counts.
    template <class Row, std::ranges::input_range List, class Fill>
    void each(const UINode& grid, const List& list, Fill fill) {
        using Entry = std::ranges::range_value_t<List>;
        auto entries = std::make_shared<std::vector<Entry>>(std::ranges::begin(list), std::ranges::end(list));
        screen_words::Rows(grid, Row::Asset, entries->size(),
                           {this, [entries, fill](SceneObject& row, size_t i) mutable {
                                fill(BaseNode::Of<Row>(row), (*entries)[i]);
                            }});
    }
};
using ScreenWords = WithWords<GUIScreenBaseMono>;

template <class Self, class Node> class Screen : public ScreenWords {
public:
    GUILayerType LayerType() const override {
        HOOK_RETURN(this);
        return Self::Info.layer;
    }
    int TitleId() const override {
        HOOK_RETURN(this);
        return Self::Info.title;
    }
    std::string BackgroundName() const override {
        HOOK_RETURN(this);
        return Self::Info.background;
    }
    int SysConfig_BGM_ID() const override {
        HOOK_RETURN(this);
        return Self::Info.music;
    }

    void OnCreate() override {
        n = *GetNode<Node>();
        ScreenWords::OnCreate();
    }

protected:
    typename Node::Widgets n;
};

// A piece of a screen with a template and a class of its own, such as a tab, an icon or a row.
//
//   class HeroCard : public ScreenPart<HeroCard, HerocardNode> { ... };
//   CLASS(HeroCard, Base<BaseMono>);
//   HeroCard::Of(copy).Show(hero);
template <class Self, class Node> class ScreenPart : public WithWords<BaseMono> {
public:
    // The part of a template's copy, added if it has none. Its widgets can be used even while the copy is hidden.
    static Self& Of(SceneObject& object) {
        Self& part = object.GetOrAdd<Self>();
        part.ScreenPart::FindWidgets();
        return part;
    }
    void OnCreate() override { FindWidgets(); }

protected:
    typename Node::Widgets n;

private:
    void FindWidgets() {
        if (!std::exchange(found_, true)) n = BaseNode::Of<Node>(Owner());
    }
    bool found_ = false;
};
