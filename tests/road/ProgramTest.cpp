// The client program as a person starts it.
#include "engine/io/Files.h"
#include "engine/object/Time.h"
#include "server/GameServer.h"

#include <gtest/gtest.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <netinet/in.h>
#include <string>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

struct Outcome {
    int status;
    std::string text;
};
Outcome Start(const std::string& arguments, const std::string& program = "./program") {
    const std::string command = program + " " + arguments + " 2>&1";
    FILE* pipe = popen(command.c_str(), "r");
    Outcome outcome;
    std::array<char, 4096> part;
    while (size_t n = std::fread(part.data(), 1, part.size(), pipe)) outcome.text.append(part.data(), n);
    outcome.status = WEXITSTATUS(pclose(pipe));
    return outcome;
}

TEST(Program, WhatIsWrongTakesOneLineAndStatusTwo) {
    for (auto [arguments, part] : {std::pair{"--bogus", "unknown option --bogus"},
                                   {"--frames x", "--frames needs a number"},
                                   {"--bootstrap here", "--bootstrap needs an address"},
                                   {"--shot only.png", "--shot needs a file and"},
                                   {"--pack --content content", "--pack needs a folder"},
                                   {"--language de", "--language needs one of cn, en, jp, kr"},
                                   {"wacth 21000250", "there is no wacth"},
                                   {"wacth --seed 5", "there is no wacth"},
                                   {"gallery HomePanel", "one screen at a time"},
                                   {"battles 21000404", "there is no mission 21000404"},
                                   {"--headless --content /nowhere/at/all", "no content folder /nowhere"},
                                   {"--headless --frames 1 NoSuchScreen", "no screen \"NoSuchScreen\""}}) {
        Outcome outcome = Start(arguments);
        EXPECT_EQ(outcome.status, 2) << arguments;
        EXPECT_NE(outcome.text.find(part), std::string::npos) << outcome.text;
        EXPECT_EQ(std::ranges::count(outcome.text, '\n'), 1) << outcome.text;
    }
}

// Runs the program for this, since the test program also has tests' lists of widgets, for which there is no template.
TEST(Program, OurContentResolves) {
    const Outcome outcome = Start("--check-content");
    EXPECT_EQ(outcome.status, 0) << outcome.text;
    EXPECT_NE(outcome.text.find("everything resolves"), std::string::npos) << outcome.text;
}

TEST(Program, BrokenContentTakesOneLineToo) {
    namespace fs = std::filesystem;
    const fs::path folder = SCRATCH_DIR "/broken";
    fs::remove_all(folder);
    fs::create_directories(folder);
    auto fault = [&](const std::string& screen) {
        Outcome outcome = Start("--headless --frames 1 --content " + folder.string() + " " + screen);
        EXPECT_EQ(outcome.status, 2);
        EXPECT_EQ(std::ranges::count(outcome.text, '\n'), 1) << outcome.text;
        return outcome.text;
    };
    auto write = [&](const char* file, const char* text) { std::ofstream(folder / file) << text; };
    EXPECT_NE(fault("").find("no game in the content folder"), std::string::npos);
    write("GUIScreenManager.xml", "<object>\n<oops</object>");
    EXPECT_NE(fault("").find("GUIScreenManager.xml:2: "), std::string::npos);
    write("GUIScreenManager.xml", "<object/>");
    write("Shop.xml", "<ui");
    EXPECT_NE(fault("Shop").find("Shop.xml:1: "), std::string::npos);
    for (const char* broken : {"<ui", "<panel/>"}) {
        write("waitPanel.xml", broken);
        EXPECT_NE(fault("").find("waitPanel.xml"), std::string::npos);
    }
    write("waitPanel.xml", "<ui/>");
    write("ClientSettings.data", "{");
    EXPECT_NE(fault("").find("ClientSettings.data is not valid JSON"), std::string::npos);
    write("ClientSettings.data", "{}");
    EXPECT_NE(fault("").find("has no GameSetting"), std::string::npos);
}

TEST(Program, AWindowNeedsADisplay) {
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER")) GTEST_SKIP();
    Outcome outcome = Start("--frames 1");
    EXPECT_EQ(outcome.status, 2);
    EXPECT_NE(outcome.text.find("--headless runs without one"), std::string::npos) << outcome.text;
}

TEST(Program, StartsTheGameWithAServerOfItsOwn) {
    std::filesystem::remove_all(std::getenv("XDG_DATA_HOME"));
    Outcome outcome = Start("--headless --frames 600");
    EXPECT_EQ(outcome.status, 0) << outcome.text;
    EXPECT_NE(outcome.text.find("TipsTextPanel"), std::string::npos) << outcome.text; // the last before the login
    EXPECT_EQ(outcome.text.find("quietmorning"), std::string::npos);
}

