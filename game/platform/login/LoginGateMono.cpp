#include "game/platform/login/LoginGateMono.h"

#include "engine/base/Strings.h"
#include "engine/io/KeptFile.h"
#include "engine/io/Preferences.h"
#include "engine/picture/Renderer.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/net/CSBehaviour.h"
#include "game/net/web/Addresses.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/AppConst.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/platform/start/EntranceScript.h"
#include "game/story/movie/VideoPlayerPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Tween;
using Tolvan::W5::Common::ErrorCode;

SCREEN(LoginGateMono, KEEPS(LoginGateMono, m_loginData, excelBgEffName, m_effIds),
       Call<&LoginGateMono::RequestGetAllinOne>, Call<&LoginGateMono::EnterGame>);

namespace {
enum { // word ids
    TouchToBegin = 80150074,
    OtherAccount = 80150073,
    PlayerIs = 80250076,
    CopyTaken = 80150088,
    SecretsLost = 80150089,
    SettingsLost = 80150090,
    GameLost = 80150092,
};
enum { GameStarted = 75000000, GateShown = 75000001 }; // milestones
} // namespace

// ---- life cycle

void LoginGateMono::OnCreate() {
    HOOK(this);
    Screen::OnCreate();
    n.btn_changeAccount.show(LoginManager::isOfficialLoginUI());
    n.obj_chinaTips.show(GameSetting::Instance()->retail_build < BuildRetail::Korea);
    n.lbl_copyright.show(Tol::BuildRetailConfirm(BuildRetail::Japan));
}

void LoginGateMono::Start() {
    HOOK(this);
    using Me = LoginGateMono;
    Tol::inst().ResetUserSetting();
    CSBehaviour::Instance()->OnClose.Add(Action<Commands>::Of<&Me::OnClose>(this));
    CSBehaviour::Instance()->OnTimeout.Add(Action<>::Of<&Me::GiveUpConnecting>(this));
    RegisterHttpRequestCallBack(ServerConst::API_Allin1, Tol::OnHttpRequestFinish::Of<&Me::OnGet_AllinOne>(this));
    on(NotifyConst::OPERATION_REQUEST_ERROR, Tol::NotifyDelegate::Of<&Me::OperationRequestError>(this));
    on(NotifyConst::SHOW_LOGIN_UI, Tol::NotifyDelegate::Of<&Me::OnNotifyLoginShow>(this));
    on(NotifyConst::HIDE_LOGIN_UI, Tol::NotifyDelegate::Of<&Me::OnNotifyLoginHide>(this));

    UIEventListener::Get(*n.btn_touchtostart.SceneObject(), false).onClick = [this](SceneObject&) {
        OnClickTouchStart();
    };
    n.btn_changeAccount.click([this] { OnClickChangeAccount(); });
    n.btn_openningVideo.click([this] { OnClickOpeningVideo(); });
    n.btn_notice.click([this] { OnClickNotice(); });
    n.btn_qa.click([this] { OnClickQA(); });
    n.btn_twitter.click([this] { OnClickTwitter(); });

    const bool japanese = Tol::BuildRetailConfirm(BuildRetail::Japan);
    n.btn_twitter.show(japanese);
    n.btn_qa.show(japanese && !GamePlayerInfomation::Last_User_ID().empty());
    n.btn_notice.show(!ServerConst::GetURL(ServerConst::HTML_Notice).empty() &&
                      !Tol::BuildRetailConfirm(BuildRetail::Korea));
    ShowTexts();
    FadeLogoIn();
    ShowTouchStart();
    LoginManager::Instance()->OnLoginSuccess.Add(Action<bool>::Of<&Me::GameStart>(this));
    Notify(NotifyConst::TRACK_EVENT, {GateShown});
    TellMishaps();
}

// Tells players what has happened to the device's files, if they would otherwise wonder about the login.
void LoginGateMono::TellMishaps() {
    HOOK(this);
    using engine::Mishap;
    const Mishap mishap = engine::KeptFile::TakeReport();
    if (!engine::Preferences::Save()) return tips(words::NothingSaved);
    if (mishap == Mishap::CopyTaken) tips(CopyTaken);
    if (mishap != Mishap::SecretsLost && mishap != Mishap::SettingsLost) return;
    // Without a saved login, players only get back into their game if it is on the built-in server, or if they have an
    // account with a password.
    if (!ServerConst::IsOwn() && !LoginManager::isOfficialLoginUI()) return tips(GameLost);
    tips(mishap == Mishap::SecretsLost ? SecretsLost : SettingsLost);
}

void LoginGateMono::OnDestroy() {
    HOOK(this);
    if (CSBehaviour::hasInstance()) {
        CSBehaviour::Instance()->OnClose.RemoveOwner(this);
        CSBehaviour::Instance()->OnTimeout.RemoveOwner(this);
    }
    if (LoginManager::hasInstance()) LoginManager::Instance()->OnLoginSuccess.RemoveOwner(this);
    Screen::OnDestroy();
}

// ---- its looks

