// The web view's stand-in: it fetches its page and shows the text.
#include "engine/service/StandIns.h"

#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/input/EventTrigger.h"
#include "engine/io/WebRequest.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Screen.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scaler.h"
#include "engine/ui/Taps.h"

namespace engine {

CLASS(WebView, Base<Component>);
CLASS(StandInWebView, Base<WebView>);

static constexpr int MostRedirections = 5;
static constexpr size_t LongestPage = 1 << 20, LongestText = 8000;

// What a reader sees of a page: blocks stand apart, and other tags are left out.
static std::string TextOfPage(std::string_view html) {
    std::string text;
    auto endsBlank = [&] { return text.empty() || text.back() == ' ' || text.back() == '\n'; };
    std::string hiddenUntil;
    for (size_t at = 0; at < html.size() && text.size() < LongestText; ++at) {
        if (html[at] != '<') {
            const bool blank = uint8_t(html[at]) <= ' ';
            if (hiddenUntil.empty() && !(blank && endsBlank())) text += blank ? ' ' : html[at];
            continue;
        }
        const size_t end = std::min(html.find('>', at), html.size());
        std::string tag = ToLower(html.substr(at + 1, end - at - 1));
        tag = tag.substr(0, tag.find_first_of(" \t\r\n"));
        at = end;
        if (!hiddenUntil.empty()) {
            if (tag == hiddenUntil) hiddenUntil.clear();
        } else if (tag == "head" || tag == "script" || tag == "style") {
            hiddenUntil = "/" + tag;
        } else if (tag == "br" || tag == "br/" || tag == "/li") {
            text += "\n";
        } else if (tag == "/p" || tag == "/h1" || tag == "/h2" || tag == "/h3" || tag == "/div") {
            text += "\n\n";
        }
    }
    for (auto [entity, letter] :
         {std::pair{"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&nbsp;", " "}, {"&amp;", "&"}})
        text = Replace(text, entity, letter);
    return Trim(text);
}

WebView& WebView::Attach(SceneObject& widget) {
    WebView* there = widget.Get<WebView>();
    return there ? *there : widget.Add<StandInWebView>();
}

void StandInWebView::Send(std::string message) {
    Assets::Later("a web page", [] { return nullptr; },
                  {this, [this, message](Held<Asset>) { events_.message(message); }});
}

// ---- fetching

void StandInWebView::Load(std::string to) {
    request_ = nullptr;
    address = to;
    Assets::Later("a web page", [] { return nullptr; }, {this, [this, to](Held<Asset>) { Fetch(to, 0); }});
}

// It follows redirections by itself, so that its owner always knows on whose page it is.
void StandInWebView::Fetch(std::string to, int redirections) {
    address = to;
    events_.started(to);
    if (ServiceScript::Inst().webPage != Outcome::Success) return Fail(ServiceScript::Inst().errorMessage);
    request_ = std::make_shared<WebRequest>(to);
    for (auto& [name, value] : headers) request_->SetHeader(name, value);
    request_->SetRedirectLimit(0);
    request_->SetReplyLimit(LongestPage);
    request_->SetTimeout(25);
    request_->SetWhenDone([this, redirections] {
        const auto request = std::move(request_);
        std::string next = request->Status() / 100 == 3 ? request->ReplyHeader("Location") : "";
        if (next.starts_with('/')) next = address.substr(0, address.find('/', address.find("//") + 2)) + next;
        if (next.starts_with("http") && redirections < MostRedirections) return Fetch(next, redirections + 1);
        if (!request->Error().empty()) return Fail(request->Error());
        Show(TextOfPage(request->Reply()));
        events_.loaded(address);
    });
    request_->Send();
}

void StandInWebView::Fail(const std::string& why) {
    Show(why);
    events_.error(why);
}

// ---- showing

void StandInWebView::Show(std::string content) {
    text = std::move(content);
    if (SceneObject* label = page_ ? page_->FindInTree("lbl_page") : nullptr)
        Checked(label->Get<TextGraphic>())->SetText(text);
}

void StandInWebView::SetMargins(int left, int top, int right, int bottom) {
    left_ = left, top_ = top, right_ = right, bottom_ = bottom;
    Place();
}

void StandInWebView::Place() {
    if (!page_) return;
    const Vector2 screen = Screen::Size();
    page_->Child(0).Rect()->SetAnchors({float(left_) / screen.x, float(bottom_) / screen.y},
                                       {1 - float(right_) / screen.x, 1 - float(top_) / screen.y});
}

void StandInWebView::SetVisible(bool visible) {
    if (!visible) {
        if (page_) Destroy(page_.get());
        page_ = nullptr;
        return;
    }
    if (page_) return;
    page_ = &SceneObject::MakeUI("WebPage");
    page_->Add<Canvas>().SetOrder(32000);
    page_->Add<Scaler>();
    page_->Add<TapTester>();
    SceneObject& sheet = SceneObject::MakeUI("sheet", page_.get());
    sheet.Rect()->Stretch();
    sheet.Add<Image>().SetColor({1, 0.99f, 0.96f, 1});
    sheet.Add<EventTrigger>().Add(PointerKind::Click,
                                  {this, [this](PointerEvent&) { Send(ServiceScript::Inst().webMessage); }});
    if (const auto looks = Assets::Load<Template>("ServicePage")) looks->Copy(&sheet);
    Place();
    Show(text);
}

void StandInWebView::OnDestroy() {
    request_ = nullptr;
    SetVisible(false);
}

} // namespace engine
