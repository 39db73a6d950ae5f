// Hides members from scripts that can access the rest of the object: passwords, tokens, receipts, orders.
//
//   RECORD_WITHOUT(LoginUserInfo, PassWord, Token);                      // in place of RECORDS(LoginUserInfo)
//   CLASS(InputField, Base<Component>, MarkedMember<&InputField::text, [] { return Secret{IsPassword}; }>);
#pragma once
#include "engine/object/MemberMarks.h"

namespace engine {

struct Secret { // marks a member that scripts can neither read nor write while `now` returns true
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