TEST(Program, ChangesNothingInAFolderThatAnotherUses) {
    namespace fs = std::filesystem;
    const std::string data = SCRATCH_DIR "/shared";
    fs::remove_all(data);
    EXPECT_EQ(Start("--headless --frames 60 --language en --data " + data).status, 0);
    server::GameServer first;
    ASSERT_EQ(first.Open({.port = 0, .state = data + "/players.db"}), "");
    auto settings = [&] {
        std::string text;
        engine::ReadFile(data + "/preferences.json", text);
        return text;
    };
    const std::string before = settings();
    const Outcome second = Start("--headless --frames 60 --language jp --data " + data);
    EXPECT_EQ(second.status, 2);
    EXPECT_NE(second.text.find("is in use"), std::string::npos) << second.text;
    EXPECT_NE(before, "");
    EXPECT_EQ(settings(), before);
}

// The program as a child, so that a signal can reach it.
struct Running {
    const std::string log = SCRATCH_DIR "/program.log";
    pid_t process;

    explicit Running(std::vector<std::string> arguments, const std::string& program = "./program") {
        std::filesystem::create_directories(SCRATCH_DIR);
        arguments.insert(arguments.begin(), program);
        std::vector<char*> words;
        for (auto& argument : arguments) words.push_back(argument.data());
        words.push_back(nullptr);
        std::filesystem::remove(log);
        process = fork();
        if (process != 0) return;
        const int out = open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        dup2(out, 1), dup2(out, 2);
        for (int signal : {SIGINT, SIGHUP}) std::signal(signal, SIG_DFL); // the tests may run with these ignored
        execvp(words[0], words.data());
        _exit(127);
    }
    bool Says(const std::string& text) const {
        for (int i = 0; i < 600; ++i) {
            if (Read(log).find(text) != std::string::npos) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        return false;
    }
    int EndBy(int signal) const {
        int status = -1;
        kill(process, signal);
        waitpid(process, &status, 0);
        return status;
    }
    static std::string Read(const std::string& file) {
        std::ifstream in(file);
        return {std::istreambuf_iterator<char>(in), {}};
    }
};

TEST(Program, SignalsEndItLikeItsWindowsCross) {
    const std::string data = SCRATCH_DIR "/signals";
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
        std::filesystem::remove_all(data);
        Running program({"--headless", "--data", data, "HomePanel"});
        EXPECT_TRUE(program.Says("No child content found"));
        std::this_thread::sleep_for(std::chrono::seconds(1)); // until the screen is open and signals are heard
        EXPECT_EQ(program.EndBy(signal), 0) << strsignal(signal);
        EXPECT_FALSE(std::filesystem::exists(data + "/players.db")); // its sample player is made anew each time
    }
}

TEST(Program, AServerUnderNohupOutlivesItsTerminal) {
    const std::string state = SCRATCH_DIR "/hosted.db";
    const Running server({"../../tolvan-server", "--port", "0", "--state", state, "--content", SOURCE_DIR "/content"},
                         "nohup");
    EXPECT_TRUE(server.Says("its web API is"));
    kill(server.process, SIGHUP);
    kill(server.process, SIGUSR1);
    EXPECT_TRUE(server.Says(state + ".copy is written"));
    EXPECT_EQ(server.EndBy(SIGTERM), 0);
    EXPECT_TRUE(server.Says("ends: Terminated"));
}

// As when a server was started over ssh, and the connection has ended.
TEST(Program, AServerOutlivesWhoReadsItsLog) {
    const Running server({"-c", "exec ../../tolvan-server --port 0 --content source/content 2> >(head -1)"}, "bash");
    EXPECT_TRUE(server.Says("listens on"));
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until `head` has ended
    EXPECT_EQ(server.EndBy(SIGTERM), 0);
}

TEST(Program, AServerWithoutContentTakesNoPlayers) {
    const Outcome outcome = Start("--port 0", "timeout 9 ../../tolvan-server");
    EXPECT_EQ(outcome.status, 1);
    EXPECT_NE(outcome.text.find("--content is missing"), std::string::npos) << outcome.text;
}

