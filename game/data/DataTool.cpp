#include "game/data/DataTool.h"

#include "engine/base/FormatValues.h"
#include "engine/text/RichText.h"
#include "game/config/TextList.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/net/transport/Framing.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/PlayerRecords.h"

#include <algorithm>
#include <cmath>

using namespace Tolvan::W5::Common;
using Property = ::PROPERTY;

CLASS(DataTool, Call<&DataTool::StringToSingle>, Call<&DataTool::ToInt32String>, Call<&DataTool::GetPropPCT>,
      Call<&DataTool::ToQualityColorString>, Call<&DataTool::EncryptUnSafe>, Call<&DataTool::DecryptUnSafe>);

// ---- values

float DataTool::StringToSingle(std::string_view conf, int level) {
    HOOK_RETURN(conf, level);
    return Lenient::Part<float>(conf, 0) + Lenient::Part<float>(conf, 1) * float(level - 1);
}

std::string DataTool::ToInt32String(float value) {
    HOOK_RETURN(value);
    return std::to_string(int64_t(std::floor(value)));
}

std::string DataTool::GetPropPCT(Property p, float value) {
    HOOK_RETURN(p, value);
    using enum Property;
    if (p <= HP || p == ATK || p == DEF || p == MAGICDEF || p == CD || p == SHIELD) return ToInt32String(value);
    return Format("{0:#0.#%}", value);
}

template <class T> static float Sum(std::span<const T* const> list, Property prop) {
    double sum = 0;
    for (auto* one : list) sum += double((*one)[prop]);
    return float(sum);
}
template <class T> static float Least(std::span<const T* const> list, Property prop) {
    float least = 0;
    for (auto* one : list) {
        const float value = (*one)[prop];
        if (least == 0)
            least = value;
        else if (value > 0)
            least = std::min(least, value);
    }
    return least;
}
float DataTool::GetPROPERTYValue(std::span<const EquipInfo* const> list, Property prop) {
    HOOK_RETURN(list, prop);
    return Sum(list, prop);
}
float DataTool::GetPROPERTYValue(std::span<const WeaponInfo* const> list, Property prop) {
    HOOK_RETURN(list, prop);
    return Sum(list, prop);
}
float DataTool::GetPROPERTYValue_Min(std::span<const EquipInfo* const> list, Property prop) {
    HOOK_RETURN(list, prop);
    return Least(list, prop);
}
float DataTool::GetPROPERTYValue_Min(std::span<const WeaponInfo* const> list, Property prop) {
    HOOK_RETURN(list, prop);
    return Least(list, prop);
}

// ---- prices

void DataTool::ParseRequirment(Requirement& requirment, std::string_view conf) {
    HOOK(requirment, conf);
    for (auto& [id, count] : BaseData::SplitToInt32Dict(conf, '|', '*')) {
        if (count < 1) continue;
        auto& row = Tol::inst().GetExcelData<ItemData>(id);
        if (!row) continue;
        if (row->type != int(ItemType::Resource)) {
            requirment.Items[id] += count;
            continue;
        }
        switch (ItemLocation(row->location)) {
            using enum ItemLocation;
        case Coin: requirment.Coins = count; break;
        case Crystal: requirment.Crystals = count; break;
        case Energy: requirment.Energy = count; break;
        case Honor: requirment.Honors = count; break;
        case Contribution: requirment.Contributions = count; break;
        case StigmaPoint: requirment.StigmataPoints = count; break;
        case Friendship: requirment.Friendship = count; break;
        default: break;
        }
    }
}

Ptr<const Requirement> DataTool::Parser(std::string_view conf) {
    HOOK_RETURN(conf);
    static PerGame<OrderedMap<std::string, Ptr<const Requirement>>> ParserCache;
    if (conf.empty()) return {};
    auto& known = (*ParserCache)[conf];
    if (!known) {
        auto read = engine::New<Requirement>();
        ParseRequirment(*read, conf);
        known = read;
    }
    return known;
}

bool DataTool::IsEnough(const Requirement& requirment, int& returnCode) {
    HOOK_RETURN(requirment, engine::hook::Out(returnCode));
    auto& store = *DataCenter::Instance();
    if ((store.User ? store.User->Coins() : 0) < requirment.Coins) {
        returnCode = ErrorCode::LackCoins;
        return false;
    }
    for (auto& [id, count] : requirment.Items) {
        auto& owned = store.ItemCache[ItemGroup::Item];
        auto item = owned.find(id);
        if (item != owned.end() && item->second->Count >= count) continue;
        returnCode = ErrorCode::ItemNotEnough;
        return false;
    }
    returnCode = ErrorCode::OK;
    return true;
}

std::vector<Ptr<ProtoItem>> DataTool::ToListByGroup(const ItemCache& dict, ItemGroup group, const ItemFilter& filter) {
    HOOK_RETURN(dict, group);
    std::vector<Ptr<ProtoItem>> list;
    if (auto items = dict.find(group); items != dict.end())
        for (auto& [id, item] : items->second)
            if (auto& row = Tol::inst().dataManager.TryGet<ItemData>(id); row && (!filter || filter(*row, *item)))
                list.push_back(item);
    return list;
}

// ---- texts

// Type 4 is a plain text. Type 1 is a word about a player, a thing and where it came from.
std::string DataTool::ToNoticeString(const Ptr<ProtoMsg>& msg) {
    HOOK_RETURN(msg);
    if (!msg || (msg->Type != 1 && msg->Type != 4)) return "";
    const std::string text = msg->S0.value_or("");
    if (msg->Type == 4) return text;
    auto& tol = Tol::inst();
    // A newer server may report things that these tables don't have yet, or use new words: such notices are left out.
    const auto thing = tol.dataManager.TryGetBaseData(msg->I322);
    if (!tol.HasWord(msg->I320) || (msg->I322 && !thing)) return "";
    const std::string player = text.empty() ? "" : Format("<color=#00ffea>{0}</color>", engine::WithoutMarkup(text));
    const std::string name = thing ? ToQualityColorString("[" + thing->NameByWord() + "]", thing->quality) : "";
    auto origin = tol.dataManager.TryGetBaseData(msg->I321);
    // Word() gets no arguments: it would turn "\n" in a player's name into a line break.
    return engine::FormatValues(tol.Word(msg->I320), Value::List{player, name, origin ? origin->NameByWord() : ""});
}

std::string DataTool::ToQualityColorString(std::string_view _str, int _quality) {
    HOOK_RETURN(_str, _quality);
    return Tol::GetQualityColorText(std::string(_str), _quality);
}

// ---- bytes

uint64_t DataTool::ToUInt64(std::string_view bytes, size_t startIndex) {
    HOOK_RETURN(bytes, int64_t(startIndex));
    uint64_t value = 0;
    for (size_t i = 8; i-- > 0;) value = value << 8 | uint8_t(bytes.at(startIndex + i));
    return value;
}

// Logs a failed encryption or decryption.
static bool Tell(bool done, const char* why) {
    if (!done) engine::LogError(" EncryptUnSafe: false : {0}", why);
    return done;
}

bool DataTool::EncryptUnSafe(std::string_view KEY, std::string_view input, std::string& output) {
    HOOK_RETURN(KEY, input, engine::hook::Out(output));
    return Tell(Tolvan::W5::Net::Encrypt(KEY, input, output), "the key has a wrong length");
}

bool DataTool::DecryptUnSafe(std::string_view KEY, std::string_view input, std::string& output) {
    HOOK_RETURN(KEY, input, engine::hook::Out(output));
    return Tell(Tolvan::W5::Net::Decrypt(KEY, input, output), "the text was not encrypted with this key");
}