void LoginGateMono::ShowTexts() {
    n.lbl_notice.text(words::Notices);
    n.lbl_touchtostart.text(TouchToBegin);
    n.lbl_changeAccount.text(OtherAccount);
    n.lbl_nativeVersion.text(words::VersionIs, AssetVersionManager::BuildAssetVerion());
    n.lbl_assetVersion.hide();
    const std::string user = GamePlayerInfomation::Last_User_ID();
    n.lbl_userid.show(!user.empty()).text("{0} {1}", Tol::inst().Word(PlayerIs), user);
}

void LoginGateMono::FadeLogoIn() {
    const bool own = m_loginData && !m_loginData->logoIcon.empty();
    if (own)
        n.spr_fadelogo.sprite(m_loginData->logoIcon);
    else
        n.spr_fadelogo.sprite("logo_game__cn", 1);
    auto pulse = [this] {
        n.lbl_touchtostart.color({1, 1, 1, 1});
        Tween::Color(*n.lbl_touchtostart.TextMesh(), {1, 1, 1, 0.2f}, 1).BackAndForth();
    };
    Tween::Alpha(*n.spr_fadelogo.Image(), 1, 1.5f).OnComplete({this, pulse});
}

std::string LoginGateMono::BGEffName() const {
    HOOK_RETURN(this);
    return excelBgEffName;
}

std::vector<std::string> LoginGateMono::PreloadAssets() const {
    HOOK_RETURN(this);
    m_loginData = nullptr;
    m_effIds.clear();
    if (auto rows = Tol::inst().GetExcelDic<LoginData>())
        for (auto& [id, row] : *rows)
            if (!m_loginData && Tol::VersionOpen(row->versionOpen)) m_loginData = row;
    excelBgEffName = m_loginData ? m_loginData->background : "";
    if (!m_loginData) return {};

    OrderedSet<std::string> assets;
    if (!excelBgEffName.empty()) assets.insert(excelBgEffName);
    for (auto& [place, id] : BaseData::SplitToInt32List(m_loginData->exhibition, '|')) {
        auto& effect = Tol::inst().GetExcelData<EffData>(id);
        if (!effect) continue;
        m_effIds.push_back(id);
        assets.insert(effect->effModel);
    }
    return {assets.begin(), assets.end()};
}

void LoginGateMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    InitSpineShow();
}

void LoginGateMono::InitSpineShow() {
    HOOK(this);
    for (int id : m_effIds) {
        const EffData& row = *Tol::inst().GetExcelData<EffData>(id);
        const Ref<SceneObject> effect = AddChildSync(row.effModel, n.otherEffParent.SceneObject().get());
        if (!effect) continue;
        Setlayer(*effect, LayerConst::UI);
        effect->GetTransform().SetLocalPosition(StrToV3(row.position));
        effect->GetTransform().SetLocalScale(Vector3(1, 1, 1) * row.scale);
        if (auto* renderer = effect->Get<engine::Renderer>()) renderer->order = LayerSortingOrder() + row.order;
        if (!PlaySkeletonAni(effect.get(), 0, row.effAni, row.loop == 1))
            PlayUISkeletonAni(effect.get(), 0, row.effAni, row.loop == 1);
    }
    if (!m_effIds.empty()) SortOrderParticle();
    if (!m_loginData) return;
    n.spr_fadelogo.Transform()->SetLocalPosition(StrToV3(m_loginData->offset3));
    n.spr_fadelogo.Transform()->SetLocalScale(Vector3(1, 1, 1) * m_loginData->logo);
    n.btn_changeAccount.Transform()->SetLocalPosition(StrToV3(m_loginData->offset1));
    n.btn_openningVideo.Transform()->SetLocalPosition(StrToV3(m_loginData->offset2));
}

void LoginGateMono::ShowTouchStart() {
    HOOK(this);
    n.btn_touchtostart.show();
}

void LoginGateMono::HideTouchStart() {
    HOOK(this);
    n.btn_touchtostart.hide();
}

// ---- its buttons

void LoginGateMono::OnClickTouchStart() {
    HOOK(this);
    RequestGetAllinOne();
}

void LoginGateMono::OnClickChangeAccount() {
    HOOK(this);
    LoginManager::Instance()->SetNextForceShowLoginUI();
    RequestGetAllinOne();
}

void LoginGateMono::OnClickNotice() {
    HOOK(this);
    SDKManager::Instance()->ShowNotice();
}

void LoginGateMono::OnClickQA() {
    HOOK(this);
    Tol::inst().Show_QA_JP();
}

void LoginGateMono::OnClickTwitter() {
    HOOK(this);
    WebViewUIShow::OpenInBrowser(AppConst::SocialPage());
}

void LoginGateMono::OnClickOpeningVideo() {
    HOOK(this);
    auto created = [this](Ref<GUIScreen> screen) {
        screen->Opened = {this, [this](Ref<GUIScreen>) { CloseThis(); }};
        if (auto* movie = dynamic_cast<VideoPlayerPanelMono*>(screen.get()))
            movie->OnExit = [] { EntranceScript::GoToLoginGate(); };
    };
    GUIScreenManager::ShowScreen("VideoPlayerPanel", {this, created});
}