// Otherwise a window wouldn't close: its connection to the display would have received the log.
TEST(Program, NothingTakesThePlaceOfStreamsThatAreClosed) {
    namespace fs = std::filesystem;
    const std::string data = SCRATCH_DIR "/closed";
    fs::remove_all(data);
    const pid_t process = fork();
    if (process == 0) {
        for (int stream : {0, 1, 2}) close(stream);
        execl("./program", "./program", "--headless", "--data", data.c_str(), nullptr);
        _exit(127);
    }
    for (int i = 0; i < 600 && !fs::exists(data + "/players.db"); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    for (const char* stream : {"0", "1", "2"})
        EXPECT_EQ(fs::read_symlink("/proc/" + std::to_string(process) + "/fd/" + stream), "/dev/null");
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
}

// Even if the players are kept elsewhere: two newcomers would overwrite each other's logins.
TEST(Program, TwoDontPlayFromOneFolder) {
    const std::string data = SCRATCH_DIR "/both";
    std::filesystem::remove_all(data);
    const Running first({"--headless", "--bootstrap", "http://127.0.0.1:9", "--data", data});
    EXPECT_TRUE(first.Says("setup GameUpdate Service"));
    // Without a terminal, a message box says why. SDL asks "zenity" for one if it reaches no display itself, and newer
    // versions of SDL first ask for its version.
    const std::string box = data + "/zenity";
    std::ofstream(box) << "#!/bin/sh\necho \"$@\" >> \"$0.said\"\necho 3.44.0\n";
    std::filesystem::permissions(box, std::filesystem::perms::owner_all);
    const std::string desktop =
        "env -u DISPLAY -u WAYLAND_DISPLAY SDL_VIDEODRIVER=offscreen,wayland PATH=" + data + ":\"$PATH\" ./program";
    for (const char* options : {"--headless ", "--frames 60 ", ""}) {
        EXPECT_FALSE(std::filesystem::exists(box + ".said"));
        const Outcome second = Start(options + ("--bootstrap HTTPS://Play.Example.org --data " + data), desktop);
        EXPECT_EQ(second.status, 2);
        EXPECT_NE(second.text.find("is in use"), std::string::npos) << second.text;
    }
    EXPECT_NE(Running::Read(box + ".said").find(data + " is in use"), std::string::npos);
    EXPECT_EQ(first.EndBy(SIGTERM), 0);
}

TEST(Program, NeitherStartNorEndWaitsForASoundServerThatNeverAnswers) {
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    auto* at = reinterpret_cast<sockaddr*>(&address);
    ASSERT_TRUE(bind(server, at, size) == 0 && listen(server, 9) == 0 && getsockname(server, at, &size) == 0);
    const engine::Stopwatch clock;
    const Outcome outcome = Start("--frames 1 --data " SCRATCH_DIR "/silent",
                                  "env SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=pulse PULSE_SERVER=tcp:127.0.0.1:" +
                                      std::to_string(ntohs(address.sin_port)) + " ./program");
    EXPECT_EQ(outcome.status, 0) << outcome.text;
    EXPECT_LT(clock.Seconds(), 30); // after which the sound library gives up
    close(server);
}

TEST(Program, AScriptThatCannotBeReadIsNotSigned) {
    namespace fs = std::filesystem;
    const fs::path folder = SCRATCH_DIR "/scripts", record = folder / "FixRecord.data";
    fs::remove_all(folder);
    fs::create_directories(folder);
    std::ofstream(folder / "good.lua") << "function Twice(text) return text .. text end";
    std::ofstream(folder / "bad.lua") << "local a = 1\nfunction Twice(text";
    const std::string signer = "../../tolvan-scripts source/content", at = folder.string() + "/";
    const std::string sign = at + "key " + at + " " + at + "good.lua ";
    ASSERT_EQ(Start("--new-key " + at + "key", signer).status, 0);

    const Outcome refused = Start(sign + at + "bad.lua", signer);
    EXPECT_EQ(refused.status, 2);
    EXPECT_NE(refused.text.find("bad.lua:2:"), std::string::npos) << refused.text;
    EXPECT_FALSE(fs::exists(record));
    const Outcome signedOne = Start(sign, signer);
    EXPECT_EQ(signedOne.status, 0) << signedOne.text;
    EXPECT_TRUE(fs::exists(record));
}

TEST(Program, HelpNamesTheOptions) {
    Outcome outcome = Start("--help");
    EXPECT_EQ(outcome.status, 0);
    EXPECT_NE(outcome.text.find("--shot FILE SCREEN"), std::string::npos);
}

TEST(Program, DrawsTheScreensOfTheGameByTheirNames) {
    std::filesystem::create_directories(SCRATCH_DIR);
    // The second one needs a server's answer in the game, the third a mission that the player has chosen.
    for (const char* screen : {"waitPanel", "MailPanel", "ReadyPanel"}) {
        const std::string file = std::string(SCRATCH_DIR) + "/" + screen + ".png";
        std::filesystem::remove(file);
        Outcome outcome = Start("--shot " + file + " " + screen);
        EXPECT_EQ(outcome.status, 0) << outcome.text;
        EXPECT_TRUE(std::filesystem::exists(file)) << screen;
        EXPECT_EQ(outcome.text.find("\nerror: "), std::string::npos) << outcome.text;
    }
}

TEST(Program, DrawsAScreenWithoutADisplay) {
    const std::string file = std::string(SCRATCH_DIR) + "/gallery.png";
    std::filesystem::create_directories(SCRATCH_DIR);
    std::filesystem::remove(file);
    Outcome outcome = Start("--shot " + file + " gallery");
    EXPECT_EQ(outcome.status, 0) << outcome.text;
    EXPECT_GT(std::filesystem::file_size(file), 10'000u);
}

} // namespace
