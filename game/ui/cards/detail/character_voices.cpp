/*
 * Loads, plays and gives back the sounds a card speaks in its detail. LoadAndPlayFirstVoice loads
 * the greetings, starts one, and only then loads the battle lines, so the greeting can sound while
 * the lines are on their way. The lines found playable go into voiceNames_, and an index into that
 * list is what titles, statuses and PlayVoice share. Each load leaves a routine in bankReturns_,
 * which UnloadBanks starts to give the bank back.
 */
#include "game/ui/cards/detail/character_voices.h"

#include <algorithm>

#include "game/base/waiting/routine_host.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/card_requests.h"
#include "game/services/server/api_request.h"

namespace game {
namespace {

// A bank cannot be given back while it loads.
Steps ReturnVoiceBank(std::shared_ptr<AssetAsyncOperation> load, std::function<void()> unload) {
  while (load->keepWaiting()) co_yield NEXT_FRAME;
  if (!load->HasError()) unload();
}

// Types without a sound are left out, so an index here is not one into ALL_VOICES: if only
// "detail" and "skill" can be played, "skill" is 1 here but 6 there.
std::vector<std::string> PlayableVoiceNames(const std::string& voiceId) {
  std::vector<std::string> names;
  for (const auto& voice : CharacterVoiceDefinition::ALL_VOICES) {
    const std::string event = AudioUtils::VoiceAudioName(voiceId, voice.type);
    if (AudioManager::IsPlayableAudioEvent(event) && !AudioManager::IsEmptyAudio(event)) names.emplace_back(voice.type);
  }
  return names;
}

}  // namespace

const std::array<CharacterVoiceDefinition::Voice, 14> CharacterVoiceDefinition::ALL_VOICES{{
    {"detail", "詳細"},
    {"detail_1", "詳細2"},
    {"detail_2", "詳細3"},
    {"detail_3", "詳細4"},
    {"detail_4", "詳細5"},
    {"onDeck", "手駒にきた時"},
    {"skill", "スキル発動時"},
    {"combo", "コンボスキル発動時"},
    {"damage", "ひっくり返された時"},
    {"lastShoot", "とどめの一撃の時"},
    {"under50AsEnemy", "敵リーダーとしてHP50％を切った時"},
    {"under25AsEnemy", "敵リーダーとしてHP25％を切った時"},
    {"lostAsEnemy", "敵リーダーとして敗北した時"},
    {"wonAsEnemy", "敵リーダーとして勝利した時"},
}};

std::string CharacterVoiceDefinition::VoiceTitle(std::string_view voiceType, int introVoiceNum) {
  const auto voice = std::ranges::find(ALL_VOICES, voiceType, &Voice::type);
  if (voice == ALL_VOICES.end()) throw std::invalid_argument(std::string(voiceType) + " is invalid voiceType.");
  // Only the first entry gets a number, to go with 詳細2 and the rest: with 3 greetings "detail"
  // becomes 詳細1, with 1 it stays 詳細.
  return std::string(voice->title) + (voice == ALL_VOICES.begin() && introVoiceNum > 1 ? "1" : "");
}

Task<bool> CharacterVoicePlayUseCase::LoadAndPlayFirstVoice(MetaCard card, double now) {
  StopVoice(false);
  UnloadBanks();
  card_ = card;
  const std::string voiceId = card->CharacterVoice;
  if (voiceId.empty() || !card->VoiceEnabled(now)) co_return false;

  const auto greetings = AudioUtils::LoadMainVoiceBank(voiceId);
  // Queued before the wait, so that UnloadBanks can return the bank even when it is called during
  // the load. The id is copied, as card_ may be another card by then.
  bankReturns_.push_back(ReturnVoiceBank(greetings, [voiceId] { AudioUtils::UnloadMainVoiceBank(voiceId); }));
  co_await greetings;
  if (greetings->HasError()) co_return false;
  PlayFirstVoice();

  const std::vector<std::string> voiceIds(1, voiceId);
  const auto lines = AudioUtils::LoadBattleVoiceBanks(voiceIds);
  bankReturns_.push_back(ReturnVoiceBank(lines, [voiceIds] { AudioUtils::UnloadBattleVoiceBanks(voiceIds); }));
  co_await lines;
  if (lines->HasError()) co_return false;
  voiceNames_ = PlayableVoiceNames(voiceId);
  co_return true;
}

void CharacterVoicePlayUseCase::UnloadBanks() {
  voiceNames_.clear();
  // The list is emptied first, so no bank is returned twice.
  for (Steps& returning : std::exchange(bankReturns_, {})) EngineUtils::StartAsyncRoutine(std::move(returning));
}

Task<bool> CharacterVoicePlayUseCase::VoiceListAvailable(std::string cardId, std::vector<std::string> collaboCardIds) {
  // A card outside the list is answered without asking for possession.
  if (std::ranges::count(collaboCardIds, cardId) == 0) co_return true;
  co_return co_await CardBoxPossessionService::Possessed(cardId);
}

std::vector<std::string> CharacterVoicePlayUseCase::VoiceTitles() const {
  std::vector<std::string> titles;
  for (const std::string& name : voiceNames_)
    titles.push_back(CharacterVoiceDefinition::VoiceTitle(name, card_->IntroVoiceNum));
  return titles;
}

std::vector<bool> CharacterVoicePlayUseCase::VoiceStatuses() const {
  std::vector<bool> statuses;
  for (int index = 0; index < std::ssize(voiceNames_); ++index) statuses.push_back(IsVoicePlaying(index));
  return statuses;
}

bool CharacterVoicePlayUseCase::IsVoicePlaying(int index) const {
  // IsPlayingVoice does not tell which voice it is, so the index is compared as well.
  // currentVoice_ keeps its value after a voice has ended.
  return index == currentVoice_ && AudioUtils::IsPlayingVoice();
}

void CharacterVoicePlayUseCase::PlayVoice(int index) {
  if (IsVoicePlaying(index)) return StopVoice(false);
  const std::string& voiceType = voiceNames_.at(index);
  // True, so that a greeting is cut off too; with false it would go on.
  StopVoice(true);
  currentVoice_ = index;
  AudioUtils::PlayBattleVoice(card_->CharacterVoice, voiceType);
  APIRequest("cardbox/playvoice")
      .With("card_id", JsonNode(card_->Id))
      .With("voice_type", JsonNode(voiceType))
      .SendLog();
}

void CharacterVoicePlayUseCase::PlayFirstVoice() {
  StopVoice(false);
  if (card_->IntroVoiceNum > 1)
    AudioUtils::PlayRandomMainVoice(card_->CharacterVoice, card_->IntroVoiceNum);
  else
    AudioUtils::PlayMainVoice(card_->CharacterVoice);
  currentVoice_ = FIRST_VOICE;
}

void CharacterVoicePlayUseCase::ToggleFirstVoicePlaying() {
  IsVoicePlaying(FIRST_VOICE) ? StopVoice(true) : PlayFirstVoice();
}

void CharacterVoicePlayUseCase::StopVoice(bool withIntroVoice) {
  if (withIntroVoice || currentVoice_ != FIRST_VOICE) AudioUtils::StopVoice();
}

}  // namespace game
