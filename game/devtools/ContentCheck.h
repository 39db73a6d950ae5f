// Looks through the content folder and names what doesn't resolve: ids, sprites, templates, words, widgets, sounds.
//
//   for (auto& finding : ContentCheck().Findings()) std::puts(finding.c_str());
//
// What the columns of the tables refer to, and which sprites the code names, is in ContentMarks.h.
#pragma once
#include "engine/base/OrderedMap.h"
#include "game/config/TableForm.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class DataManager;
struct ActorData;
struct BaseData;
struct WeaponData;

class ContentCheck {
public:
    ContentCheck(); // checks the content folder set with engine::SetFolders
    const std::vector<std::string>& Findings() const { return findings_; } // one line each; none if all is well
    std::string Summary() const;                                           // how much was checked

private:
    struct Table {
        std::string file;
        const TableForm* form;
        TableRows rows;
    };
    void ReadTables();
    bool Read(const std::string& record, const TableForm& form, TableRows& rows);
    void CheckRows(const Table& table);
    void CheckModels();
    void CheckBody(const DataManager& all, const ActorData& actor, const WeaponData* weapon, const std::string& model);
    void CheckEffects();
    void CheckEvents();
    void CheckSkills();
    void CheckLanguages();
    void CheckServiceTexts();
    struct Wording;
    void Compare(const std::vector<Wording>& languages);
    void CheckEditions();
    void CheckWaves();
    void CheckFactors();
    void CheckChapters();
    void CheckUses();
    void CheckGaps();
    void CheckFiles();
    void CheckScripts();
    void CheckScreens();
    void CheckWidgets();
    void CheckCodeSprites();
    void CheckCodeNames();

    // Names what is missing of the things that a text refers to, or returns "". The mark says what kind of things they
    // are.
    std::string Missing(std::string_view text, std::string_view mark) const;
    std::string MissingInGroup(std::string_view group, std::string_view pattern) const;
    std::string MissingPiece(std::string_view piece, std::string_view what) const;
    std::string MissingJump(std::string_view link) const;
    std::string MissingWidget(const std::string& screen, const std::string& path) const;
    std::string MarkOf(const Table& table, const BaseData& row, std::string_view column) const;
    const Table* Find(DataEnum kind) const;
    const Table& Named(std::string_view table) const;
    static const TableColumn& ColumnOf(const Table& table, std::string_view name);
    static std::string TextOf(const BaseData& row, const TableColumn& column); // "" for a fraction

    void Tell(const std::string& file, std::string_view what);
    std::vector<Table> tables_;
    std::unordered_map<int, const Table*> byId_;
    std::vector<std::string> findings_;
    size_t rowCount_ = 0, fileCount_ = 0;
};
