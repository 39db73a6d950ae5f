#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "tests/game/ui/Screens.h"

using Tolvan::W5::Common::Commands, Tolvan::W5::Common::OpInfo, Tolvan::W5::Common::OperationCode;
using Tolvan::W5::Net::Request;

struct AnswersTest : Screens {
    AnswersTest() {
        auto hear = [&](const char* key, std::vector<Value::List>& heard) {
            Tol::inst().AddNotifyListener(key, [&](const Value::List& args) { heard.push_back(args); });
        };
        hear(NotifyConst::OPERATION_REQUEST_ERROR, errors);
        hear(NotifyConst::TIPS_TEXT_BIG_SHOW, boxes);
        for (auto code : {OperationCode::GetShops, OperationCode::GetExam})
            Tol::inst().RegisterDataProccessCallBack(code, [&](Ptr<Request> request) { answers.push_back(request); });
    }
    Ptr<Request> Answer(OperationCode code, int returnCode = 0) {
        auto answer = engine::New<OpInfo>();
        answer->OpCode = code;
        answer->ReturnCode = returnCode;
        Ptr<Request> request = std::make_shared<Request>(Commands::CmdNOP, answer);
        request->SetResponse(Commands::CmdNOP, answer);
        Tol::inst().DataProccessCallBack(request);
        return request;
    }
    std::vector<Value::List> errors, boxes;
    std::vector<Ptr<Request>> answers;
};

TEST_F(AnswersTest, ARefusalIsToldAndReachesNoCallback) {
    struct {
        int code, word, cancel;
        const char* opens;
    } cases[] = {
        {80150061, 80150061, 0, "BuyEnergyPanel"},
        {80150032, 80320028, 0, "ShopNewPanel"},
        {80150001, 80150001, -1, nullptr},
    };
    for (auto& c : cases) {
        errors.clear(), boxes.clear();
        auto request = Answer(OperationCode::GetExam, c.code);
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_EQ(errors[0][0].To<Ptr<Request>>(), request);
        ASSERT_EQ(boxes.size(), 1u);
        EXPECT_EQ(Value::List(boxes[0].begin(), boxes[0].begin() + 4), (Value::List{c.word, 0, 0, c.cancel}));
        auto action = boxes[0][4].To<Action<>>();
        EXPECT_EQ(bool(action), c.opens != nullptr);
        if (!c.opens) continue;
        action();
        Answer(OperationCode::GetShops); // the shop waits for it
        Settle();
        EXPECT_TRUE(GUIScreenManager::GetScreenFromName(c.opens)) << c.opens;
    }
    EXPECT_EQ(Stack(), "ShopNewPanel "); // it closed the others
    EXPECT_EQ(answers.size(), 1u);       // the answer for which no screen waited
}

TEST_F(AnswersTest, AScreenSendsTheRequestThatAScriptHasReplaced) {
    int sent = 0;
    engine::hook::Replace("ProtocolGame_SendRequest::GetMails", [&](auto&) { return ++sent, Value(); });
    GUIScreenManager::ShowScreen("MailPanel");
    engine::hook::RestoreAll();
    EXPECT_EQ(sent, 1);
}

TEST_F(AnswersTest, AScreenThatWaitsIsForgottenWithItsRefusalOrItsSession) {
    GUIScreenManager::ShowScreen("ExamPanel");
    Answer(OperationCode::GetExam, 80150001);
    GUIScreenManager::ShowScreen("ShopNewPanel");
    Tol::GameRestart();
    for (auto code : {OperationCode::GetExam, OperationCode::GetShops}) Answer(code);
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(AnswersTest, AnAnswerThatOpensAScreenGoesNoFurther) {
    GUIScreenManager::ShowScreen("ExamPanel");
    auto first = Answer(OperationCode::GetExam);
    EXPECT_TRUE(answers.empty());
    EXPECT_EQ(Tol::inst().dataCache->m_myExamReq, first);
    Settle();
    EXPECT_EQ(Stack(), "ExamPanel ");
    auto request = Answer(OperationCode::GetExam);
    EXPECT_EQ(answers, std::vector{request});
    EXPECT_EQ(Tol::inst().dataCache->m_myExamReq, first); // only what a screen waited for is kept
}
