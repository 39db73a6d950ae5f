// A line in the computer player's log. Its arguments aren't even computed while that log is off.
//
//   AI_LOG(logTag, "AI Start :{0}", unit->actor->NameByWord());
#pragma once
#include "game/framework/core/LogManager.h"

#define AI_LOG(tag, ...)                                                                                               \
    (LogManager::AILogger().Passes(engine::LogLevel::Information)                                                      \
         ? LogManager::AILogger().Log(tag, Format(__VA_ARGS__))                                                        \
         : void())
