// Reads the words that follow the program's name or a command's. Each option is listed once, with what it takes.
#pragma once
#include <functional>
#include <string>
#include <vector>

class CommandLine {
public:
    using Take = std::function<bool(const std::string& value)>;           // false if the value won't do
    using TakeWord = std::function<std::string(const std::string& word)>; // an empty text, or what is wrong

    explicit CommandLine(std::string usage); // printed by --help, which then ends the program

    void Flag(const std::string& name, bool& to);
    void Value(const std::string& name, const std::string& needs, Take take); // "--frames", "a number above 0"
    void Text(const std::string& name, const std::string& needs, std::string& to);
    void Number(const std::string& name, int& to, int least = 1);
    // Keeps the option and its value in `to`, for another reader.
    void PassOn(const std::string& name, std::vector<std::string>& to);
    void Words(TakeWord take);          // what belongs to no option
    void Numbers(std::vector<int*> to); // at most one word for each place of `to`, a number above 0

    // Returns an empty text, or in one line what is wrong.
    std::string Read(const std::vector<std::string>& arguments) const;

private:
    struct Option {
        std::string name, needs;
        Take take;
        bool isFlag = false;
    };
    std::string usage_;
    std::vector<Option> options_;
    TakeWord word_ = [](const std::string& word) { return "unknown word " + word; };
};
