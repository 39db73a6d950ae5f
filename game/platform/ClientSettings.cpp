#include "game/platform/ClientSettings.h"

CLASS(ClientSettings, Base<engine::DataAsset>, Member<&ClientSettings::DefaultServerIP>, Member<&ClientSettings::m_url>,
      Member<&ClientSettings::luakey>, Member<&ClientSettings::scriptSigners>, Member<&ClientSettings::BootstrapHost>,
      Member<&ClientSettings::BootstrapHost_Korea>, Member<&ClientSettings::BootstrapHost_Japan>,
      Member<&ClientSettings::BootstrapHost_English>, Member<&ClientSettings::signKey>,
      Member<&ClientSettings::statisticsSalt>, Member<&ClientSettings::GuestPWD>, Member<&ClientSettings::ContactPage>,
      Member<&ClientSettings::SocialPage>, Member<&ClientSettings::HelpPage_English>,
      Member<&ClientSettings::AdjustAppToken>, Member<&ClientSettings::AdjustAppSecret>,
      Member<&ClientSettings::CommunityNumber>, Member<&ClientSettings::CommunityClientId>,
      Member<&ClientSettings::CommunityClientSecret>, Member<&ClientSettings::AliPayClass>,
      Member<&ClientSettings::WePayClass>, Member<&ClientSettings::merchant_id>, Member<&ClientSettings::app_id>,
      Member<&ClientSettings::server_Id>, Member<&ClientSettings::app_key>, Member<&ClientSettings::ChannelMark>,
      Member<&ClientSettings::IOS_APPID_China>, Member<&ClientSettings::IOS_APPID_Korea>,
      Member<&ClientSettings::IOS_APPID_Japan>, Member<&ClientSettings::IOS_APPID_English>,
      Member<&ClientSettings::GoogleWebClient_Test>, Member<&ClientSettings::GoogleWebClient_Japan_WebClint>,
      Member<&ClientSettings::GooglePlay_Base64_CN>, Member<&ClientSettings::GooglePlay_Base64_Japan>,
      Member<&ClientSettings::GooglePlay_Base64_Pelmo>);

const ClientSettings& ClientSettings::Inst() {
    static PerGame<Held<engine::Asset>> settings;
    if (!*settings) *settings = engine::Assets::BuiltIn().Load("ClientSettings", typeid(ClientSettings));
    static const ClientSettings none;
    auto* found = dynamic_cast<ClientSettings*>(settings->get());
    return found ? *found : none;
}
