#include "game/Common.h"

#include "game/devtools/ContentCheck.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/object/SceneObject.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/sound/SoundClip.h"
#include "game/assets/loading/ResManager.h"
#include "game/assets/scripts/LuaFixData.h"
#include "game/config/DataManager.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/devtools/ContentMarks.h"
#include "game/facade/FeatureLock.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/kit/Layouts.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"

using namespace engine;

namespace {

std::string Quoted(std::string_view what, std::string_view name) {
    return Format("there is no {0} \"{1}\"", what, name);
}

template <class T> bool Exists(const std::string& name) { // also as "__cn", which other languages fall back on
    return Assets::Load<T>(name) || Assets::Load<T>(name + "__cn");
}

bool IsScreen(const std::string& name) {
    for (auto* known : TolvanEngine::GUIScreenLoaderW5::AssetNames())
        if (name == known) return true;
    return bool(Assets::Load<Template>(name));
}

// The mark of a column in a line "Table: column mark, column(type) mark".
std::string MarkIn(std::string_view marks, std::string_view table, std::string_view column, int type) {
    const size_t line = marks.find("\n" + std::string(table) + ": ");
    if (line == marks.npos) return "";
    const size_t from = marks.find(": ", line) + 2;
    const std::string typed = Format("{0}({1})", column, type);
    for (auto& one : Split(marks.substr(from, marks.find('\n', from) - from), ", ")) {
        const size_t space = one.find(' ');
        if (const auto name = std::string_view(one).substr(0, space); name == column || name == typed)
            return one.substr(space + 1);
    }
    return "";
}

// What each condition for a step of the guide compares with.
std::string_view ConditionMark(int condition) {
    static constexpr std::string_view marks[] = {
        "",      "@Guidenovice", "@Mission", "@Mission", "@Chapter*?", "@Thing", "@Thing*?", "",
        "@Task", "@Guidenovice", "",         "@Actor",   "@Tollgate",  "",       "@Task",    "@Bosspart",
        "",      "@Task"};
    return condition > 0 && condition < int(std::size(marks)) ? marks[condition] : "";
}

std::string SettingMark(int id) {
    for (auto& [first, last, mark] : settingMarks)
        if (id >= first && id <= last) return mark;
    return "";
}

} // namespace

ContentCheck::ContentCheck() {
    CheckFiles(); // first, as only the first load of a file reports its faults
    ReadTables();
    for (auto& table : tables_) CheckRows(table);
    CheckLanguages();
    CheckEditions();
    CheckWaves();
    CheckFactors();
    CheckChapters();
    CheckUses();
    CheckGaps();
    CheckScreens();
    CheckWidgets();
    CheckCodeSprites();
    CheckCodeNames();
    CheckModels();
    CheckEffects();
    CheckEvents();
    CheckSkills();
    CheckScripts();
}

std::string ContentCheck::Summary() const {
    return Format("{0} tables with {1} rows, {2} other assets: {3}", tables_.size(), rowCount_, fileCount_,
                  findings_.empty() ? "everything resolves" : Format("{0} findings", findings_.size()));
}

std::string ContentCheck::TextOf(const BaseData& row, const TableColumn& column) {
    const char* at = reinterpret_cast<const char*>(&row) + column.offset;
    if (column.kind == TableColumn::Text) return *reinterpret_cast<const std::string*>(at);
    return column.kind == TableColumn::Number ? std::to_string(*reinterpret_cast<const int*>(at)) : "";
}

void ContentCheck::Tell(const std::string& file, std::string_view what) {
    findings_.push_back(Format("{0}: {1}", file, what));
}

bool ContentCheck::Read(const std::string& record, const TableForm& form, TableRows& rows) {
    std::string json;
    const std::string file = "tables/" + record + ".json";
    if (!Assets::BuiltIn().Read(file, json)) {
        Tell(file, "is missing");
        return false;
    }
    return ReadTable(form, json, rows, [&](const std::string& what) { Tell(file, what); });
}

void ContentCheck::ReadTables() {
    for (auto& kind : MembersOf<DataEnum>) {
        const std::string record = std::string(kind.name) + "Record";
        Table table{"tables/" + record + ".json", &TableForm::Of(DataEnum(kind.value)), {}};
        Read(record, *table.form, table.rows);
        rowCount_ += table.rows.size();
        tables_.push_back(std::move(table));
    }
    for (auto& table : tables_)
        for (auto& row : table.rows)
            if (auto [at, added] = byId_.try_emplace(row->id, &table); !added)
                Tell(table.file, Format("row {0}: {1} has a row of this id", row->id, at->second->file));
}

