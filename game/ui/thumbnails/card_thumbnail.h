// A card as a piece of the board, as all lists of the vector screens show it.
//
//   auto thumbnail = list->AddChild(CardThumbnailSwf::Create([this](CardThumbnailSwf& tapped) { ... }, true, true));
//   thumbnail->Update(card, CardSort::LEVEL);
//   ...
//   EndView(thumbnail);  // it goes back into a pool, and must not be used any more
#pragma once

#include <optional>
#include <vector>

#include "game/definitions/decks/deck_reasons.h"
#include "game/models/cards/card_special_info.h"
#include "game/ui/thumbnails/thumbnail.h"

namespace game {

NAMED_ENUM(CardIcon, UNKNOWN, LEADER, HELPER, FAVORITE, RENTAL, EVOLUTION, GENERAL_EVOLUTION, TAVELAB);

class CardThumbnailSwf : public ThumbnailSwf {
 public:
  using SelectedCallback = std::function<void(CardThumbnailSwf&)>;
  static constexpr float WIDTH = 217, HEIGHT = 190;  // of its place in a list

  // --- The pool

  // `enabledFlag`: it shows whether the card is protected or new.
  static std::shared_ptr<CardThumbnailSwf> Create(SelectedCallback selectedCallback, bool enabledFlag,
                                                  bool enabledHole);
  static void ClearCache();  // those in use stay as they are
  CardThumbnailSwf();        // for Create
  ~CardThumbnailSwf() override;
  void Destroy() override;

  // --- What it shows

  MetaCard Card;  // null: an empty piece. Another one shows with the next Reload
  bool InvalidCard() const { return !Card || !Card->HasId(); }
  // The delay holds back only pictures that have to be downloaded.
  void Update(MetaCard card, CardSort sort, float pieceLoadDelaySeconds = 0);
  void Update(const std::string& assetId, Tribe tribe);  // a figure without a card
  void Reload(float pieceLoadDelaySeconds = 0);
  CardSort SortOrder() const { return sortOrder_; }
  void SetSortOrder(CardSort sort);  // which the label follows
  void StopLoadTask();
  void UnloadCharaMaterial();  // pictures stay in memory until this is called, or all are unloaded

  // In place of the label.
  void SetCount(int count);
  void SetRank(int rank);
  void SetDeckType(DeckType deckType);

  void UpdateSpecialInfo(const CardSpecialInfo* info);  // it is copied
  void RemoveSpecialInfo();
  void UpdateSelectCount(std::optional<int> count);
  void RemoveSelectCount();
  void AddCustomAsset(std::shared_ptr<DisplayObject> clip);  // in place of the last one
  void RemoveCustomAsset() { AddCustomAsset(nullptr); }

  // --- Marks. Those on the left take turns; of those on the right only the most important one shows.

  void LeftIcon(CardIcon icon, bool enabled);
  void EvolutionIcons(EvolutionType evolutionType, bool generalEvolutionEnabled);
  bool IsNotification() const;
  void SetIsNotification(bool value);
  bool IsNew() const;
  void SetIsNew(bool value);
  bool IsSkillWarning() const;
  void SetIsSkillWarning(bool value);
  bool Checked() const;
  void SetChecked(bool value);

  void ShowFront();
  void ShowBack();
  void UpdatePieceColor(bool toWhite);
  Rectangle GetBounds(const DisplayObject* container) const;  // without what the figure has beyond the piece

  // --- A disabled card is dark and sounds refused, but its taps are still reported.

  bool Enabled() const { return isEnabled_; }
  void SetEnabled(bool enabled);
  CardDisableReason DisableReason() const;
  void SetDisableReason(CardDisableReason reason);
  void RemoveDisableReason();
  const std::vector<CardWarningReason>& WarningReasons() const { return warningReasons_; }
  void SetWarningReasons(std::vector<CardWarningReason> reasons);
  void RemoveWarningReasons() { SetWarningReasons({}); }
  void ToDarken(bool value);
  void Normal() { ToDarken(false); }
  void Darkness() { ToDarken(true); }
  bool IsLongTouch() const;

  // --- Hiding parts

  bool HiddenCharacter() const;
  void SetHiddenCharacter(bool hidden);
  bool StatusHidden() const;  // left icon, label, flag and rarity
  void SetStatusHidden(bool hidden);
  bool StatusLabelHidden() const;
  void SetStatusLabelHidden(bool hidden);  // until the next Update
  void LevelHidden(bool hidden);           // the label, if it shows a level
  bool DisableReasonHidden() const;
  void SetDisableReasonHidden(bool hidden);
  bool WarningReasonsHidden() const;
  void SetWarningReasonsHidden(bool hidden);
  bool ReasonsHidden() const;
  void SetReasonsHidden(bool hidden);

 private:
  struct Parts;

  void Listen(SelectedCallback selectedCallback);
  void ShowTribe(Tribe tribe);
  void SetThumbnail(const std::string& assetId, float delay);
  void SetClickSound(bool isRefused);
  void ResetLook();

  std::unique_ptr<Parts> parts_;
  CardSort sortOrder_ = CardSort::GETTIME;
  std::vector<CardWarningReason> warningReasons_;
  bool isEnabled_ = true, showsFlags_ = true;
  RoutineHandle loadPieceTask_;
};

}  // namespace game