// ---- the way in

void LoginGateMono::RequestGetAllinOne() {
    HOOK(this);
    HideTouchStart();
    ProtocolGame_HttpRequest::V3_POST_AllInOne(AppConst::Mark());
}

void LoginGateMono::OnGet_AllinOne(Ptr<HttpRequest> request) {
    HOOK(this, request);
    bool showLogin = false, webViewShown = false;
    try {
        ReadBootstrap(*request, showLogin, webViewShown);
    } catch (...) { // the button must come back all the same
        engine::LogException("the bootstrap reply at the gate");
        showLogin = false;
    }
    if (webViewShown) return;
    if (showLogin)
        LoginManager::Instance()->ShowGameLoginUI();
    else
        LoginManager::Instance()->HideGameLoginUI();
}

void LoginGateMono::ReadBootstrap(const HttpRequest& request, bool& showLogin, bool& webViewShown) {
    if (request.isError()) {
        engine::LogError("The bootstrap call has failed: {0}", request.error());
        return tips(IsReachable(ServerConst::BootstrapHost()) ? int(ErrorCode::NetworkTimeout) : words::NoNetwork);
    }
    const auto reply = Response_Allin1::GetByJson(request.text());
    if (!reply) {
        engine::LogError("The bootstrap reply cannot be read.");
        return tips(ErrorCode::Maintain);
    }
    GamePlayerInfomation::Instance().ResAllin1 = reply;
    engine::LogInfo("{0}", engine::ToJson(*reply, true));
    if (Tol::CheckGameNeedUpdate()) return;
    if (reply->Status != 0) return tips(reply->Status);
    if (reply->Servers.empty() || reply->Servers[0].Host.empty() || reply->Servers[0].Port == 0)
        return tips(ErrorCode::Maintain);
    GamePlayerInfomation::Instance().SetServerOne(reply->Servers[0].Host, reply->Servers[0].Port);
    ProcessNoticState(reply->NoticeStatus, showLogin, webViewShown);
}

void LoginGateMono::ProcessNoticState(NoticeState state, bool& showLogin, bool& webViewShown) {
    HOOK(this, state, engine::hook::Out(showLogin), engine::hook::Out(webViewShown));
    auto& device = GamePlayerInfomation::Instance();
    showLogin = webViewShown = false;
    if (state == NoticeState::Block) {
        webViewShown =
            WebViewUIShow::ShowNoticeWeb(false, {this, [](auto) { LoginManager::Instance()->HideGameLoginUI(); }});
    } else if (state == NoticeState::Normal && device.isShowNewNotice()) {
        webViewShown =
            WebViewUIShow::ShowNoticeWeb(true, {this, [](auto) { LoginManager::Instance()->ShowGameLoginUI(); }});
        device.SaveNoticeTime();
    } else {
        showLogin = state == NoticeState::Normal || state == NoticeState::None;
    }
}

void LoginGateMono::OnNotifyLoginShow(const Value::List& args) {
    HOOK(this, args);
    HideTouchStart();
}

void LoginGateMono::OnNotifyLoginHide(const Value::List& args) {
    HOOK(this, args);
    ShowTouchStart();
}

void LoginGateMono::OnClose(Commands errCode) {
    HOOK(this, errCode);
    if (errCode == Commands::CmdMaintain) LoginManager::Instance()->HideGameLoginUI();
}

// Ends the session, which would try the same address for ever. The next touch asks the web API for a new address.
void LoginGateMono::GiveUpConnecting() {
    auto letGo = [] {
        CSBehaviour::Instance()->Disconnect();
        CSBehaviour::Instance()->m_NetworkCenter = nullptr;
        LoginManager::Instance()->HideGameLoginUI();
    };
    Invoke(letGo, 0.01f); // the session itself is calling now
}

void LoginGateMono::OperationRequestError(const Value::List& _param) {
    HOOK(this, _param);
    LoginManager::Instance()->OperationRequestError(_param);
}

void LoginGateMono::GameStart(bool isRegister) {
    HOOK(this, isRegister);
    Notify(NotifyConst::TRACK_EVENT, {GameStarted});
    UnRegisterHttpRequestCallBack(ServerConst::API_Allin1);
    CSBehaviour::Instance()->OnTimeout.RemoveOwner(this);
    for (const char* name : {"LoginPanel", "ThirtyLoginPanel"})
        if (auto screen = GUIScreenManager::GetScreenFromName(name)) GUIScreenManager::CloseScreen(screen.get());
    if (!DataCenter::Instance()->User->Name.empty()) return EnterGame();
    open("SetGameNamePanel");
    if (!engine::Preferences::Save())
        tips(words::NothingSaved); // not even the login, without which another server can't find the player
}

void LoginGateMono::EnterGame() {
    HOOK(this);
    Tol::inst().GetRechargeLimit();
    SDKManager::Instance()->OnEnterGame();
    Notify(NotifyConst::LOADING_SHOW);
    CloseThis();
    Tol::inst().LoginEnd();
}
