// Opening a mailbox of 200 letters compared with one of 10, from the request to the first complete frame, with the
// server's answer in between. "cells" is how many letters the list has made.
#include "app/Client.h"
#include "bench/Ratio.h"
#include "game/data/DataCenter.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/Mail.h"

#include <filesystem>
#include <unistd.h>

namespace {

void OpenMailbox(benchmark::State& state) {
    engine::SetLogEnabled(false);
    const auto folder = std::filesystem::temp_directory_path() / Format("tolvan-bench-mail-{0}", getpid());
    Options options;
    std::string fault = Options::Read({"--headless", "--data", folder.string()}, options);
    {
        Client client(options);
        if (fault.empty()) fault = client.Open();
        if (fault.empty()) fault = client.Show("MailPanel");
        if (!fault.empty()) return state.SkipWithError(fault.c_str());

        auto open = [&] {
            GUIScreenManager::ShowScreen("MailPanel");
            client.StepUntil([] { return Client::IsOpen("MailPanel"); }, 10);
        };
        bool many = true;
        auto closeAndRefill = [&] {
            const auto screen = GUIScreenManager::GetScreenFromName("MailPanel");
            state.counters["cells"] = double(screen->Owner().GetAllInChildren<EquipItemMono>(true).size());
            GUIScreenManager::CloseScreen(screen.get());
            client.StepUntil([&] { return !screen; }, 10);
            DataCenter::Instance()->Mails.clear();
            many = !many;
            client.server.With([&](server::GameServer& game) {
                server::Player& player = *game.world.Change(DataCenter::UserId());
                player.state.Mails.clear();
                server::OpInfo unsaid;
                for (int i = 1; i <= (many ? 200 : 10); ++i)
                    server::SendMail(game.world, player, 73000001, {{server::GoldId, i}}, unsaid);
            });
        };
        closeAndRefill();
        Compare(state, 2, open, open, closeAndRefill);
    }
    std::filesystem::remove_all(folder);
    engine::SetLogEnabled(true);
}
BENCHMARK(OpenMailbox)->UseManualTime()->Iterations(20);

} // namespace
