// Shows the player everything that an answer has granted: box by box, and the loose items last. A box is unpacked, its
// weapons and better items are revealed one by one, and a summary ends it. This class only opens the screens; they send
// "next_item" and "next_box" when the player goes on. All other code calls Tol::ShowReward. At the end
// "ui_reward_close" is sent once: by the reward list if there is one, else from here.
#pragma once
#include "game/framework/base/BaseMono.h"

class ItemAppearPanelMono;

using ViewItems = std::vector<Ptr<Tolvan::W5::Common::ProtoViewItem>>;

class RewardManager : public BaseMono {
public:
    void SET(const ViewItems& _vi, bool _playItemAni); // replaces the groups that are still waiting
    void VItemGroup(const ViewItems& _vi);
    bool IsOpenAni(int boxId) const; // whether that box plays its opening

    void NextBoxListener(const Value::List& args);
    void OpenBoxAni();
    void NextItemListener(const Value::List& args); // true: skip the ordinary items of this group
    void ShowItem();
    void ShowFinal();
    void CloseBoxAudio();

    void Start() override;

    OrderedMap<int, ::ViewItems> VItemDic; // by box; 0 holds the loose items
    std::vector<int> VkeySort;             // the groups still to come
    ::ViewItems Current;
    int BoxID = 0, ItemIndex = 0;
    bool CurrentPlay = false, PlayItemAni = false, Skip = false;
    Ref<ItemAppearPanelMono> CurrentItemPlayMono;

private:
    void CloseItemReveal();
    bool endsHere_ = false; // a presentation is running that has shown no reward list
};
