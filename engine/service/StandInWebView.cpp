// The web view's stand-in: it fetches its page and shows the text.
#include "engine/service/StandInKit.h"

#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/input/EventTrigger.h"
#include "engine/io/WebRequest.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scaler.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"

namespace engine {

CLASS(WebView, Base<Component>);
CLASS(StandInWebView, Base<WebView>);

static constexpr int MostRedirections = 5;
static constexpr size_t LongestPage = 1 << 20, LongestText = 8000;

static std::string Unescaped(std::string text) {
    for (auto [entity, letter] :
         {std::pair{"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&nbsp;", " "}, {"&amp;", "&"}})
        text = Replace(text, entity, letter);
    return text;
}

// The text that a reader sees: blocks are separated, and other tags are left out.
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
    return Trim(Unescaped(text));
}

static std::vector<std::string> Tags(std::string_view html, const std::string& name) {
    std::vector<std::string> tags;
    for (size_t at = 0; (at = html.find("<" + name + " ", at)) != html.npos; ++at)
        tags.emplace_back(html.substr(at, html.find('>', at) - at));
    return tags;
}

static std::string Attribute(const std::string& tag, const std::string& name) {
    size_t start = tag.find(" " + name + "=\"");
    if (start == tag.npos) return "";
    start += name.size() + 3;
    return Unescaped(tag.substr(start, tag.find('"', start) - start));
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

// Follows redirections itself, so that the owner always knows which page is open.
void StandInWebView::Fetch(std::string to, int redirections, const WebForm* form) {
    address = to;
    events_.started(to);
    if (ServiceScript::Inst().webPage != Outcome::Success) return Fail(ServiceScript::Inst().errorMessage);
    request_ = std::make_shared<WebRequest>(to);
    for (auto& [name, value] : headers) request_->SetHeader(name, value);
    if (form) request_->SetForm(*form);
    request_->SetRedirectLimit(0);
    request_->SetReplyLimit(LongestPage);
    request_->SetTimeout(25);
    request_->SetWhenDone([this, redirections] {
        const auto request = std::move(request_);
        std::string next = request->Status() / 100 == 3 ? request->ReplyHeader("Location") : "";
        if (next.starts_with('/')) next = address.substr(0, address.find('/', address.find("//") + 2)) + next;
        if (next.starts_with("http") && redirections < MostRedirections) return Fetch(next, redirections + 1);
        if (!request->Error().empty()) return Fail(request->Error());
        inputs_ = Tags(request->Reply(), "input");
        Show(TextOfPage(request->Reply()));
        events_.loaded(address);
        for (const std::string& tag : Tags(request->Reply(), "meta"))
            if (const std::string to = Attribute(tag, "content"); to.starts_with("0;url=webview://"))
                Send(to.substr(to.find('=') + 1));
    });
    request_->Send();
}

// The reason only goes to the log, since it is technical and in English.
void StandInWebView::Fail(const std::string& why) {
    inputs_.clear();
    Show(StandInKit::Inst().Texts()["NoPage"]);
    events_.error(why);
}

// ---- showing

void StandInWebView::Show(std::string content) {
    text = std::move(content);
    if (SceneObject* label = page_ ? page_->FindInTree("lbl_page") : nullptr)
        Checked(label->Get<TextGraphic>())->SetText(text);
    ShowForm();
    if (page_) StandInKit::Inst().Texts().SetFont(*page_);
}

void StandInWebView::ShowForm() {
    if (form_) Destroy(std::exchange(form_, nullptr).get());
    const auto looks = Assets::Load<Template>("ServiceForm"), field = Assets::Load<Template>("ServiceField");
    if (!page_ || inputs_.empty() || !looks || !field) return;
    form_ = &looks->Copy(&page_->Child(0));
    auto write = [](SceneObject& in, const char* label, std::string text) {
        Checked(Checked(in.FindInTree(label))->Get<TextGraphic>())->SetText(std::move(text));
    };
    for (const std::string& tag : inputs_) {
        const std::string type = Attribute(tag, "type");
        if (type == "submit" || type == "reset")
            write(*form_, type == "submit" ? "lbl_send" : "lbl_leave", Attribute(tag, "value"));
        if (type != "text" && type != "password") continue;
        SceneObject& line = field->Copy(form_->FindInTree("fields"));
        line.SetName("inp_" + Attribute(tag, "name"));
        Checked(line.Get<InputField>())->password = type == "password";
        Checked(line.Get<InputField>())->SetText(Attribute(tag, "value"));
        write(line, "hint", Attribute(tag, "placeholder"));
    }
    if (const auto fields = form_->GetAllInChildren<InputField>(); !fields.empty())
        fields.back()->onEnter.Add({this, [this](const std::string&) { Submit(); }});
    Checked(form_->FindInTree("btn_send"))->GetOrAdd<Button>().onClick.Add({this, [this] { Submit(); }});
    Checked(form_->FindInTree("btn_leave"))->GetOrAdd<Button>().onClick.Add({this, [this] {
                                                                                 Send(ServiceScript::Inst().webMessage);
                                                                             }});
}

void StandInWebView::Submit() {
    if (request_) return; // already being sent
    WebForm filled;
    for (const std::string& tag : inputs_) {
        const std::string name = Attribute(tag, "name");
        SceneObject* line = form_->FindInTree("inp_" + name);
        if (!name.empty())
            filled.AddText(name, line ? Checked(line->Get<InputField>())->text : Attribute(tag, "value"));
    }
    Fetch(address, 0, &filled);
}

void StandInWebView::SetMargins(int left, int top, int right, int bottom) {
    left_ = left;
    top_ = top;
    right_ = right;
    bottom_ = bottom;
    Place();
}

void StandInWebView::Place() {
    if (!page_) return;
    const Vector2 screen = Display::Size();
    page_->Child(0).Rect()->SetAnchors({float(left_) / screen.x, float(bottom_) / screen.y},
                                       {1 - float(right_) / screen.x, 1 - float(top_) / screen.y});
}

void StandInWebView::SetVisible(bool visible) {
    if (!visible) {
        if (page_) Destroy(page_.get());
        page_ = form_ = nullptr;
        return;
    }
    if (page_) return;
    page_ = &SceneObject::MakeUI("WebPage");
    page_->Add<Canvas>().SetOrder(Canvas::PageOrder);
    page_->Add<Scaler>();
    page_->Add<TapTester>();
    SceneObject& sheet = SceneObject::MakeUI("sheet", page_.get());
    sheet.Rect()->Stretch();
    sheet.Add<Image>().SetColor({1, 0.99f, 0.96f, 1});
    sheet.Add<EventTrigger>().Add(PointerKind::Click, {this, [this](PointerEvent&) {
                                                           if (!form_) Send(ServiceScript::Inst().webMessage);
                                                       }});
    if (const auto looks = Assets::Load<Template>("ServicePage")) looks->Copy(&sheet);
    Place();
    Show(text);
}

void StandInWebView::OnDestroy() {
    request_ = nullptr;
    SetVisible(false);
}

} // namespace engine
