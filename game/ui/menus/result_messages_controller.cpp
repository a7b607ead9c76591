/*
 * Merges the notices into the user's data, then tells them in chapters: first a feature's
 * full-screen announcement, if it has one, then the messages filed with it, one alert at a time.
 * InOrderOfTelling fixes the sequence, and an announcement that returns false skips the messages
 * of its own chapter only. A button with a link entry ends the whole telling and is returned as
 * the choice, which PresentAt then follows.
 */
#include "game/ui/menus/result_messages_controller.h"

#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/message_alerts.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game::ResultMessagesController {

// Player tags take precedence over rewards, and both over the two kinds of plain alert. The
// message is taken by value, so it stays alive in the coroutine while an alert loads.
Task<Handle<Alert>> OpenResultMessage(ResultMessageModel message) {
  if (!message.PlayerTags.empty() || message.HasRewards()) {
    const RewardAlert::Look look{.message = message.Text};
    Task<Handle<Alert>> loading = message.PlayerTags.empty()
                                      ? RewardAlert::CreateAsync(message.Title, message.Rewards, look, nullptr)
                                      : TagGetAlert::CreateAsync(message, nullptr);
    co_return co_await loading;
  }
  const bool isDecorated =
      message.Type == ResultMessageType::SKARVEL_START_ROUND || message.Type == ResultMessageType::SKARVEL_START_CHEER;
  co_return isDecorated ? &SkarvelAlert::Create(message, AlertLabel::CLOSE, nullptr)
                        : &AlertsFactory::CreateResultMessage(message, AlertLabel::CLOSE, nullptr);
}

