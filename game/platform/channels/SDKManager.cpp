#include "game/platform/channels/SDKManager.h"

#include "engine/base/Strings.h"
#include "engine/service/Community.h"
#include "engine/service/Outside.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/CSBehaviour.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/EditionClass.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/AdjustSDK.h"
#include "game/platform/channels/GameCenterSDK.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/GoogleSDK.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/ValidatingProduct.h"

CLASS(SDKHandler);
CLASS(SDKManager, Base<Component>, KEEPS(SDKManager, OnPayFailedCallback), Member<&SDKManager::SDKLoginType>,
      Call<&SDKManager::Login>, Call<&SDKManager::LogOut>, Call<&SDKManager::Charge>, Call<&SDKManager::ShowNotice>,
      Call<&SDKManager::ShowUserCenter>, Call<&SDKManager::isLoading>, Call<&SDKManager::SetLoading>,
      Call<&SDKManager::Uid>, Call<&SDKManager::Retail>, Call<&SDKManager::Link>, Call<&SDKManager::isLink>);

static std::shared_ptr<SDKHandler> MakeHandler() {
    const engine::ClassInfo& type = EditionClass(GameSetting::Instance()->handler, engine::ClassOf<SDKHandler>());
    return std::shared_ptr<SDKHandler>(static_cast<SDKHandler*>(type.make()));
}

void SDKManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    SDKLoginType = SDKLoginType::NONE;
    engine::BeginOutsideServices({.key = ClientSettings::Inst().signKey,
                                  .paidAddress = ServerConst::GetURL,
                                  // Empty for the server inside this program, since its port changes.
                                  .server = [] { return ServerConst::IsOwn() ? "" : ServerConst::BootstrapHost(); },
                                  .goodsName =
                                      [](const std::string& product) {
                                          return Tol::GetProductFormRechargeData(engine::ToInt(product))->DisplayName;
                                      }});
    m_Handler = MakeHandler();
    m_Handler->Init();
    InitSDK();
}

void SDKManager::InitSDK() {
    HOOK(this);
    SceneObject& root = SceneObject::Make("SDKRoot");
    root.KeepOverScenes();
    const ClientSettings& settings = ClientSettings::Inst();
    engine::Community::Inst().Begin(settings.CommunityNumber, settings.CommunityClientId,
                                    settings.CommunityClientSecret);
    MadeSingleton<AdjustSDK>().GetTransform().SetParent(&root.GetTransform(), false);
    MadeSingleton<GamePotSDK>().GetTransform().SetParent(&root.GetTransform(), false);
}

void SDKManager::OnDestroy() {
    HOOK(this);
    SingletonBehaviour::OnDestroy();
    if (m_Handler) m_Handler->Destroy();
}

// ---- what the handler says

bool SDKManager::IsBillingSupported() const {
    HOOK_RETURN(this);
    return m_Handler->IsBillingSupported();
}

std::string SDKManager::Uid() const {
    HOOK_RETURN(this);
    return m_Handler->Uid();
}

std::string SDKManager::DefaultNickName() const {
    HOOK_RETURN(this);
    return m_Handler->DefaultNickName();
}

std::string SDKManager::CurrencyName() const {
    HOOK_RETURN(this);
    return m_Handler->CurrencyName();
}

bool SDKManager::isHasSDKExitUI() const {
    HOOK_RETURN(this);
    return m_Handler->isHasSDKExitUI();
}

bool SDKManager::isShowTips() const {
    HOOK_RETURN(this);
    return m_Handler->isShowTips();
}

bool SDKManager::isWaitServer() const {
    HOOK_RETURN(this);
    return m_Handler->isWaitServer();
}

bool SDKManager::isShowAgree() const {
    HOOK_RETURN(this);
    return m_Handler->isShowAgree();
}

int SDKManager::Retail() const {
    HOOK_RETURN(this);
    return m_Handler->Retail();
}

int SDKManager::Internal_Retail() {
    HOOK_RETURN();
    return int(GameSetting::Instance()->retailID);
}

// ---- what the handler does

