// What the search for a partner shows: players with their ways of playing, and the menus that lead to them.
#pragma once

#include <array>

#include "game/definitions/app/screens.h"
#include "game/models/modes/tag_colosseum.h"
#include "game/ui/chrome/connecting_view.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/players/user_cells.h"

namespace game {

class BitmapFontDisplay;
class CountDownViewSwf;
class InputUserIdView;

// --- Players. They need USER_CELL_ARTWORK.

class TagColosseumPlayStyleView : public AppDisplayObjectContainer {
 public:
  TagColosseumPlayStyleView();
  void Update(std::string_view title);  // empty: he has not set one

 private:
  std::shared_ptr<TextField> title_;
};

// A player with his two styles. What its button offers follows his status; for an unknown one there is none.
class TagPartnerCell : public UserCell {
 public:
  static constexpr float WIDTH = 966, HEIGHT = 504;
  explicit TagPartnerCell(UserCellCallbacks callbacks = {});
  void Update(const UserModel& player, const TagPlayStyles& styles, TagStatus status, bool isNew);

 private:
  std::array<std::shared_ptr<TagColosseumPlayStyleView>, 2> styles_;
};

class TagPartnerProtectionCell : public TagPartnerCell {
 public:
  TagPartnerProtectionCell(UserCellCallbacks callbacks, PositiveCallback selectProtect);
  void Update(const TagColosseumFriendModel& player);
  void UpdateProtect(bool isProtected) { protect_->UpdateProtect(isProtected); }

 private:
  std::shared_ptr<FriendProtectButton> protect_;
};

// Whom the quick search has found. It needs LinkageSWF::PVP_READY, too.
class TagColosseumFoundPartnerView : public AppDisplayObjectContainer {
 public:
  explicit TagColosseumFoundPartnerView(const TagColosseumPlayerModel& partner);
  void ShowCompletedText();
  void Layout() override;

 private:
  std::shared_ptr<TagPartnerCell> cell_;
  std::shared_ptr<MovieClip> found_;
};

// While his approval is awaited
class TagColosseumApproveWaitingFooter : public AbstractFooterView {
 public:
  TagColosseumApproveWaitingFooter(int seconds, ReadyAction timeout);
  void Hide();
  void StopCountDown();

 private:
  std::shared_ptr<CountDownViewSwf> countDown_;
};

// --- Menus

// In place of the start of a battle. It needs LinkageSWF::BATTLE_COMMON.
struct TagSearchFooterView : AbstractFooterView {
  TagSearchFooterView(bool isBattleTerm, ReadyAction search);
};

// The player's own styles. These two need LinkageSWF::TAG_COLOSSEUM_SEARCH_TOP.
class TagColosseumSearchTopHeaderView : public AppDisplayObjectContainer {
 public:
  explicit TagColosseumSearchTopHeaderView(ReadyAction selected);
  float BaseHeight() const;
  void Update(const TagPlayStyles& styles);

 private:
  std::array<std::shared_ptr<TagColosseumPlayStyleView>, 2> styles_;
};

struct TagColosseumSearchTopView : AppDisplayObjectContainer {
  struct Actions {
    std::function<void(Content::Name)> open;
    ReadyAction searchPage, sharePage;
  };
  TagColosseumSearchTopView(bool isReceiveNew, bool isRequestLimit, const Actions& actions);
};

// The invitations that the player may still send. These two need LinkageSWF::TAG_COLOSSEUM_INVITE.
class TagColosseumSearchRemainCountView : public AppDisplayObjectContainer {
 public:
  explicit TagColosseumSearchRemainCountView(std::shared_ptr<MovieClip> clip);
  void Update(int remainCount);

 private:
  std::shared_ptr<BitmapFontDisplay> count_;
};

class TagColosseumSearchPlayerIdView : public AppDisplayObjectContainer {
 public:
  TagColosseumSearchPlayerIdView(const std::string& ownDisplayId, const std::string& playerId, int remainCount,
                                 ReadyAction showOwnId, std::function<void(const std::string& playerId)> confirmed);
  void Layout() override;

 private:
  std::shared_ptr<InputUserIdView> input_;
  std::shared_ptr<UIButtonSwf> search_;
  std::vector<Subscription> typing_;
};

}  // namespace game