namespace {

using Chosen = std::optional<ResultMessageCallbackInfo>;

Task<Chosen> Tell(std::vector<ResultMessageModel> messages) {
  for (const ResultMessageModel& message : messages) {
    const Handle<Alert> alert = co_await OpenResultMessage(message);
    const int button = co_await alert->WaitUntilSelected();
    // An answer outside ButtonInfos, such as -1 or, with a single entry, 1, counts as plain
    // closing and leads to the next message.
    if (button < 0 || button >= std::ssize(message.ButtonInfos)) continue;
    const ButtonLinkInfo& link = message.ButtonInfos[static_cast<std::size_t>(button)];
    const ResultMessageCallbackInfo chosen{message, link.ToContent, link.Link};
    co_return chosen;
  }
  co_return std::nullopt;
}

// What a feature announces over the whole screen, if there is anything. True: the messages that follow are told.
template <SeasonOf MODE>
Task<bool> Announce(JsonNode result) {
  if (!result) co_return true;
  // The flow gets a copy of the completion source; completing the copy completes the task awaited
  // here.
  const CompletionSource<> closed;
  Flows::Start(SeasonResultFlow<MODE>{result, [closed] { closed.SetResult(); }});
  co_await closed.GetTask();
  co_return true;
}

Task<bool> AnnounceGloryMode(bool isReached) {
  if (!isReached) co_return true;
  const CompletionSource<bool> closed;
  Flows::Start(GloryModeUnlockFlow{[closed](bool isAnnounced) { closed.SetResult(isAnnounced); }});
  // Turned round: if the flow reports that it has announced the mode, the GLORY_MODE_UNLOCK
  // messages of the chapter are skipped; otherwise they are told in its place.
  co_return !co_await closed.GetTask();
}

// Where to choose the titles that others see: told after the seasons of the year in which that became possible, until
// the player has been there.
std::optional<ResultMessageModel> TitleEditNotice(const ResultMessageListModel& list, const RewardReader& reader) {
  if (ProfileCache::IsReadTitleEdit()) return std::nullopt;
  const std::string_view seasons[] = {list.SkarvelResult["skarvel_season"].Value(),
                                      list.RoyalBattleResult["term_id"].Value(), list.CupResult["cup_id"].Value(),
                                      list.ClassMatchLastSeasonResult["last_season"].Value(),
                                      list.GloryModeResult["last_season"].Value()};
  // One season whose id contains 2024 anywhere is enough.
  if (std::ranges::none_of(seasons, [](std::string_view season) { return season.find("2024") != season.npos; }))
    return std::nullopt;
  // Built from JSON like the messages in addThoseOf, so that Tell can handle its button like any
  // other.
  const JsonNode button = JsonNode::Object({{"link", "title_edit"}, {"name", "称号設定画面へ"}});
  const char* text =
      "新機能で他のプレイヤーに表示する称号をカスタマイズすることができます。\n設定画面に移動しますか？\n"
      "（プロフィール画面からも設定できます）";
  return ResultMessageModel(
      JsonNode::Object({{"title", "表示称号の変更"}, {"text", text}, {"button", JsonNode::Array({button})}}), reader);
}

// A null `announce` means that the chapter consists of messages only.
struct Chapter {
  std::function<Task<bool>()> announce;
  std::vector<ResultMessageModel> messages;
};

std::vector<Chapter> InOrderOfTelling(const ResultMessageListModel& list, const RewardReader& reader) {
  using enum ResultMessageType;
  std::vector<Chapter> chapters;
  // `add` and `addThoseOf` write to the last chapter, so `begin` has to come before them. The
  // announcements run later, from Present, and therefore capture their results by copy.
  const auto begin = [&](std::function<Task<bool>()> announce) { chapters.push_back({std::move(announce), {}}); };
  const auto add = [&](std::initializer_list<ResultMessageType> types) {
    for (const ResultMessageType type : types) {
      for (ResultMessageModel& message : list.GetMessageList(type)) chapters.back().messages.push_back(message);
    }
  };
  const auto addThoseOf = [&](const JsonNode& modeResult) {
    for (const JsonNode& message : modeResult["message"].Items())
      chapters.back().messages.emplace_back(message, reader);
  };
  begin([result = list.ClassMatchLastSeasonResult] { return Announce<SeasonOf::CLASS_MATCH>(result); });
  begin([result = list.GloryModeResult] { return Announce<SeasonOf::GLORY_MODE>(result); });
  // Filed under the glory mode's chapter, so these come after both season announcements.
  add({CLASS_MATCH});
  begin([result = list.RoyalBattleResult] { return Announce<SeasonOf::ROYAL_BATTLE>(result); });
  addThoseOf(list.RoyalBattleResult);
  begin([result = list.CupResult] { return Announce<SeasonOf::CUP>(result); });
  add({CUP, SKARVEL_QUALIFYING});
  begin([result = list.SkarvelQualifyingResult] { return Announce<SeasonOf::SKARVEL_QUALIFYING>(result); });
  addThoseOf(list.SkarvelQualifyingResult);
  add({SKARVEL});
  begin([result = list.SkarvelResult] { return Announce<SeasonOf::SKARVEL>(result); });
  addThoseOf(list.SkarvelResult);
  begin([isReached = list.MessageExists(GLORY_MODE_UNLOCK)] { return AnnounceGloryMode(isReached); });
  add({GLORY_MODE_UNLOCK});
  // Opens a chapter without an announcement. Left in the previous chapter, all that follows would
  // be skipped whenever AnnounceGloryMode returns false.
  begin(nullptr);
  add({GLORY_MODE});
  for (const JsonNode& tournament : list.CustomBattleResultList["list"].Items()) addThoseOf(tournament);
  addThoseOf(list.CustomBattleResultList);
  add({CUSTOM_BATTLE, TAG_BATTLE_RECEIVE, TAG_BATTLE_ESTABLISH, TAG_BATTLE_REWARD_TAG, TAG_BATTLE_DISBAND, SNS_LINK,
       BONUS, UNKNOWN, PURCHASE, GOOGLEREWARD, APPLEREWARD, COMEBACK, STOCKDECK, SKARVEL_START_ROUND,
       SKARVEL_START_CHEER, ROYAL_BATTLE, FRIEND_AGREE});
  // The very last message, reached only if no link was chosen before it.
  if (const auto notice = TitleEditNotice(list, reader)) chapters.back().messages.push_back(*notice);
  return chapters;
}

}  // namespace

Task<Chosen> Present(ResultMessageListModel list) {
  // Done before anything is shown, so the user's data is up to date even if a link ends the
  // telling early.
  UserManager::Instance().MergeResultMessageList(list);
  if (list.CustomBattleExists()) APICacheTable::Unsets(APICacheKeys::CUSTOM_BATTLES);
  const std::vector<Chapter> chapters = InOrderOfTelling(list, CurrentRewardReader());
  for (const Chapter& chapter : chapters) {
    if (chapter.announce) {
      if (const bool goesOn = co_await chapter.announce(); !goesOn) continue;
    }
    if (const Chosen chosen = co_await Tell(chapter.messages)) co_return chosen;
  }
  co_return std::nullopt;
}

Task<bool> PresentAt(const AppViewController& top, ResultMessageListModel list) {
  if (list.IsEmptyMessage()) co_return true;
  const Chosen chosen = co_await Present(std::move(list));
  if (chosen && !chosen->Link.empty()) MainSceneHelper::NavigateByLink(chosen->Link);
  // Asked of the screen itself after any navigation. A choice with an empty link navigates
  // nowhere, so it does not by itself make this false. `top` is held by reference and must outlive
  // the wait.
  co_return top.IsAppeared();
}

}  // namespace game::ResultMessagesController
