#include "game/platform/ClientSettings.h"

CLASS(ClientSettings, Base<engine::DataAsset>, Member<&ClientSettings::DefaultServerIP>, Member<&ClientSettings::m_url>,
      Member<&ClientSettings::luakey>, Member<&ClientSettings::scriptSigners>);

const ClientSettings& ClientSettings::Inst() {
    static PerGame<Held<engine::Asset>> settings;
    if (!*settings) *settings = engine::Assets::BuiltIn().Load("ClientSettings", typeid(ClientSettings));
    static const ClientSettings none;
    auto* found = dynamic_cast<ClientSettings*>(settings->get());
    return found ? *found : none;
}
