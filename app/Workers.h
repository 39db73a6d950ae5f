// Processes that play side by side, each with a game of its own, and report to the one that has started them. That one
// runs no game, so that it has no threads when it forks.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

class Workers {
public:
    // Called in the worker: reports one line, which is kept even if the process then crashes.
    using Tell = std::function<void(std::string_view kind, const std::string& text)>;
    using Work = std::function<void(const Tell& tell)>;
    struct Line {
        std::string kind, text;
    };
    // Called with what a worker has reported, and its process's status from waitpid: 0 if all went well.
    using Read = std::function<void(const std::vector<Line>& report, int status)>;

    static int Cores();

    explicit Workers(int jobs) : jobs_(size_t(jobs)) {}
    void Start(Work work, Read read); // starts a process, and waits until there is room for the next
    void Finish();                    // waits for all

private:
    struct Worker {
        std::FILE* report;
        Read read;
        int status = 0;
        bool hasEnded = false;
    };
    void WaitForOne();

    size_t jobs_, atWork_ = 0;
    std::map<int, Worker> workers_; // in the order of their start, in which they are also read
    std::map<int, int> numbers_;    // by process
    int started_ = 0;
};
