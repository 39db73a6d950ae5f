#include "tests/road/Shots.h"

#include "engine/io/Files.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <fstream>
#include <gtest/gtest.h>
#include <sys/resource.h>

static std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}
static const std::string& Folder() {
    static const std::string folder = Variable("TOLVAN_SHOTS");
    return folder;
}

void Shots::Prepare(Options& options) {
    options.offscreen = !Folder().empty();
    options.language = Variable("TOLVAN_LANGUAGE");
    if (const std::string size = Variable("TOLVAN_SIZE"); !size.empty()) options.ReadSize(size);
    if (Folder().empty()) return;
    std::ofstream table(Folder() + "/screens.txt"); // from this `./test` learns which screens have no picture
    for (const char* screen : TolvanEngine::GUIScreenLoaderW5::AssetNames()) table << screen << "\n";
}

void Shots::Frame() {
    if (Folder().empty() || !GUIScreenManager::hasInstance()) return;
    for (auto& screen : GUIScreenManager::Instance()->m_screenStack) {
        if (!screen || !screen->IsOpen() || std::ranges::count(known_, screen)) continue;
        known_.push_back(screen);
        if (screen->ManualClose()) continue; // one of those that are always there
        due_ = screen;
        dueAt_ = engine::Time::RealNow() + 0.9;
    }
    if (!due_ || engine::Time::RealNow() < dueAt_ || Tol::inst().num > 0) return;
    untouched_ = std::exchange(due_, nullptr);
    Take(untouched_->Name());
}

void Shots::BeforeAPress() {
    const auto earlier = std::exchange(untouched_, nullptr);
    if (const auto screen = std::exchange(due_, nullptr))
        Take(screen->Name());
    else if (earlier && earlier->IsOpen() && engine::Time::RealNow() > dueAt_ + 1)
        Take(earlier->Name());
}

void Shots::Take(const std::string& name) {
    rlimit room{};
    ::getrlimit(RLIMIT_FSIZE, &room);
    if (Folder().empty() || room.rlim_cur == 0) return; // one journey pretends that the disk is full
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    std::string journey = std::string(test->test_suite_name()) + "." + test->name();
    std::ranges::replace(journey, '/', '.');
    const std::string file = Format("{0}/{1:00}-{2}.png", journey, ++count_, name);
    if (count_ == 1) engine::DeleteFolder(Folder() + "/" + journey);
    engine::CreateFolder(Folder() + "/" + journey);
    EXPECT_TRUE(engine::Display::SavePng(Folder() + "/" + file)) << file;
}
