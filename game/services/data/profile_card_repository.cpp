/*
 * Turns each action on profile cards into one request to the server and its answer into a model.
 * Requests about a single card go through OfCard, and those whose answer does not matter go
 * through Send. Selling items and opening boxes take the route of SendPaying instead. Nothing is
 * kept here between calls, so a caller that wants the new state after a change has to ask for it.
 */
#include "game/services/data/profile_card_repository.h"

#include "engine/base/text.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"

namespace game::ProfileCardRepository {
namespace {

// Takes the request by value, so that the coroutine owns it until the answer is there, even when
// the caller passed a temporary.
Task<> Send(APIRequest request) {
  co_await request.SendAsync();
}

APIRequest OfCard(std::string_view path, int index) {
  return APIRequest(path).With("profile_card_index", index);
}

template <class Record>
JsonNode ArrayOf(const std::vector<Record>& records) {
  JsonNode array = JsonNode::Array();
  for (const Record& record : records) array.Add(record.ToJSON());
  return array;
}

}  // namespace

Task<ProfileCardList> Get() {
  return APIRequest("/profilecard/list").SendAsync<ProfileCardList>();
}

// Each time it takes effect the places change, so it is never repeated unasked.
Task<> SetMain(int index) {
  return Send(OfCard("/profilecard/setmain", index).WithRetries(0));
}

Task<> SetSkin(int index, ProfileCardItemCategory category, const std::optional<ProfileCardSkin>& skin) {
  // The category's name makes both the path and the parameters: one named FRAME gives
  // "/profilecard/setframe" with frame_item_id and frame_item_grade. Renaming a category would
  // therefore change the request.
  const std::string part = ToLower(EnumName(category));
  APIRequest request = OfCard("/profilecard/set" + part, index);
  // Without a skin both parameters are left out, which is how a part is taken off.
  if (skin) request.With(part + "_item_id", skin->ItemId).With(part + "_item_grade", skin->Grade);
  return Send(request);
}

Task<> SetChara(int index, const ProfileCardChara& chara) {
  return Send(OfCard("/profilecard/setchara", index)
                  .With("card_id", chara.CardId)
                  .With("x", chara.X)
                  .With("y", chara.Y)
                  .With("size", chara.Size));
}

Task<ProfileCardPanel> GetPanel(int index) {
  return OfCard("/profilecard/panel", index).SendAsync<ProfileCardPanel>();
}

Task<> SetPanel(int index, const ProfileCardPanel::Selections& selections) {
  return Send(OfCard("/profilecard/setpanel", index).With("profile_panel", ArrayOf(selections)));
}

Task<ProfileCardItemList> GetAllItems() {
  return APIRequest("/profilecard/itemlist").SendAsync<ProfileCardItemList>();
}

Task<ProfileCardItemSaleResultModel> ItemSale(const std::vector<ProfileCardExtraItemModel>& items) {
  using namespace APIFlags;
  // The result needs a reward reader besides the data, hence the function; it fetches the reader
  // only when the answer is read.
  return SendPaying(APIRequest("/profilecard/itemsale", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
                        .With("profile_card_item", ArrayOf(items)),
                    [](const JsonNode& data) { return ProfileCardItemSaleResultModel(data, CurrentRewardReader()); });
}

Task<ProfileCardBoxList> GetBoxes(int rangeFrom, int count) {
  return APIRequest("/profilecard/boxlist")
      .With("range_from", rangeFrom)
      .With("count", count)
      .SendAsync<ProfileCardBoxList>();
}

Task<ProfileCardBoxOpenResult> OpenBox(const std::string& boxUqId) {
  // The result is made from the answer alone, so naming its type is enough here, unlike in
  // ItemSale.
  return SendPaying<ProfileCardBoxOpenResult>(
      APIRequest("/profilecard/boxopen", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION).With("box_uqid", boxUqId));
}

Task<ProfileCardLikeReceiveList> GetReceiveList() {
  return APIRequest("/profilecard/likereceivelist").SendAsync<ProfileCardLikeReceiveList>();
}

Task<> SendLike(std::uint64_t userId) {
  try {
    // Awaited inside the try block, because the refusal is raised here; handing the task back to
    // the caller would bypass the catch.
    co_await Endpoints::ProfileCardLikeAPI(NumberText(userId)).SendAsync();
  } catch (const APIErrorException& refusal) {
    // A like that is already there counts as success, so sending again after a lost answer does no
    // harm. Other refusals go on to the caller.
    if (refusal.APIError.Status != APIStatus::ERRORS_PROFILECARD_ALREADYLIKE) throw;
  }
}

}  // namespace game::ProfileCardRepository
