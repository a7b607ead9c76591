// The rows that show one player in a list, on the vector screens. Whoever builds them holds USER_CELL_ARTWORK.
#pragma once

#include <array>

#include "game/services/assets/linkage_swf.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

class BitmapFontDisplay;
class HelperModel;
class NewIcon;
class TagCellSwf;
class UIShiftDownButtonSwf;
class UsernameStatusViewSwf;
struct FriendModel;
struct TagDetailModel;
struct UserModel;

inline const std::vector<LinkageSWF::Entry> USER_CELL_ARTWORK = {LinkageSWF::FRIEND, LinkageSWF::TAG_CELL};
template <class... Entry>
std::vector<LinkageSWF::Entry> UserCellArtworkWith(const Entry&... more) {
  return {LinkageSWF::FRIEND, LinkageSWF::TAG_CELL, more...};
}

// The battles that a player has won. Those he has fought take their room in front of them, unseen.
class BattleHistoryLabel : public AppDisplayObjectContainer {
 public:
  BattleHistoryLabel();
  void Update(std::string_view won, std::string_view count);
  float TotalWidth() const;

 private:
  std::shared_ptr<BitmapFontDisplay> count_, won_;
};

struct CellUserCommentText : CachedText {
  CellUserCommentText(float maxWidth, float maxHeight);
};

struct CellXpText : CachedText {
  CellXpText(float maxWidth, float maxHeight);
};

// The three cards that a player lends, on the "helper_mc" of a cell.
class FriendCellHelper : public AppDisplayObjectContainer {
 public:
  FriendCellHelper(std::shared_ptr<MovieClip> asset, std::function<void(const MetaCard&)> selected);
  void Update(const HelperModel* helper);

 private:
  std::array<std::shared_ptr<CardThumbnailSwf>, 3> thumbnails_;
};

class FriendProtectButton : public AppDisplayObjectContainer {
 public:
  explicit FriendProtectButton(std::function<void()> selected);
  void UpdateProtect(bool isProtected);
};

class FriendRegisterTimeView : public AppDisplayObjectContainer {
 public:
  FriendRegisterTimeView();
  void Update(std::string_view text) { date_->SetText(text); }

 private:
  std::shared_ptr<TextField> date_;
};

// What a cell has no callback for takes no taps.
struct UserCellCallbacks {
  using Callback = AbstractCell::PositiveCallback;
  Callback leaderCard{};
  Callback select{};        // its button "btn"
  Callback playerDetail{};  // its body
  std::function<void(AbstractCell&, const MetaCard&)> helperCard{};
};

// All its parts are optional. A cell of another make passes its own symbol and adds the parts that it wants.
class UserCell : public AbstractCell {
 public:
  explicit UserCell(UserCellCallbacks callbacks = {});

  void Update(const UserModel& user, bool isLastHighestClassId);
  void UpdateHelper(const UserModel& user);
  void UpdateBattleHistoryCount(std::string_view battleWonCount, std::string_view battleCount);
  void UpdateCardThumbPieceColor(bool white);
  void UpdateButtonFrame(int buttonFrame);
  void LeftIcon(CardIcon icon, bool enabled);
  void RemoveNewIcon(bool isDestroy);

  virtual bool Enabled() const;
  virtual void SetEnabled(bool enabled);  // a disabled one is grey and has no button
  void SetVisibleCellButton(bool isVisible);
  void SetVisibleDisabled(bool isVisible);
  void SetVisibleHelper(bool isVisible);
  void SetCellBodyY(float toY);

  Rectangle GetRect() const override { return rect_; }  // of its symbol
  void Destroy() override;

 protected:
  UserCell(std::shared_ptr<MovieClip> asset, UserCellCallbacks callbacks);  // with no parts

  void AddStandardParts();
  void AddUsernameStatus();
  void AddRank(float top);
  void AddComment(float maxWidth);
  void AddHistory(float top);
  void AddHelperIfExists();
  void AddDisable();
  void AddButton();
  void AddCellBodyButton();
  void AddCardThumbnail(const MetaCard& card);
  void AddTags(std::initializer_list<const TagDetailModel*> tags);  // nulls take no room
  void AddNewIcon(DisplayObjectContainer& container);
  virtual void UpdateNewIcon(bool isNew);
  // Takes that clip of the symbol on top of the cell; null where the symbol has none.
  std::shared_ptr<UIShiftDownButtonSwf> LiftButton(std::string_view clipName, std::function<void()> action);

  std::shared_ptr<UIShiftDownButtonSwf> button_;

 private:
  UserCellCallbacks callbacks_;
  Rectangle rect_;
  std::shared_ptr<UsernameStatusViewSwf> usernameStatus_;
  std::shared_ptr<BitmapFontDisplay> rank_;
  std::shared_ptr<CellUserCommentText> comment_;
  std::shared_ptr<BattleHistoryLabel> history_;
  std::shared_ptr<FriendCellHelper> helper_;
  std::shared_ptr<MovieClip> disabled_;
  std::shared_ptr<UIShiftDownButtonSwf> bodyButton_;
  std::shared_ptr<CardThumbnailSwf> cardThumb_;
  std::vector<std::shared_ptr<TagCellSwf>> tags_;
  std::shared_ptr<NewIcon> newIcon_;
};

// Without the button and the helpers.
class UserPreviewCell : public UserCell {
 public:
  explicit UserPreviewCell(PositiveCallback leaderCard = nullptr, PositiveCallback playerDetail = nullptr);
  Rectangle GetRect() const override;
};

class FriendProtectionCell : public UserCell {
 public:
  FriendProtectionCell(UserCellCallbacks callbacks, PositiveCallback selectProtect);
  void Update(const FriendModel& player, bool isLastHighestClassId);
  void UpdateProtect(bool isProtected) { protect_->UpdateProtect(isProtected); }
  void UpdateButtonColor(bool isProtected);

 private:
  void UpdateNewIcon(bool isNew) override;
  std::shared_ptr<FriendProtectButton> protect_;
};

// With the buttons "yes" and "no" in place of the one.
class FriendRequestCell : public UserCell {
 public:
  explicit FriendRequestCell(UserCellCallbacks callbacks = {},
                             std::function<void(AbstractCell&, bool isAgreed)> answered = nullptr);
  bool Enabled() const override;
  void SetEnabled(bool enabled) override;

 private:
  std::shared_ptr<UIShiftDownButtonSwf> yes_, no_;
};

// Name, rank, wins and tags alone; the player's own row stands out.
class UserTagCell : public UserCell {
 public:
  explicit UserTagCell(PositiveCallback playerDetail = nullptr);
  void Update(const UserModel& user, bool isLastHighestClassId, bool isSelf);
  void AddTopItem(const std::shared_ptr<DisplayObject>& item, float toY);  // the cell moves down to there
  float BodyBaseHeight() const { return 301 * scaleX; }
};

// The row of the list of friends: a FriendProtectionCell, perhaps below the date on which they became friends.
class FriendCell : public AbstractCell {
 public:
  FriendCell(UserCellCallbacks callbacks, PositiveCallback selectProtect);
  void Update(const FriendModel& player, bool isLastHighestClassId, bool isProtected,
              std::string_view registerTimeText);
  void UpdateProtect(bool isProtect);
  void UpdateRegisterTime(std::string_view text);

 private:
  std::shared_ptr<FriendProtectionCell> cell_;
  std::shared_ptr<FriendRegisterTimeView> registerTime_;
};

}  // namespace game
