// Helpers for the player's data: values that grow, prices, and texts about them.
#pragma once
#include "game/data/EquipInfo.h"
#include "game/data/WeaponInfo.h"
#include "game/net/wire/Enumerations.h"

#include <span>

struct ItemData;

namespace Tolvan::W5::Common {
struct ProtoItem;
struct ProtoMsg;
struct Requirement;
} // namespace Tolvan::W5::Common

class DataTool {
public:
    using ItemGroup = Tolvan::W5::Common::ItemGroup;
    using ProtoItem = Tolvan::W5::Common::ProtoItem;
    using Requirement = Tolvan::W5::Common::Requirement;

    static constexpr int BLOCK = 16; // bytes of a cipher's block, and of its initialisation vector

    // ---- values
    static float StringToSingle(std::string_view conf, int level); // "base|growth"
    static std::string ToInt32String(float value);                 // rounded down
    static std::string GetPropPCT(PROPERTY p, float value);        // "1234" or "12.5%"
    // Their sum, and the smallest one above 0.
    static float GetPROPERTYValue(std::span<const EquipInfo* const> list, PROPERTY prop);
    static float GetPROPERTYValue(std::span<const WeaponInfo* const> list, PROPERTY prop);
    static float GetPROPERTYValue_Min(std::span<const EquipInfo* const> list, PROPERTY prop);
    static float GetPROPERTYValue_Min(std::span<const WeaponInfo* const> list, PROPERTY prop);

    // ---- prices: "item*count|..."
    static void ParseRequirment(Requirement& requirment, std::string_view conf); // adds to it
    static Ptr<const Requirement> Parser(std::string_view conf);                 // null for an empty text
    static bool IsEnough(const Requirement& requirment, int& returnCode);        // the word that says what is missing

    // The items of a group that have an item row, and for which filter(row, item) is true.
    using ItemCache = OrderedMap<ItemGroup, OrderedMap<int, Ptr<ProtoItem>>>;
    using ItemFilter = std::function<bool(const ItemData&, const ProtoItem&)>;
    static std::vector<Ptr<ProtoItem>> ToListByGroup(const ItemCache& dict, ItemGroup group,
                                                     const ItemFilter& filter = {});

    // ---- texts
    static std::string ToNoticeString(const Ptr<Tolvan::W5::Common::ProtoMsg>& msg);
    static std::string ToQualityColorString(std::string_view _str, int _quality);

    // ---- bytes
    static uint64_t ToUInt64(std::string_view bytes, size_t startIndex); // the lowest one first
    // AES with the initialisation vector in front. They append to the output; a failure is logged.
    static bool EncryptUnSafe(std::string_view KEY, std::string_view input, std::string& output);
    static bool DecryptUnSafe(std::string_view KEY, std::string_view input, std::string& output);
};
