#include "server/Database.h"

#include "engine/io/Files.h"

#include <cerrno>
#include <sqlite3.h>
#include <unistd.h>
#include <utility>

namespace server {

static constexpr int Ours = 0x546f6c76; // "Tolv", the mark in the file's header
static constexpr int Form = 1;
static const std::string Layout =
    "CREATE TABLE IF NOT EXISTS kept (kind TEXT NOT NULL, key TEXT NOT NULL, record TEXT NOT NULL,"
    " PRIMARY KEY (kind, key));"
    "PRAGMA application_id = " +
    std::to_string(Ours) + "; PRAGMA user_version = " + std::to_string(Form) + ";";

static std::string Advice(const std::string& file, int fault) {
    switch (fault) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED: return file + " is in use by another program: quit that one, or choose another place";
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
    case SQLITE_ERROR:
        return file +
               " holds no saved game that this version understands: put a copy back, or move it away to start over";
    default:
        return file + " cannot be written (" + sqlite3_errstr(fault) +
               "): check its folder, its permissions and the free space on the disk";
    }
}

// Creates the file. It is complete before it gets its name, so a file without any bytes has lost what it held. Only its
// owner may read it, and SQLite gives its log the same permissions.
static void Make(const std::string& file) {
    sqlite3* blank = nullptr;
    sqlite3_int64 size = 0;
    sqlite3_open(":memory:", &blank);
    sqlite3_exec(blank, Layout.c_str(), nullptr, nullptr, nullptr);
    unsigned char* bytes = sqlite3_serialize(blank, "main", &size, 0);
    const std::string first = file + ".first";
    if (bytes && engine::WriteFile(first, {reinterpret_cast<char*>(bytes), size_t(size)}, true)) {
        // If another program is quicker, its file stays. Some file systems have no hard links.
        if (::link(first.c_str(), file.c_str()) != 0 && errno != EEXIST) engine::MoveFile(first, file);
        ::unlink(first.c_str());
    }
    sqlite3_free(bytes);
    sqlite3_close(blank);
}

