// What rises over the plate of the card detail: the menu, and a sheet of paper with one of four pages.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "game/models/cards/card_detail_records.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class SectionTableView;

// It is hidden until it rises to where its clip stood.
class CardDetailRisingPlate : public AppDisplayObjectContainer {
 public:
  bool IsVisible() const { return visible; }

 protected:
  explicit CardDetailRisingPlate(std::shared_ptr<MovieClip> clip);
  void Rise();

 private:
  float restingY_;
};

class CardDetailViewMenu : public CardDetailRisingPlate {
 public:
  enum class MenuType {
    POWERUP_EVOL_SALE = 2,
    POWERUP_EVOL_SALE_NOTIFICATION = 3,
    POWERUP_EVOL_SALE_NOTIFICATION_DEPOSIT = 4,
    POWERUP_EVOL_SALE_NOTIFICATION_WITHDRAW = 5,
  };
  // One that is not available is dim, but still takes taps: its callback says why.
  struct Entry {
    bool isAvailable = false;
    std::function<void()> selected{};
  };
  struct Entries {
    Entry powerUp, evolution, sale, notification, deposit, withdraw;
  };

  explicit CardDetailViewMenu(std::shared_ptr<MovieClip> clip) : CardDetailRisingPlate(std::move(clip)) {}

  void Show(MenuType menuType, const Entries& entries);
  void SetMenuButtonsEnabled(const Entries& entries);
  void Hide();
  void Destroy() override;

 private:
  std::array<std::shared_ptr<UIButtonSwf>, 7> buttons_;  // null where the frame has none; the last one closes
};

class CardDetailViewFooterContentPanel : public CardDetailRisingPlate {
 public:
  enum class Page { NONE, FLAVOR_TEXT, DECK_LIMIT_COUNT, VOICE, POSESSION_CARDS };
  using CardSelected = std::function<void(const MetaCard&)>;

  explicit CardDetailViewFooterContentPanel(std::shared_ptr<MovieClip> clip);

  std::function<void()> HideCallback;  // also before each page
  Page ShownPage() const { return shownPage_; }

  void ShowFloaverText(const std::string& text);
  void ShowDeckLimitCount(int deckLimitCount, const DeckLimitCountDTO& dto, CardSelected selectCallback);
  void ShowVoice(std::vector<bool> statuses, std::vector<std::string> titles, std::function<void(int)> selectCallback);
  void UpdateVoicePlayStatus(std::vector<bool> statuses);
  void ShowPosessionCard(const CardDetailPosessionService::Owned& cards, CardSelected selectCallback);
  void Hide();
  void Destroy() override;

 private:
  void Open(Page page, std::shared_ptr<AppDisplayObjectContainer> view);

  Page shownPage_ = Page::NONE;
  std::shared_ptr<AppDisplayObjectContainer> page_;
  std::vector<bool> voiceStatuses_;
};

}  // namespace game