const ContentCheck::Table& ContentCheck::Named(std::string_view table) const {
    return *std::ranges::find(tables_, table, [](auto& one) { return one.form->name; });
}

const TableColumn& ContentCheck::ColumnOf(const Table& table, std::string_view name) {
    return *std::ranges::find(table.form->columns, name, &TableColumn::name);
}

const ContentCheck::Table* ContentCheck::Find(DataEnum kind) const { return &tables_[size_t(kind)]; }

std::string ContentCheck::MarkOf(const Table& table, const BaseData& row, std::string_view column) const {
    const DataEnum kind = table.form->kind;
    if (kind == DataEnum::Sysconf && column == "value") return SettingMark(row.id);
    if (kind == DataEnum::Activitydetails && column == "activityData") { // what it opens is up to its activity
        const int parent = static_cast<const ActivitydetailsData&>(row).parentId;
        for (auto& one : Find(DataEnum::Activitymain)->rows)
            if (auto& activity = static_cast<const ActivitymainData&>(*one); activity.id == parent)
                return activity.showType == 10 ? "@Task"
                       : activity.type == 1    ? "@Chapter"
                       : activity.type == 2    ? "@Shop|"
                       : activity.type == 3    ? "@Forginglist"
                                               : "";
    }
    if (kind == DataEnum::Tollgate && (column == "victoryCondition" || column == "fail")) {
        auto& wave = static_cast<const TollgateData&>(row);
        return (column == "fail" ? wave.fail : wave.victoryCondition).starts_with("3|") ? "?|@Actor+" : "";
    }
    std::string mark = MarkIn(contentMarks, table.form->name, column, row.type);
    return mark.empty() ? MarkIn(contentMarks, "All", column, row.type) : mark;
}

void ContentCheck::CheckRows(const Table& table) {
    for (auto& row : table.rows) {
        auto tell = [&](std::string_view column, const std::string& missing) {
            if (!missing.empty()) Tell(table.file, Format("row {0}, {1}: {2}", row->id, column, missing));
        };
        for (auto& column : table.form->columns)
            if (std::string mark = MarkOf(table, *row, column.name); !mark.empty())
                tell(column.name, Missing(TextOf(*row, column), mark));

        if (table.form->kind == DataEnum::Weapon) { // its skills have consecutive ids, one for each level
            auto& weapon = static_cast<const WeaponData&>(*row);
            const int levels = int(Split(weapon.MaxWeaponSkillLevel, "|").size());
            for (int first : {weapon.skillId, weapon.skillId2})
                for (int level = 1; first > 0 && level <= levels; ++level)
                    tell("skillId", MissingPiece(std::to_string(first + level), "@Skill"));
        } else if (table.form->kind == DataEnum::Guidenovice) {
            auto& step = static_cast<const GuidenoviceData&>(*row);
            if (step.bootType != 2) tell("clickName", MissingWidget(step.uiName, step.clickName));
            const auto content = Split(step.content, "|"), conditions = Split(step.trigger, "|");
            for (size_t i = 0; i < content.size(); ++i) {
                if (step.triggerPoint == GuideCheck::PartBreaks)
                    tell("content", MissingPiece(content[i], "@Bosspart"));
                else if (i < conditions.size())
                    tell("content", Missing(content[i], ConditionMark(ToInt(conditions[i]))));
            }
        }
    }
}

std::string ContentCheck::Missing(std::string_view text, std::string_view mark) const {
    const bool isNone = text.empty() || text == "0";
    if (mark.ends_with('!')) {
        if (isNone) return "names nothing, but the game needs it";
        mark.remove_suffix(1);
    }
    if (isNone || mark.empty()) return "";
    if (mark == "jump") return MissingJump(text);
    const auto groups = Split(text, "|");
    if (mark.ends_with('|')) {
        mark.remove_suffix(1);
        if (mark.starts_with("@Skill") && std::ranges::count(groups, "")) return Format("\"{0}\" has a gap", text);
        for (auto& group : groups)
            if (std::string missing = MissingInGroup(group, mark); !missing.empty()) return missing;
        return "";
    }
    const auto places = Split(mark, "|");
    for (size_t i = 0; i < places.size(); ++i) {
        if (i >= groups.size()) return Format("\"{0}\" has too few parts", text);
        if (std::string missing = MissingInGroup(groups[i], places[i]); !missing.empty()) return missing;
    }
    return groups.size() > places.size() ? Format("\"{0}\" has too many parts", text) : "";
}

