// Marks single members of a class, as `Marked` marks a class. A mark is only data for tools to read.
//
//   CLASS(Dial, Base<Component>, MarkedMember<&Dial::angle, [] { return AngleAttribute(0, 360); }>);
//   FindMemberMark<AngleAttribute>(ClassOf<Dial>(), "angle")->max
#pragma once
#include "engine/object/Class.h"

namespace engine {

namespace detail {
template <class Mark> struct OnMember {
    std::string_view member;
    Mark mark;
};
} // namespace detail

template <auto M, auto Make> struct MarkedMember { // registers the member as a setting too
    template <class T> static void Tell(ClassInfo& info) {
        static const detail::OnMember<decltype(Make())> marker{NameOf<M>(), Make()};
        Member<M>::template Tell<T>(info);
        info.markers.push_back({&typeid(marker), &marker});
    }
};

template <auto M, auto Make> struct MarkedCall { // registers the method for messages and scripts too
    template <class T> static void Tell(ClassInfo& info) {
        static const detail::OnMember<decltype(Make())> marker{NameOf<M>(), Make()};
        Call<M>::template Tell<T>(info);
        info.markers.push_back({&typeid(marker), &marker});
    }
};

template <class Mark> const Mark* FindMemberMark(const ClassInfo& type, std::string_view member) {
    for (const ClassInfo* info = &type; info; info = info->base)
        for (const Marker& marker : info->markers)
            if (*marker.type == typeid(detail::OnMember<Mark>))
                if (auto* found = static_cast<const detail::OnMember<Mark>*>(marker.value); found->member == member)
                    return &found->mark;
    return nullptr;
}

} // namespace engine
