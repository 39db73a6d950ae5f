// The SQLite file behind the server's `Store`: texts by kind and key. Only one program can use it at a time, and what
// `Write` has confirmed survives a kill and a power cut.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

class Database {
public:
    struct Row {
        std::string_view kind, key, text; // an empty text removes the row
    };

    Database() = default;
    Database(const Database&) = delete;
    ~Database() { Close(); }

    // Passes every row to `understand`, oldest first. Returns an empty text, or one line that says why the file cannot
    // be used and what to do; the file is then left as it is.
    std::string Open(const std::string& file, const std::function<bool(const Row&)>& understand);
    void Close();
    bool IsOpen() const { return connection_; }

    std::string Write(const std::vector<Row>& rows); // writes all and returns "", or none and returns why
    bool LacksRoom() const { return lacksRoom_; }    // the disk was full at the last `Write`

    // Writes a copy that can replace the file. Returns an empty text, or why there is no copy. Another thread may go on
    // writing meanwhile; the copy includes that.
    std::string Copy(const std::string& to);

private:
    bool HasForeignLog(const std::string& path);
    int Read(const std::function<bool(const Row&)>& understand);
    int MakeWritable();
    int Execute(const std::string& statements);
    int Number(const char* query, int& number);

    sqlite3* connection_ = nullptr;
    sqlite3_stmt *put_ = nullptr, *remove_ = nullptr;
    bool lacksRoom_ = false;
};

} // namespace server