std::string Database::Open(const std::string& file, const std::function<bool(const Row&)>& understand) {
    Close();
    if (engine::FileSize(file) < 0) Make(file);
    if (engine::FileSize(file) == 0) return Advice(file, SQLITE_NOTADB); // SQLite would take it for a new one
    const std::string path = file.starts_with('/') ? file : "./" + file; // never one of SQLite's special names
    int fault = sqlite3_open_v2(path.c_str(), &connection_, SQLITE_OPEN_READWRITE, nullptr);
    if (!fault) fault = sqlite3_db_config(connection_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    if (!fault) fault = Execute("PRAGMA locking_mode = EXCLUSIVE");
    if (!fault && HasForeignLog(file)) {
        sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
        fault = disk->xDelete(disk, (file + "-wal").c_str(), false);
        if (!fault) return Open(file, understand);
    }
    if (!fault) fault = Read(understand);
    if (!fault) fault = MakeWritable();
    if (!fault) return "";
    Close();
    return Advice(file, fault);
}

// Whether the log beside the file belongs to an earlier file, which a copy has replaced after a crash. SQLite would
// apply it all the same. A file that has a log says so in its header; one that was closed, or made by `Copy`, has none.
bool Database::HasForeignLog(const std::string& path) {
    if (!engine::FileExists(path + "-wal")) return false;
    if (Execute("BEGIN EXCLUSIVE; ROLLBACK") == SQLITE_BUSY) return false; // another program uses the file and its log
    sqlite3_file* file = nullptr;
    sqlite3_file_control(connection_, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    char form = 0;
    return file && file->pMethods && file->pMethods->xRead(file, &form, 1, 18) == SQLITE_OK && form == 1;
}

int Database::Read(const std::function<bool(const Row&)>& understand) {
    int mark = 0, form = 0, tables = 0;
    int fault = Number("PRAGMA application_id", mark);
    if (!fault) fault = Number("PRAGMA user_version", form);
    if (!fault) fault = Number("SELECT count(*) FROM sqlite_master", tables);
    if (fault || (mark == 0 && tables == 0)) return fault;
    if (mark != Ours || form != Form) return SQLITE_NOTADB;

    sqlite3_stmt* query = nullptr;
    fault = sqlite3_prepare_v2(connection_, "SELECT kind, key, record FROM kept ORDER BY rowid", -1, &query, nullptr);
    auto column = [&](int place) {
        auto* text = reinterpret_cast<const char*>(sqlite3_column_text(query, place));
        return std::string_view(text ? text : "", size_t(sqlite3_column_bytes(query, place)));
    };
    while (!fault) {
        fault = sqlite3_step(query);
        if (fault != SQLITE_ROW) break;
        fault = understand({column(0), column(1), column(2)}) ? SQLITE_OK : SQLITE_CORRUPT;
    }
    sqlite3_finalize(query);
    return fault == SQLITE_DONE ? SQLITE_OK : fault;
}

// Writes the layout even if it is right already, to find out at the start whether the file can be written to.
int Database::MakeWritable() {
    int fault = Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; BEGIN IMMEDIATE;" + Layout + "COMMIT");
    if (!fault)
        fault = sqlite3_prepare_v2(
            connection_, "INSERT INTO kept VALUES (?1, ?2, ?3) ON CONFLICT (kind, key) DO UPDATE SET record = ?3", -1,
            &put_, nullptr);
    if (!fault)
        fault = sqlite3_prepare_v2(connection_, "DELETE FROM kept WHERE kind = ?1 AND key = ?2", -1, &remove_, nullptr);
    return fault ? fault : sqlite3_db_config(connection_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
}

void Database::Close() {
    sqlite3_finalize(std::exchange(put_, nullptr));
    if (remove_) {
        sqlite3_finalize(std::exchange(remove_, nullptr));
        Execute("PRAGMA journal_mode = DELETE"); // makes the file complete without a log
    }
    sqlite3_close(std::exchange(connection_, nullptr));
}

std::string Database::Write(const std::vector<Row>& rows) {
    int fault = Execute("BEGIN IMMEDIATE");
    for (auto row = rows.begin(); !fault && row != rows.end(); ++row) {
        sqlite3_stmt* statement = row->text.empty() ? remove_ : put_;
        auto bind = [&](int place, std::string_view text) {
            sqlite3_bind_text(statement, place, text.empty() ? "" : text.data(), int(text.size()), SQLITE_STATIC);
        };
        bind(1, row->kind);
        bind(2, row->key);
        if (statement == put_) bind(3, row->text);
        sqlite3_step(statement);
        fault = sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
    }
    if (!fault) fault = Execute("COMMIT");
    lacksRoom_ = fault == SQLITE_FULL;
    if (!fault) return "";
    Execute("ROLLBACK");
    return sqlite3_errstr(fault);
}

// Copies some pages at a time, with pauses for `Write`. What that changes goes into the copy as well.
std::string Database::Copy(const std::string& to) {
    const std::string next = to + ".next"; // SQLite fills the empty file and keeps its permissions
    sqlite3* copy = nullptr;
    const auto set = [&](const char* what) { return sqlite3_exec(copy, what, nullptr, nullptr, nullptr); };
    int fault = engine::WriteFile(next, "", true) ? sqlite3_open(next.c_str(), &copy) : SQLITE_CANTOPEN;
    // Otherwise `Write` would wait until the copy is on disk, and a full disk would be left with files beside the copy.
    if (!fault) fault = set("PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = OFF; PRAGMA journal_mode = OFF");
    if (!fault) {
        sqlite3_backup* pages = sqlite3_backup_init(copy, "main", connection_, "main");
        int step;
        do {
            step = sqlite3_backup_step(pages, 500); // busy or locked during a `Write`
            sqlite3_sleep(5);
        } while (step == SQLITE_OK || step == SQLITE_BUSY || step == SQLITE_LOCKED);
        fault = sqlite3_backup_finish(pages);
    }
    // The copy's header still says that it has a log. This corrects it without a journal, which would need more space.
    if (!fault) fault = set("PRAGMA synchronous = FULL; PRAGMA journal_mode = OFF");
    if (const int end = sqlite3_close(copy); !fault) fault = end;
    if (!fault && !engine::MoveFile(next, to)) fault = SQLITE_CANTOPEN;
    if (fault) engine::DeleteFile(next);
    return fault ? Advice(to, fault) : "";
}

int Database::Execute(const std::string& statements) {
    return sqlite3_exec(connection_, statements.c_str(), nullptr, nullptr, nullptr);
}

int Database::Number(const char* query, int& number) {
    sqlite3_stmt* statement = nullptr;
    if (int fault = sqlite3_prepare_v2(connection_, query, -1, &statement, nullptr)) return fault;
    if (sqlite3_step(statement) == SQLITE_ROW) number = sqlite3_column_int(statement, 0);
    return sqlite3_finalize(statement);
}

} // namespace server