std::string ContentCheck::MissingInGroup(std::string_view group, std::string_view patterns) const {
    const auto pieces = Split(group, "*");
    std::string first;
    for (auto& pattern : Split(patterns, "/")) {
        auto wanted = Split(pattern, "*");
        if (wanted[0].ends_with('+')) wanted.assign(pieces.size(), wanted[0].substr(0, wanted[0].size() - 1));
        bool fits = pieces.size() == wanted.size();
        std::string missing;
        for (size_t i = 0; fits && i < pieces.size(); ++i) {
            int exactly = 0;
            if (TryParse(wanted[i], exactly))
                fits = pieces[i] == wanted[i];
            else if (missing.empty())
                missing = MissingPiece(pieces[i], wanted[i]);
        }
        if (fits && missing.empty()) return "";
        if (fits && first.empty()) first = missing;
    }
    return first.empty() ? Format("\"{0}\" isn't written as it should be", group) : first;
}

std::string ContentCheck::MissingPiece(std::string_view piece, std::string_view what) const {
    const std::string name(piece);
    if (int whole = 0; what == "#") return TryParse(name, whole) ? "" : Format("\"{0}\" is not a whole number", name);
    if (float real = 0; what == "%") return TryParse(name, real) ? "" : Format("\"{0}\" is not a number", name);
    if (what == "?" || name.empty() || name == "0") return "";
    const std::string_view kind = what.substr(1);
    if (what[0] == '$') {
        const bool found = kind == "Sprite"      ? Exists<Sprite>(name)
                           : kind == "Panorama"  ? Exists<Sprite>(name) && Exists<Sprite>(name + "_sides")
                           : kind == "SoundClip" ? Exists<SoundClip>(name)
                           : kind == "Skeleton"  ? Exists<Skeleton>(name)
                           : kind == "Figure"    ? Exists<Skeleton>(name) || Exists<Template>(name)
                           : kind == "Screen"    ? IsScreen(name)
                                                 : Exists<Template>(name);
        return found ? "" : Quoted(kind == "SoundClip" ? "sound" : ToLower(kind), name);
    }
    if (const size_t dot = kind.find('.'); dot != kind.npos) {
        const Table& named = Named(kind.substr(0, dot));
        const auto says = [&, column = ColumnOf(named, kind.substr(dot + 1))](auto& row) {
            return TextOf(*row, column) == name;
        };
        return std::ranges::any_of(named.rows, says)
                   ? ""
                   : Format("no row of {0} has the {1} {2}", named.form->name, kind.substr(dot + 1), name);
    }
    int id = 0;
    if (!TryParse(name, id)) return Format("\"{0}\" is not an id", name);
    const auto at = byId_.find(id);
    const std::string_view table = at == byId_.end() ? std::string_view() : at->second->form->name;
    if (kind == "Row" && !table.empty()) return "";
    if (kind == "Thing")
        for (auto* one : {"Item", "Weapon", "Equipment", "Stigmata", "Fashion", "Actor", "Headicon"})
            if (table == one) return "";
    if (table == kind) return "";
    if (kind == "Thing" || kind == "Row") return Format("there is no {0} {1}", kind == "Row" ? "row" : "item", id);
    return Format("{0} has no row {1}", kind, id);
}

std::string ContentCheck::MissingJump(std::string_view link) const { // "screen|mode|demand|condition*word", or an id
    const auto parts = Split(link, "|");
    if (int id = 0; TryParse(link, id)) {
        if (id <= 100) return ""; // a kind of battle
        return MissingPiece(link, "@Chapter").empty() ? "" : MissingPiece(link, "@Mission");
    }
    if (!IsScreen(parts[0])) return Quoted("screen", parts[0]);
    if (parts.size() < 4) return "";
    const auto condition = Split(parts[3], "*");
    if (FeatureLock{ToInt(condition[0])}.IsMission())
        if (std::string missing = MissingPiece(condition[0], "@Mission"); !missing.empty()) return missing;
    return condition.size() > 1 ? MissingPiece(condition[1], "@Word") : "";
}

std::string ContentCheck::MissingWidget(const std::string& screen, const std::string& path) const {
    const std::string first = Split(path, "|")[0];
    if (first.empty() || first == "GuideGetUI") return "";
    const auto found = Assets::Load<Template>(screen);
    if (!found) return "";
    return found->Root().FindInTree(first) ? "" : Format("{0} has no widget \"{1}\"", screen, first);
}

