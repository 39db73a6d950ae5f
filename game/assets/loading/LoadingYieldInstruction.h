// Waits for the end of a frame in which no asset is being loaded: `co_await LoadingYieldInstruction();`
#pragma once
#include <memory>

class LoadingYieldInstruction {
public:
    LoadingYieldInstruction();
    bool KeepWaiting() const { return !*CheckComplete; }

private:
    std::shared_ptr<bool> CheckComplete = std::make_shared<bool>(false); // shared by its copies
};
