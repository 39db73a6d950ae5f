// The marks in a hero's six holes, and the chain that some of them form.
#pragma once
#include "game/data/PropertyDic.h"

#include "game/Common.h"

#include <array>
#include <span>

class StigmataInfo {
public:
    int ChainId = 0;                   // its row, or 0
    std::array<int, 6> dic_stigmata{}; // by hole; 0 is an empty one
    PropertyDic dic_property;          // what marks and chain give together

    void Init(std::span<const int> _stigmataIds); // by hole
    static int CheckChain(std::span<const int> _stigmataIds);
    void CheckProperty();
    int GetHoleStigmata(int _index) const; // 0 if there is none
    bool IsStigmataPlugIn(int _index) const;
    std::string GetChainAttribute() const; // "property*value|...", or ""
    float operator[](PROPERTY prop) const { return dic_property.Get(prop); }
    void ReadStimataToDic(OrderedMap<std::string, std::string>& _dic) const; // for the statistics

    struct Members;
};
struct StigmataInfo::Members : MEMBERS(StigmataInfo, ChainId, dic_property) {};
