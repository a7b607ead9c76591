// Asks about the player's profile cards, what they can be dressed with, and who likes them, and changes them. The tasks
// fail with an APIErrorException. A card is known by its place in the list.
#pragma once

#include "engine/run/task.h"
#include "game/models/profile/profile_card.h"
#include "game/models/profile/profile_card_boxes.h"
#include "game/models/profile/profile_card_items.h"

namespace game::ProfileCardRepository {

Task<ProfileCardList> Get();
Task<> SetMain(int index);  // after a failure the places are in doubt: ask for the list
// Nothing takes the frame off; the other parts are always worn.
Task<> SetSkin(int index, ProfileCardItemCategory category, const std::optional<ProfileCardSkin>& skin);
Task<> SetChara(int index, const ProfileCardChara& chara);
Task<ProfileCardPanel> GetPanel(int index);
Task<> SetPanel(int index, const ProfileCardPanel::Selections& selections);

Task<ProfileCardItemList> GetAllItems();
Task<ProfileCardItemSaleResultModel> ItemSale(const std::vector<ProfileCardExtraItemModel>& items);

Task<ProfileCardBoxList> GetBoxes(int rangeFrom, int count);  // from 1
Task<ProfileCardBoxOpenResult> OpenBox(const std::string& boxUqId);

Task<ProfileCardLikeReceiveList> GetReceiveList();
Task<> SendLike(std::uint64_t userId);  // one that has arrived before, its answer lost, is as good

}  // namespace game::ProfileCardRepository
