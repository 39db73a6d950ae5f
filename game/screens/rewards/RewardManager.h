// Shows the player all that an answer has granted: box by box, and the loose items last. A box is unpacked, its weapons
// and better items are revealed one by one, and a summary ends it. This only opens the screens; they say "next_item"
// and "next_box" when the player goes on. Everybody else calls Tol::ShowReward. The end is told by "ui_reward_close",
// once: by the reward list if there is one, else from here.
#pragma once
#include "game/framework/base/BaseMono.h"

class ItemAppearPanelMono;

using ViewItems = std::vector<Ptr<Tolvan::W5::Common::ProtoViewItem>>;

class RewardManager : public BaseMono {
public:
    void SET(const ViewItems& _vi, bool _playItemAni); // takes the place of the groups that still wait
    void VItemGroup(const ViewItems& _vi);
    bool IsOpenAni(int boxId) const; // that box plays its opening

    void NextBoxListener(const Value::List& args);
    void OpenBoxAni();
    void NextItemListener(const Value::List& args); // true: the player skips the ordinary items of this group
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
    bool endsHere_ = false; // a presentation is on that has shown no reward list
};
