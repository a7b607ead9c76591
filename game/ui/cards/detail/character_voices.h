// The voice of a card in its detail: a greeting, and the lines that it speaks in battles.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/task.h"
#include "game/definitions/cards/meta_card.h"

namespace game {

namespace CharacterVoiceDefinition {

struct Voice {
  std::string_view type, title;
};
extern const std::array<Voice, 14> ALL_VOICES;

std::string VoiceTitle(std::string_view voiceType, int introVoiceNum);  // std::invalid_argument: there is no such

}  // namespace CharacterVoiceDefinition

// One voice plays at a time. Lines are numbered as VoiceTitles lists them.
class CharacterVoicePlayUseCase {
 public:
  // False: the card has no voice at that time, or its sounds could not be had.
  Task<bool> LoadAndPlayFirstVoice(MetaCard card, double now);
  void UnloadBanks();  // also those that are still on their way

  // The lines of a collaboration's card are for those who have owned it.
  static Task<bool> VoiceListAvailable(std::string cardId, std::vector<std::string> collaboCardIds);

  std::vector<std::string> VoiceTitles() const;
  std::vector<bool> VoiceStatuses() const;
  bool IsVoicePlaying(int index) const;

  void PlayVoice(int index);  // or stops it, if it is playing
  void ToggleFirstVoicePlaying();
  void StopVoice(bool withIntroVoice);

 private:
  static constexpr int FIRST_VOICE = -1;

  void PlayFirstVoice();

  MetaCard card_;
  std::vector<std::string> voiceNames_;
  int currentVoice_ = 0;
  std::vector<Steps> bankReturns_;  // not begun
};

}  // namespace game
