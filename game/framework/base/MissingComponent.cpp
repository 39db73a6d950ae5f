#include "game/framework/base/MissingComponent.h"

void LogMissingComponent(const SceneObject& object, const std::type_info& type) {
    engine::WriteLog({engine::LogLevel::Error,
                      Format("Expected to find component of type {0} but found none", engine::PlainName(type)), "",
                      object.InstanceId()});
}