void SDKManager::Login() {
    HOOK(this);
    m_Handler->Login();
}

void SDKManager::LogOut(bool changeAccount) {
    HOOK(this, changeAccount);
    m_Handler->LogOut(changeAccount);
}

void SDKManager::Charge(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    Tol::inst().Notify(NotifyConst::SHOW_CHARGE_START);
    m_Handler->Charge(productID, extra);
}

void SDKManager::ShowCharge(bool show) {
    HOOK(this, show);
    m_Handler->ShowCharge(show);
}

void SDKManager::ShowAgree() {
    HOOK(this);
    m_Handler->ShowAgree();
}

void SDKManager::UpgradeGuest() {
    HOOK(this);
    m_Handler->OnUpgradeGuest();
}

void SDKManager::OnEnterGame() {
    HOOK(this);
    m_Handler->OnEnterGame();
}

void SDKManager::OnUpdateRoleInfo() {
    HOOK(this);
    m_Handler->OnUpdateRoleInfo();
}

void SDKManager::ShowUserCenter() {
    HOOK(this);
    m_Handler->ShowUserCenter();
}

void SDKManager::ShowNotice() {
    HOOK(this);
    m_Handler->ShowNotice();
}

void SDKManager::ShowExitDialog() {
    HOOK(this);
    m_Handler->ShowExitDialog();
}

void SDKManager::OnLoginSuccess(bool isRegister) {
    HOOK(this, isRegister);
    m_Handler->OnGameLoginSuccess(isRegister);
}

void SDKManager::OnPurchaseComplete(Ptr<ValidatingProduct> product) {
    HOOK(this, product);
    m_Handler->OnPurchaseComplete(product);
}

void SDKManager::ReConnect() {
    HOOK(this);
    CSBehaviour::Instance()->ReConnect();
    m_Handler->ReConnect();
}

// ---- links

bool SDKManager::isLink(::SDKLoginType type) const {
    HOOK_RETURN(this, type);
    auto login = LoginManager::Instance();
    switch (type) {
    case SDKLoginType::GOOGLE: return login->isGoogleLink;
    case SDKLoginType::FACEBOOK: return login->isFacebookLink;
    case SDKLoginType::GAMECENTER: return login->isGameCenterLink;
    default: return false;
    }
}

void SDKManager::Link(::SDKLoginType type) {
    HOOK(this, type);
    if (type == SDKLoginType::GAMECENTER) MadeSingleton<GameCenterSDK>().Link();
    if (type == SDKLoginType::GOOGLE) MadeSingleton<GoogleSDK>().Link();
}

void SDKManager::UnLink(::SDKLoginType type) { HOOK(this, type); }

SDKLoginType SDKManager::GetSDKLoginType(const std::string& method) {
    HOOK_RETURN(method);
    if (method == ServerConst::SDKLoginType_Facebook) return SDKLoginType::FACEBOOK;
    if (method == ServerConst::SDKLoginType_Google) return SDKLoginType::GOOGLE;
    return method == ServerConst::SDKLoginType_Gamecenter ? SDKLoginType::GAMECENTER : SDKLoginType::NONE;
}

// ---- its own

bool SDKManager::isLoading() const {
    HOOK_RETURN(this);
    return loading_;
}

void SDKManager::SetLoading(bool _isLoading) {
    HOOK(this, _isLoading);
    loading_ = _isLoading;
}

std::string SDKManager::advertisingIdentifier() const {
    HOOK_RETURN(this);
    return m_advertisingIdentifier;
}

void SDKManager::AdvertisingIdentifierAsyncCallback(const std::string& advertisingId, bool trackingEnabled,
                                                    const std::string& error) {
    HOOK(this, advertisingId, trackingEnabled, error);
    const std::string line =
        Format("advertisingId： {0} trackingEnabled： {1} + error: {2}", advertisingId, trackingEnabled, error);
    engine::LogInfo("{0}", line);
    if (trackingEnabled) m_advertisingIdentifier = advertisingId;
    if (!error.empty()) engine::LogInfo("{0}", line);
}
