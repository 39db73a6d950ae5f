#include "game/screens/settings/QuestionPanelMono.h"

#include "engine/base/DateTime.h"
#include "engine/io/Preferences.h"
#include "engine/ui/widgets/InputField.h"
#include "game/facade/CommonWords.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"

SCREEN(QuestionPanelMono, KEEPS(QuestionPanelMono, m_input), Call<&QuestionPanelMono::OnClickSubmit>);

static constexpr int NothingWritten = 80250026, Sent = 80250028; // word ids

void QuestionPanelMono::Start() {
    HOOK(this);
    RegisterHttpRequestCallBack(ServerConst::API_Mail,
                                Tol::OnHttpRequestFinish::Of<&QuestionPanelMono::QuestionSubmitBack>(this));
    m_input = n.inp_regid.InputField();
    n.Placeholder.text(words::WriteHere);
    n.btn_ok.click([this] { OnClickSubmit(); });
    n.btn_close.click([this] { CloseThis(); });
}

void QuestionPanelMono::OnClickSubmit() {
    HOOK(this);
    const std::string question = engine::Trim(m_input->text);
    if (question.empty()) return tips(NothingWritten);
    ProtocolGame_HttpRequest::QuestionSubmit(question);
}

void QuestionPanelMono::QuestionSubmitBack(Ptr<TolvanEngine::Net::HttpRequest> request) {
    HOOK(this, request);
    if (request->isError()) return tips(words::NotSent);
    int refusal = 0; // a word's id
    if (!engine::TryParse(request->text(), refusal)) return;
    if (refusal != 0) return tips(refusal);
    engine::Preferences::SetText(TimeKey, std::to_string(engine::DateTime::Now().ticks));
    engine::Preferences::Save();
    tips(Sent);
    CloseThis();
}