// The model of a body is named after its actor, its outfit and its weapon.
void ContentCheck::CheckModels() {
    DataManager all;
    for (auto& table : tables_) all.AddList(table.rows, table.form->kind);
    for (auto& [id, actor] : *all.TryGetAll<ActorData>()) {
        auto& show = all.TryGet<ActorshowData>(actor->actorShowId);
        if (!show || show->roleBefore.empty()) continue;
        auto& own = all.TryGet<WeaponData>(ToInt(Split(actor->weaponId, "*")[0]));
        OrderedSet<int> outfits;
        OrderedSet<const WeaponData*> weapons{own.get()};
        if (!actor->IsHero())
            outfits.insert(show->resources);
        else {
            for (auto& [_, outfit] : *all.TryGetAll<FashionData>())
                if (outfit->hero == id) outfits.insert(outfit->resources);
            for (auto& [_, weapon] : *all.TryGetAll<WeaponData>())
                if (weapon->user == id) weapons.insert(weapon.get());
        }
        for (int outfit : outfits)
            for (auto* weapon : weapons) {
                const std::string model = Format("{0}_{1}_{2}", show->roleBefore, outfit, weapon ? weapon->code : 0);
                if (auto missing = MissingPiece(model, "$Figure"); !missing.empty())
                    Tell(Find(DataEnum::Actor)->file, Format("row {0}, actorShowId: {1}", id, missing));
                CheckBody(all, *actor, weapon, model);
            }
    }
}

void ContentCheck::CheckFiles() {
    for (auto& [path, name] : Assets::BuiltIn().Contents()) {
        if (path.starts_with("tables/")) continue;
        ++fileCount_;
        LogCapture log;
        const size_t slash = path.rfind('/') + 1; // 0 without one
        const bool alone = path.substr(slash, path.rfind('.') - slash) == name;
        const bool read = bool(Assets::Load<Asset>(alone ? path : name));
        const auto lines = Split(log.All(), "\n", true);
        for (auto& line : lines) { // most already begin with the file's path
            std::string plain = Replace(line, Assets::BuiltIn().Where(), "");
            findings_.push_back(plain.starts_with(path) ? plain : path + ": " + plain);
        }
        if (!read && lines.empty()) Tell(path, Format("\"{0}\" can't be read", name));
        // The SVG reader joins the ends of a dashed line at random, so such a drawing differs from start to start.
        if (std::string drawing; path.ends_with(".svg") && Assets::BuiltIn().Read(path, drawing))
            if (drawing.find("stroke-dasharray") != drawing.npos) Tell(path, "each dash has to be a line of its own");
    }
}

// Runs the scripts once against the real methods. All that they replace is restored when the interpreter is destroyed.
void ContentCheck::CheckScripts() {
    const auto scripts = Assets::Load<LuaFixData>("FixRecord");
    if (!scripts) return;
    SceneObject& object = SceneObject::Make("scripts");
    object.SetActive(false);
    Interpreter lua;
    try {
        scripts->Run(lua, LuaFixData::Environment(lua, object.Add<ResManager>()), [] {});
    } catch (const std::exception& error) { Tell("FixRecord.data", error.what()); }
    DestroyNow(&object);
}

void ContentCheck::CheckScreens() {
    using Table = TolvanEngine::GUIScreenLoaderW5;
    for (const char* name : Table::AssetNames()) {
        if (Table::GetTypeFromAssetName(name) == &engine::ClassOf<GUIScreen>())
            Tell(name, "no class belongs to this screen, so it opens as a plain one");
        if (!Assets::Load<Template>(name)) Tell(name + std::string(".xml"), "is missing");
    }
}

void ContentCheck::CheckWidgets() { // the widgets that the game looks for in its templates
    for (auto& name : Layouts::Names()) {
        if (!Assets::Has(name)) {
            Tell(name + ".xml", "is missing, so a stand-in is laid out from its widgets");
            continue;
        }
        const auto drawn = Assets::Load<Template>(name);
        for (auto& widget : Layouts::Widgets(name)) {
            const char last = widget.back(); // of a row, such as spr_star_0 to spr_star_9, the first is enough
            if (!drawn || (last > '0' && last <= '9')) continue;
            if (!drawn->Root().FindInTree(widget)) Tell(name + ".xml", Format("there is no widget \"{0}\"", widget));
        }
    }
}

void ContentCheck::CheckCodeSprites() {
    for (auto& line : Split(codeSprites, "\n", true)) {
        const auto words = Split(line, " "); // "name", or "name{0} first to last"
        const bool set = words.size() == 4;
        for (int i = set ? ToInt(words[1]) : 0, last = set ? ToInt(words[3]) : 0; i <= last; ++i)
            if (std::string missing = MissingPiece(Format(words[0], i), "$Sprite"); !missing.empty())
                Tell("sprites", missing + ", which the game's code shows");
    }
}

void ContentCheck::CheckCodeNames() {
    for (auto& line : Split(codeNames, "\n", true)) {
        const auto words = Split(line, " ");
        for (size_t i = 1; i < words.size(); ++i)
            if (std::string missing = MissingPiece(words[i], words[0]); !missing.empty())
                Tell("battle", missing + ", which the game's code uses");
    }
}
