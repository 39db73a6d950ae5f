// Opening the storeroom with 2,000 pieces compared with 50, from the request to the first complete frame. "cells" is
// how many icons the long list has made; the view holds 45.
#include "app/Client.h"
#include "bench/Ratio.h"
#include "game/data/DataCenter.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <filesystem>
#include <unistd.h>

namespace {

EquipDic Pieces(int count) {
    EquipDic pieces;
    for (int i = 0; i < count; ++i) {
        auto piece = engine::New<EquipInfo>();
        piece->Makeup(41000001 + i * 7 % 15);
        piece->Id = std::to_string(i);
        piece->Level = i % 5;
        pieces[piece->Id] = piece;
    }
    return pieces;
}

void OpenWarehouse(benchmark::State& state) {
    engine::SetLogEnabled(false);
    const auto folder = std::filesystem::temp_directory_path() / Format("tolvan-bench-{0}", getpid());
    Options options;
    std::string fault = Options::Read({"--headless", "--data", folder.string()}, options);
    {
        Client client(options);
        if (fault.empty()) fault = client.Open();
        if (fault.empty()) fault = client.Show("WarehousePanel");
        if (!fault.empty()) return state.SkipWithError(fault.c_str());

        EquipDic few = Pieces(50), many = Pieces(2000);
        auto screen = [] { return GUIScreenManager::GetScreenFromName("WarehousePanel"); };
        auto open = [&](EquipDic& pieces) {
            std::swap(DataCenter::Instance()->Equips, pieces);
            GUIScreenManager::ShowScreen("WarehousePanel", [](Ref<GUIScreen> opened) { opened->DemandOpen("4"); });
            client.StepUntil([] { return Client::IsOpen("WarehousePanel"); }, 10);
            std::swap(DataCenter::Instance()->Equips, pieces);
        };
        auto close = [&] {
            state.counters["cells"] = double(screen()->Owner().GetAllInChildren<EquipItemMono>(true).size());
            const auto closing = screen();
            GUIScreenManager::CloseScreen(closing.get());
            client.StepUntil([&] { return !closing; }, 10);
        };
        close();
        Compare(state, 3, [&] { open(few); }, [&] { open(many); }, close);
    }
    std::filesystem::remove_all(folder);
    engine::SetLogEnabled(true);
}
BENCHMARK(OpenWarehouse)->UseManualTime()->Iterations(20);

} // namespace
