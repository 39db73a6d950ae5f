// Sends a gift code to the web API. The gift itself comes by mail.
#include "engine/ui/widgets/InputField.h"
#include "game/facade/CommonWords.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/ErrorCode.h"
#include "game/ui/kit/Screen.h"

using Tolvan::W5::Common::ErrorCode;

WIDGET_MAP(ExchangepanelNode, "ExchangePanel", btn_hidecode, btn_docode, inp_codeinput, obj_codeexboard,
           lbl_waitcodetext, lbl_codenum);

namespace {
enum { CodeWorked = 80270010 };
} // namespace

class ExchangePanelMono : public Screen<ExchangePanelMono, ExchangepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ExchangePanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        RegisterHttpRequestCallBack(ServerConst::API_GIFT, [this](auto request) { OnGiftBack(request); });
        n.btn_hidecode.click([this] { CloseThis(); });
        n.btn_docode.click([this] { ClickSendCode(); });
        n.inp_codeinput.text("");
        n.inp_codeinput.InputField()->onEnter.Add({this, [this](const std::string&) { ClickSendCode(); }});
        n.inp_codeinput.InputField()->Edit();
        n.obj_codeexboard.show();
        n.lbl_waitcodetext.text(words::WriteHere);
    }

    void ClickSendCode() {
        HOOK(this);
        if (const std::string code = n.inp_codeinput.text(); !code.empty())
            ProtocolGame_HttpRequest::V3_POST_Gift(code);
    }

    void OnGiftBack(Ptr<HttpRequest> request) {
        HOOK(this, request);
        if (!request || request->isError()) return;
        Response_GetBase answer;
        if (!engine::FromJson(request->text(), answer)) return tips(ErrorCode::ServerError);
        if (answer.Status != 0) return Tol::inst().TipsError(answer.Desc, answer.Status);
        FeedBackTips(CodeWorked);
    }
};
SCREEN(ExchangePanelMono);
