// Runs scripts: Lua without access to files, processes, native code or the interpreter's internals. They have limited
// time and memory, and can replace methods of the game (see docs/scripts.md).
//
//   Interpreter interpreter;
//   ScriptTable environment = interpreter.NewTable(), fallback = interpreter.NewTable();
//   fallback.Set("__index", interpreter.Globals());
//   environment.SetMetatable(fallback);
//   environment.Set("self", this);
//   interpreter.Run(text, "LuaFix", environment);
//   Action<> clear = environment.Get("ClearHotFix").To<Action<>>();
#pragma once
#include "engine/base/Value.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

namespace script {
struct State;
struct Kept;
} // namespace script

struct ScriptError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Refers to an interpreter's table. Once the interpreter is gone, entries read as none, and setting one does nothing.
class ScriptTable {
public:
    ScriptTable() = default;
    explicit operator bool() const { return table_ != nullptr; }

    Value Get(std::string_view key) const; // a function converts to an Action
    void Set(std::string_view key, const Value& value);
    void Set(std::string_view key, const ScriptTable& value);
    void SetMetatable(const ScriptTable& metatable);

private:
    friend class Interpreter;
    explicit ScriptTable(std::shared_ptr<script::Kept> table) : table_(std::move(table)) {}
    std::shared_ptr<script::Kept> table_;
};

class Interpreter {
public:
    struct Limits {
        size_t memory = 64 << 20;           // bytes
        int64_t instructions = 100'000'000; // per call into the script; slow operations count as many
    };
    Interpreter();
    explicit Interpreter(Limits limits);
    // Restores all replaced methods. Callbacks that still exist do nothing any more, and scripts' routines end.
    ~Interpreter();
    Interpreter(const Interpreter&) = delete;
    Interpreter& operator=(const Interpreter&) = delete;

    ScriptTable Globals() const;
    ScriptTable NewTable();

    // Runs a script to its end. `name` appears in error messages. Throws ScriptError.
    void Run(std::string_view text, std::string_view name, const ScriptTable& environment = {});

    void Check(std::string_view text, std::string_view name); // only parses it; throws ScriptError too

    void Tick(); // once a frame: frees what is no longer used
    size_t Memory() const;

private:
    std::shared_ptr<script::State> state_;
};

} // namespace engine
