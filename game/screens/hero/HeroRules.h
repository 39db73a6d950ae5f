// What several of the hero screens look up or draw in the same way.
#pragma once
#include "game/data/HeroInfo.h"
#include "game/facade/Tol.h"

class BaseNode;
class UINode;
struct FashionData;

namespace heroes {

constexpr int NotJoinedWord = 80130068;
constexpr int RaceWords = 80390020; // plus the race's number: its name

int Setting(int id); // its value as a number; 0 without one
inline bool Joined(const Ptr<HeroInfo>& hero) { return hero && hero->State == HeroInfo::HeroState::Opened; }

// The rows of a table that `fit`, in table order.
template <class Row> std::vector<Ptr<Row>> Rows(auto fit) {
    std::vector<Ptr<Row>> rows;
    if (const auto table = Tol::inst().GetExcelDic<Row>())
        for (auto& [id, row] : *table)
            if (fit(*row)) rows.push_back(row);
    return rows;
}

// Makes the hero named by a link the current one. False if the text isn't a number; an unknown hero changes nothing.
bool Choose(std::string_view reference);

Ptr<FashionData> OutfitOf(const ActorData& actor); // the worn one, else the first; null if there is none
void ShowPose(const UINode& image, const FashionData* outfit);

} // namespace heroes
