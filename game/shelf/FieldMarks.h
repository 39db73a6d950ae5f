// Marks on fields that tell an editor how to show them (engine/object/MemberMarks.h). The client only stores their
// settings.
#pragma once
#include "game/Common.h"

struct ReadOnlyAttribute {};

struct RegexAttribute { // the field must match, or the editor shows the message
    std::string pattern, helpMessage;
};

struct AngleAttribute { // shown as a dial
    float min = -1, max = -1;
    std::string unit;
    Color backgroundColor{0.5f, 0.5f, 0.5f, 1}, activeColor{1, 0, 0, 1};
    bool showValue = true;
    float knobSize = 32;
};

struct TagSelectorAttribute {};

struct DerivedClassAttribute { // shown as a choice among the classes that derive from m_baseType
    const engine::ClassInfo* m_baseType;
};

struct FindAssetsAttribute {
    std::string Filter;
    std::vector<std::string> Paths; // the folders to search; empty for all
};

struct EnumFlagAttribute {};
