// Everything that belongs to no screen: the back key, notifications from any part of the game, reports from the store,
// and the background of a new scene. There is one instance, on the root that all scenes share.
#pragma once
#include "game/framework/base/BaseMono.h"

struct ValidatingProduct;

class GlobalUIManager : public BaseMono {
public:
    static void CheckAssets(int newAssetInt); // looks for newer content if the server's number has changed
    void InitExitUI();                        // prepares Android's own exit question
    void ExitGame();                          // asks for confirmation first
    void BackKey();

    // ---- notifications
    void NotifyPackUpdate(const Value::List& args = {});
    void NotifyAssetUpdate(const Value::List& args = {});
    void OnKickPush(const Value::List& args);          // gets the id of the word that says why
    void NotifyChargeSuccess(const Value::List& args); // gets what was bought, as the server reported it
    void NotifyChargeFailed(const Value::List& args);  // gets a code and the reason
    void OnCheckAssets(const Value::List& args);
    void OnClickPackUpdate();
    void OnClickAssetUpdate();

    // ---- the store
    void OnPurchaseProductSucceeded(Ptr<ValidatingProduct> product);
    void OnPurchaseProductFailed(int code, std::string reason);
    void OnValidatingComplete(Ptr<ValidatingProduct> product);
    Routine ShowGoods(Ptr<Tolvan::W5::Common::OpInfo> answer);

    void OnCreate() override;
    void Update() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;
    void ActiveSceneChanged(std::string previous, std::string current);
};
