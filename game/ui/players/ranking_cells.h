// The rows of all rankings: place, leader, name and score, and what each mode adds. They need
// LinkageSWF::BATTLE_COMMON.
#pragma once

#include <optional>

#include "game/definitions/rewards/title_ids.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

// The rows hold their widgets by std::shared_ptr, which can be declared with an incomplete type.
// So users of this header do not have to include the headers of the widgets.
class BitmapFontDisplay;
class CardThumbnailSwf;
class CupTitleIdIconViewSwf;
class DropshadowTextView;
class GloryRankIconViewSwf;
class MissionProgressText;
class SeasonMatchIconViewSwf;
class TagSortHeaderSwf;
class UsernameStatusViewSwf;
struct CpRankingModel;
struct RankingModel;
struct TowerRankingModel;
struct VsAllMissionRankingModel;

// Shared layout of the rows. Its constructor and its Update are protected: each mode offers a
// public update of its own that asks for just the values it shows, and passes the common ones
// down.
class AbstractRankingCell : public AbstractCell {
 public:
  Rectangle GetRect() const override;

 protected:
  // The icon, if there is one, stands in front of the score.
  AbstractRankingCell(PositiveCallback rankerSelected, std::shared_ptr<DisplayObject> icon, float pointX);
  // Static, since the modes call it in their initializer lists, before the base part of the row
  // exists.
  static std::shared_ptr<DisplayObject> CreatePointIcon();
  // Gives a new clip at each call; the caller has to add it to the row.
  std::shared_ptr<MovieClip> CreateFooter() const;

  // An Update declared in a subclass hides both of these, so it has to call them as
  // AbstractRankingCell::Update.
  void Update(bool isSelf, const RankingModel& ranking);  // with its points
  // For modes whose score is not the points with a "P"; the text is shown as it is given.
  void Update(bool isSelf, const RankingModel& ranking, std::string_view score);
  // Call it after Update, as it starts from the width of the current score.
  void PlaceBehindScore(DisplayObject& unit, float top) const;
  // Without a value the wins are hidden; 0 is shown.
  void ShowWins(std::optional<int> wins);

  // Open to the subclasses, which align their texts to its right edge. Its frame tells the
  // player's own row from the others.
  std::shared_ptr<MovieClip> base_;

 private:
  std::shared_ptr<CardThumbnailSwf> cardThumb_;
  std::shared_ptr<UsernameStatusViewSwf> usernameStatus_;
  // The first two exist from the constructor on; wins_ stays null until ShowWins is first called.
  std::shared_ptr<BitmapFontDisplay> rank_, point_, wins_;
};

class RankingCustomBattleCell : public AbstractRankingCell {
 public:
  explicit RankingCustomBattleCell(PositiveCallback rankerSelected = nullptr);
  // Makes the protected update public, with nothing added.
  void Update(bool isSelf, const RankingModel& ranking) { AbstractRankingCell::Update(isSelf, ranking); }
};

class RankingClassMatchCell : public AbstractRankingCell {
 public:
  explicit RankingClassMatchCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const RankingModel& ranking, ClassRankId classRankId);

 private:
  std::shared_ptr<SeasonMatchIconViewSwf> classIcon_;
};

class RankingCupCell : public AbstractRankingCell {
 public:
  explicit RankingCupCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const RankingModel& ranking, CupTitleId currentCupTitleId);

 private:
  std::shared_ptr<CupTitleIdIconViewSwf> titleIcon_;
};

class RankingGloryModeCell : public AbstractRankingCell {
 public:
  explicit RankingGloryModeCell(PositiveCallback rankerSelected = nullptr);
  // Not called Update, so the inherited overloads stay visible inside the class.
  void UpdateRanking(bool isSelf, const RankingModel& ranking, GloryModeRankId currentGloryModeRankId);

 private:
  std::shared_ptr<GloryRankIconViewSwf> rankIcon_;
};

// With the time at which the ranker had his points.
class RankingCpCell : public AbstractRankingCell {
 public:
  explicit RankingCpCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const CpRankingModel& ranking);

 private:
  // Stands in the footer, not in the row itself.
  std::shared_ptr<DropshadowTextView> achieveTime_;
};

// It needs LinkageSWF::RANKING.
class RankingSkarvelCell : public AbstractRankingCell {
 public:
  explicit RankingSkarvelCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const RankingModel& ranking, int winCnt);

 private:
  // Moved at each Update, to stay behind a score of changing width.
  std::shared_ptr<MovieClip> unit_;
};

class RankingRoyalBattleCell : public AbstractRankingCell {
 public:
  explicit RankingRoyalBattleCell(PositiveCallback rankerSelected = nullptr);
  // The score shown is the rating, not the points in the row.
  void Update(bool isSelf, const RankingModel& ranking, int royalEloRating, std::optional<int> gameWinCount);
};

// It needs LinkageSWF::MISSION_PROGRESS.
class RankingMissionCell : public AbstractRankingCell {
 public:
  explicit RankingMissionCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const VsAllMissionRankingModel& ranking);

 private:
  // Takes the place of the score, and is aligned to the right edge of the base.
  std::shared_ptr<MissionProgressText> best_;
};

// It needs LinkageSWF::TOWER.
class RankingTowerCell : public AbstractRankingCell {
 public:
  explicit RankingTowerCell(PositiveCallback rankerSelected = nullptr);
  void Update(bool isSelf, const TowerRankingModel& ranking);

 private:
  // Follows the number of the cleared floor, and is moved whenever that changes.
  std::shared_ptr<MovieClip> unit_;
};

}  // namespace game
