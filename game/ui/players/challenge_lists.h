// Challenges: groups of missions that earn a player's tag or rewards. Each has a title, below which its missions open.
// They need LinkageSWF::TAG_CHALLENGE.
//
//   class TitleCell : public AbstractChallengeTitleCell {
//    public:
//     explicit TitleCell(SelectCallback select) : AbstractChallengeTitleCell("PlayerTagTitle", true, select) {}
//    private:
//     std::shared_ptr<ChallengeMissionListView> CreateMissionList() override {
//       return MakeSoloChallengeMissionList(challenge_.Missions, challenge_.IsCleared, actions_);
//     }
//   };
//
// Whoever lists the titles opens and closes them, and puts each below the missions of the last:
// CELL_HEIGHT + MissionHeight() further down.
#pragma once

#include <functional>

#include "game/models/shared/shared_records.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapFontDisplay;
class TagThumbnailSwf;
class UIButtonSwf;
struct TagModel;
struct UserModel;

struct ChallengeActions {
  std::function<void(const MetaCard&)> card;  // the leaders above the missions
  std::function<void(const ImmutableRewardModel&)> reward;
};

// --- The rows below a title

class AbstractChallengeMissionCell : public AppDisplayObjectContainer {
 public:
  struct Room {
    float height;
    bool isCentred;
    float paddingAsFirst;  // above it, where the list begins with it
  };
  const Room CellRoom;

 protected:
  AbstractChallengeMissionCell(std::string_view symbol, const Room& room);
};

struct ChallengeMission {
  std::string text;
  std::int64_t count, total;                     // how far he is
  std::int64_t exp;                              // what it brings,
  std::optional<ImmutableRewardModel> reward{};  // unless it is this
  bool isComplete = false, isDark = false;       // a complete one has a mark
  int expIcon = 1;                               // a frame of its artwork

  ChallengeMission(const ChallengeModel& challenge, bool isCleared);  // dark once it is done, or all are
};

class ChallengeMissionCell : public AbstractChallengeMissionCell {
 public:
  ChallengeMissionCell(const ChallengeMission& mission,
                       const std::function<void(const ImmutableRewardModel&)>& rewardSelected);
};

// Above the missions of one player: his leader and name. Null: a partner is still to be found.
class IndividualMissionTitleCell : public AbstractChallengeMissionCell {
 public:
  IndividualMissionTitleCell(const UserModel* player, const std::function<void(const MetaCard&)>& cardSelected);
  void HidePlate();  // all but leader and name
};

// Above those of both.
class TeamMissionCell : public AbstractChallengeMissionCell {
 public:
  TeamMissionCell(const UserModel& owner, const UserModel* partner,
                  const std::function<void(const MetaCard&)>& cardSelected);
};

class ChallengeMissionListView : public AppDisplayObjectContainer {
 public:
  using Rows = std::vector<std::shared_ptr<AbstractChallengeMissionCell>>;
  explicit ChallengeMissionListView(const Rows& rows);
  float BGHeight() const { return height_; }

 private:
  float height_;
};

std::shared_ptr<ChallengeMissionListView> MakeSoloChallengeMissionList(const std::vector<ChallengeModel>& missions,
                                                                       bool isCleared, const ChallengeActions& actions);

// Of two players who belong together. Whoever has no missions has no place in the list either.
struct TagChallengeMissions {
  const std::vector<ChallengeModel>&own, &partner, &team;
};
std::shared_ptr<ChallengeMissionListView> MakeTagChallengeMissionList(const UserModel& owner, const UserModel* partner,
                                                                      const TagChallengeMissions& missions,
                                                                      bool isCleared, const ChallengeActions& actions);

// --- Titles

class AbstractChallengeTitleCell : public AppDisplayObjectContainer {
 public:
  using SelectCallback = std::function<void(AbstractChallengeTitleCell& cell, bool isLongTouch)>;
  static constexpr float CELL_HEIGHT = 110;

  bool IsOpen() const { return list_ != nullptr; }  // one without missions never is
  float MissionHeight() const;
  virtual void Open();
  virtual void Close();
  void Destroy() override;

 protected:
  AbstractChallengeTitleCell(std::string_view symbol, bool enabledLongTouch, SelectCallback selected);
  virtual std::shared_ptr<ChallengeMissionListView> CreateMissionList() = 0;  // null: there are none
  void Update(bool isComplete);                                               // an open list is built anew
  void UpdateNormalColor(const Color& color);

 private:
  std::shared_ptr<MovieClip> arrow_, check_;
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<ChallengeMissionListView> list_;
};

// What a title shows of a player's tag that grows with the challenge. It lies on the title's clip, which has "Exp" and
// "gauge_mc".
class PlayerTagChallengeTitleView : public AppDisplayObjectContainer {
 public:
  explicit PlayerTagChallengeTitleView(DisplayObjectContainer& title);
  // `needExp` is what the next reward takes, if it takes less than all; it is marked on the gauge. 0: nothing is.
  void Update(const TagModel& tag, std::int64_t exp, std::int64_t totalExp, std::int64_t needExp);

 private:
  std::shared_ptr<TagThumbnailSwf> thumbnail_;
  std::shared_ptr<TextField> name_;
  std::shared_ptr<BitmapFontDisplay> progress_;
  std::shared_ptr<MovieClip> gauge_, needExp_;
  float gaugeWidth_;
};

}  // namespace game
