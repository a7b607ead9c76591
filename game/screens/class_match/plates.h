// The large plates that show how the player stands in a season: in its classes, and in the glory mode. They need
// LinkageSWF::SEASONMATCH_INFO_PLATE and COMMON_SEASONMATCH_PLATE_M.
#pragma once

#include <functional>

#include "game/models/modes/class_match.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/view.h"

namespace game {

struct ClassMatchPlateBaseDTO {
  std::string ClassName;
  ClassMatchSeason Season;
  game::DeckTypeWinCount DeckTypeWinCount;
  int ContinuousWinCount;
  bool IsTotalization;
};

struct GloryModePlateDTO {
  static constexpr int ICON_UNLOCK_POINT = 800;  // who has never had them sees the lowest rank's icon

  ClassMatchPlateBaseDTO BaseDto;
  std::optional<GloryModeProgress> Progress;
  GloryModePoint Point;
  int Ranking;
  bool IsJoined;
  GloryModeRankId ReachedRankId;

  GloryModePlateDTO(const ClassMatchStatusModel& status, const GloryModeInfo& glory, bool isTotalization);
  explicit GloryModePlateDTO(const GloryModeReportDetail& report);

  bool IsLockedIcon() const { return Point.HighestPoint.value_or(0) < ICON_UNLOCK_POINT; }
  GloryModeRankId RankId() const { return IsLockedIcon() ? GloryModeRankId::R_1001 : ReachedRankId; }
};

class ClassMatchInfoPlateViewBase : public AppDisplayObjectContainer {
 protected:
  using Align = BitmapFontDisplay::Align;

  ClassMatchInfoPlateViewBase(std::string_view symbol, const ClassMatchPlateBaseDTO& plate);
  std::shared_ptr<MovieClip> Part(std::string_view name) const { return AsMovieClip(Asset(), name); }
  std::shared_ptr<BitmapFontDisplay> AddNumber(DisplayObjectContainer& place, NumberStyle style, float size,
                                               std::string_view text, Align align = Align::LEFT);
  void AddRankingButton(std::function<void()> rankingCallback);  // hidden without one

 private:
  void AddTerm(const ClassMatchPlateBaseDTO& plate);
};

// Points and the way to the next class, the games of a promotion, or the place in the top class.
class ClassMatchInfoPlateView : public ClassMatchInfoPlateViewBase {
 public:
  ClassMatchInfoPlateView(const ClassMatchStatusModel& status, bool isTotalization,
                          std::function<void()> rankingCallback);

 private:
  struct Colors;
  void AddHighestClass(const ClassMatchStatusModel& status, const Colors& colors);
  void AddPoints(const ClassMatchStatusModel& status, const Colors& colors);
  void AddWayToNextClass(const ClassMatchStatusModel& status, const Colors& colors);
  void AddPromotion(const PromotionBattleModel& promotion, const Colors& colors);
  void AddRanking(const ClassMatchStatusModel& status, const Colors& colors);
};

class GloryModeInfoPlateView : public ClassMatchInfoPlateViewBase {
 public:
  GloryModeInfoPlateView(const GloryModePlateDTO& plate, std::function<void()> rankingCallback);
  void Update(const GloryModePlateDTO& plate);  // after a challenge was paid

 private:
  void AddIcon(const GloryModePlateDTO& plate);
  void ShowMarks(std::string_view kind, int total, int count, float restAlpha);

  std::shared_ptr<BitmapFontDisplay> ranking_, point_, stake_, highest_;
  std::shared_ptr<MovieClip> stakeBrackets_;
};

}  // namespace game
