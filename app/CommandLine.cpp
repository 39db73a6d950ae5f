#include "app/CommandLine.h"

#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

static bool ReadNumber(const std::string& text, int least, int& to) {
    int number = 0;
    if (!engine::TryParse(text, number) || number < least) return false;
    to = number;
    return true;
}

CommandLine::CommandLine(std::string usage) : usage_(std::move(usage)) {}

void CommandLine::Flag(const std::string& name, bool& to) {
    options_.push_back({name, "", [&to](auto&) { return to = true; }, true});
}

void CommandLine::Value(const std::string& name, const std::string& needs, Take take) {
    options_.push_back({name, needs, std::move(take)});
}

void CommandLine::Text(const std::string& name, const std::string& needs, std::string& to) {
    Value(name, needs, [&to](auto& value) {
        to = value;
        return true;
    });
}

void CommandLine::Number(const std::string& name, int& to, int least) {
    Value(name, least ? "a number above 0" : "a number",
          [&to, least](auto& value) { return ReadNumber(value, least, to); });
}

void CommandLine::PassOn(const std::string& name, std::vector<std::string>& to) {
    Value(name, "a value", [name, &to](auto& value) {
        to.insert(to.end(), {name, value});
        return true;
    });
}

void CommandLine::Words(TakeWord take) { word_ = std::move(take); }

void CommandLine::Numbers(std::vector<int*> to) {
    Words([to = std::move(to), next = size_t(0)](const std::string& word) mutable {
        const bool fits = next < to.size() && ReadNumber(word, 1, *to[next++]);
        return fits ? "" : "unexpected argument " + word;
    });
}

std::string CommandLine::Read(const std::vector<std::string>& arguments) const {
    for (auto word = arguments.begin(); word != arguments.end(); ++word) {
        if (*word == "--help" || *word == "-h") {
            std::puts(usage_.c_str());
            std::exit(0);
        }
        const auto option = std::ranges::find(options_, *word, &Option::name);
        if (option == options_.end()) {
            if (word->starts_with("-")) return "unknown option " + *word;
            if (std::string fault = word_(*word); !fault.empty()) return fault;
        } else if (option->isFlag) {
            option->take("");
        } else if (++word == arguments.end() || word->empty() || word->starts_with("--") || !option->take(*word)) {
            return option->name + " needs " + option->needs;
        }
    }
    return "";
}
