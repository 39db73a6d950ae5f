// Plays the screen that docs/screens.md shows.
#include "tests/game/ui/GameScreens.h"

#include "engine/base/Strings.h"
#include "game/net/CSBehaviour.h"

// ---- the example
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(NamecardpanelNode, "NameCardPanel", lbl_name, lbl_level, inp_name, btn_rename, btn_close, HeadGrid);
WIDGET_MAP(NamecardheadNode, "NameCardHead", btn_choose, spr_head, obj_used);

static constexpr int LevelWord = 80250044, RenamedWord = 80250087;

class NameCardPanelMono : public Screen<NameCardPanelMono, NamecardpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "NameCardPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        reply(OperationCode::SetNickName, [this](auto request) { Renamed(*request->Req->S_0); });
        reply(OperationCode::SetHeadIcon, [this](auto) { ShowHeads(); });

        n.btn_close.click([this] { CloseThis(); });
        n.btn_rename.click([this] { Rename(); });
        n.lbl_name.text(User().Name);
        n.lbl_level.text(LevelWord, User().Level);
        ShowHeads();
    }

    void ShowHeads() {
        HOOK(this);
        each<NamecardheadNode>(n.HeadGrid, *Tol::inst().GetExcelDic<HeadiconData>(), [](auto& row, auto& entry) {
            const auto& [id, head] = entry;
            row.spr_head.sprite(head->icon1);
            row.obj_used.show(id == User().HeadIcon);
            row.btn_choose.click([id] { send::SetHeadIcon(id); });
        });
    }

    void Rename() {
        HOOK(this);
        const std::string name = n.inp_name.text();
        if (name.empty() || name == User().Name) return tips(words::NeedsNewName);
        send::SetNickName(name);
    }

    // The answer is handled with what was asked, not with what the player has typed since.
    void Renamed(const std::string& name) {
        HOOK(this, name);
        n.lbl_name.text(name);
        FeedBackTips(RenamedWord);
    }

private:
    static UserInfo& User() { return *DataCenter::Instance()->User; }
};
SCREEN(NameCardPanelMono);
// ---- its test

namespace {

struct ScreenExample : GameScreens {
    ScreenExample() {
        Rows<HeadiconData>(R"([{"id": 91, "icon1": "star"}, {"id": 92, "icon1": "gold"}])");
        auto& user = *DataCenter::Instance()->User;
        user.Name = "Ann";
        user.Level = 7;
        user.HeadIcon = 92;
        CSBehaviour::Instance()->Connect("127.0.0.1", 9, "token", true);
        screen = Open("NameCardPanel");
    }
    Ptr<Tolvan::W5::Net::Request> Asked() const { // what the server hasn't answered yet
        auto& queue = CSBehaviour::Instance()->m_NetworkCenter->Queue;
        return queue.empty() ? nullptr : queue.back();
    }
    using OperationCode = Tolvan::W5::Common::OperationCode;
    Ref<GUIScreen> screen;
};

TEST_F(ScreenExample, IsPlayedByItsWidgets) {
    ASSERT_TRUE(screen);
    player.Find("waitPanel")->SetActive(false); // no server answers here, so it would keep all presses away
    EXPECT_EQ(player.Text("lbl_name"), "Ann");
    EXPECT_EQ(player.Find("HeadGrid")->ChildCount(), 2);
    EXPECT_EQ(player.Sprite("HeadGrid/spr_head"), "gold"); // the last one
    EXPECT_TRUE(player.Visible("HeadGrid/obj_used"));

    ASSERT_TRUE(player.Tap("btn_rename")) << player.Why();
    EXPECT_TRUE(player.Visible("TipsTextPanel/panel"));
    game.Run(0.5f);
    ASSERT_TRUE(player.Tap("TipsTextPanel/btn_ok")) << player.Why();
    game.Run(0.5f);

    player.Set("inp_name", "text", "Bob");
    player.Tap("btn_rename");
    auto request = Asked();
    ASSERT_TRUE(request);
    EXPECT_EQ(request->Req->S_0, "Bob");
    request->Res = request->Req;
    player.Set("inp_name", "text", "too late");
    tol.DataProccessCallBack(request);
    EXPECT_EQ(player.Text("lbl_name"), "Bob");

    player.Tap("NameCardPanel/btn_close");
    game.Run(0.3f);
    EXPECT_FALSE(screen);
}

TEST_F(ScreenExample, StandsInTheDocumentation) {
    std::string page, source;
    ASSERT_TRUE(engine::ReadFile(SOURCE_DIR "/docs/screens.md", page));
    ASSERT_TRUE(engine::ReadFile(SOURCE_DIR "/tests/game/ui/kit/ScreenExampleTest.cpp", source));
    auto between = [](const std::string& text, const char* from, const char* to) {
        const size_t start = text.find(from) + std::string(from).size();
        return text.substr(start, text.find(to, start) - start);
    };
    EXPECT_EQ(between(page, "```cpp\n", "```"), between(source, "// ---- the example\n", "// ---- its test"));
}

} // namespace
