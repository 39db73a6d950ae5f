#include "app/Workers.h"

#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

static std::vector<Workers::Line> ReadReport(std::FILE* report) {
    std::vector<Workers::Line> lines;
    std::string text;
    std::rewind(report);
    for (int letter; (letter = std::fgetc(report)) != EOF;) {
        if (letter != '\n') {
            text += char(letter);
            continue;
        }
        const size_t space = std::min(text.find(' '), text.size());
        lines.push_back({text.substr(0, space), text.substr(std::min(space + 1, text.size()))});
        text.clear();
    }
    return lines;
}

int Workers::Cores() { return int(std::max(1u, std::thread::hardware_concurrency())); }

void Workers::Start(Work work, Read read) {
    std::FILE* report = std::tmpfile();
    std::fflush(nullptr); // or the worker would write the buffered text once more
    const pid_t process = report ? fork() : -1;
    if (process < 0) throw std::runtime_error("can't start a process");
    if (process == 0) {
        try {
            work([report](std::string_view kind, const std::string& text) {
                std::fprintf(report, "%s %s\n", std::string(kind).c_str(), engine::Replace(text, "\n", " ").c_str());
                std::fflush(report);
            });
        } catch (const std::exception& error) {
            std::fprintf(stderr, "tolvan: %s\n", error.what());
            std::exit(2);
        }
        std::exit(0);
    }
    numbers_[process] = started_;
    workers_.emplace(started_++, Worker{report, std::move(read)});
    ++atWork_;
    while (atWork_ >= jobs_) WaitForOne();
}

void Workers::Finish() {
    while (atWork_ > 0) WaitForOne();
}

void Workers::WaitForOne() {
    int status = 0;
    const auto ended = numbers_.extract(wait(&status));
    if (!ended) throw std::runtime_error("cannot wait for a process");
    --atWork_;
    Worker& worker = workers_.at(ended.mapped());
    worker.status = status;
    worker.hasEnded = true;
    while (!workers_.empty() && workers_.begin()->second.hasEnded) {
        const Worker next = workers_.extract(workers_.begin()).mapped();
        next.read(ReadReport(next.report), next.status);
        std::fclose(next.report);
    }
}
