// The challenges of a colosseum: titles, of which one at a time is open. It needs LinkageSWF::TAG_CHALLENGE.
#pragma once

#include "game/models/modes/tag_colosseum.h"
#include "game/ui/players/challenge_lists.h"

namespace game {

class ScrollView;

class ColosseumChallengeTitleCell : public AbstractChallengeTitleCell {
 public:
  using Info = std::shared_ptr<const ColosseumChallengeInfoModel>;

  ColosseumChallengeTitleCell(const Info& info, std::size_t index, const ChallengeActions& actions,
                              SelectCallback selected);
  void Update(const Info& info);

  bool IsBalloonVisible() const { return balloon_ && balloon_->visible; }
  void Open() override;
  void Close() override;

 private:
  const ColosseumTagModel& Tag() const { return info_->Tags[index_]; }
  std::shared_ptr<ChallengeMissionListView> CreateMissionList() override;
  void UpdateBalloon();

  Info info_;
  const std::size_t index_;
  const ChallengeActions actions_;
  std::shared_ptr<PlayerTagChallengeTitleView> title_;  // these two are for a player's tag,
  std::shared_ptr<MovieClip> balloon_;                  // the balloon for one that the next reward asks more of
  std::shared_ptr<BitmapFontDisplay> cleared_;          // and this one for all else
};

class ColosseumChallengeView : public AppDisplayObjectContainer {
 public:
  struct Actions : ChallengeActions {
    std::function<void(const TagModel&)> tag;
    std::function<void()> disband;
  };

  ColosseumChallengeView(const Rectangle& rect, bool isTagColosseum, Actions actions);
  void Update(const ColosseumChallengeTitleCell::Info& info);
  void Destroy() override;

 private:
  void CreateCells(const ColosseumChallengeTitleCell::Info& info);
  void SelectCell(ColosseumChallengeTitleCell& cell);
  void UpdateCellPositon();

  const float scale_;
  const Actions actions_;
  ColosseumChallengeTitleCell::Info info_;
  std::vector<std::shared_ptr<ColosseumChallengeTitleCell>> cells_;
  std::shared_ptr<MovieClip> disband_;  // only partners have it
  std::shared_ptr<ScrollView> scroll_;
};

}  // namespace game
