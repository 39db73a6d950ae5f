// What scripts don't get to see although they hold the thing that has it: passwords, tokens, receipts, orders.
//
//   RECORD_WITHOUT(LoginUserInfo, PassWord, Token);                      // in place of RECORDS(LoginUserInfo)
//   CLASS(InputField, Base<Component>, MarkedMember<&InputField::text, [] { return Secret{IsPassword}; }>);
#pragma once
#include "engine/object/MemberMarks.h"

namespace engine {

struct Secret { // a mark on a member that scripts neither read nor write as long as this is true
    bool (*now)(const Object& object);
};

template <class T, class Hidden> bool KnowRecordWithout() {
    detail::NewType([](Type& type) {
        detail::Describe<T>(type);
        Hidden::Each([&](auto hidden) {
            std::erase_if(type.members, [&](const Type::Member& member) { return member.name == hidden.name; });
        });
    });
    return true;
}

} // namespace engine

#define RECORD_WITHOUT(Record, ...)                                                                                    \
    [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) =                                                      \
        engine::KnowRecordWithout<Record, MEMBERS(Record, __VA_ARGS__)>()
