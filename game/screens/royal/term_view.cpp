/*
 * Stacks the contents of the royal battle's top for the moment `now`: the standing, the stock
 * challenge while battles are held, and a footer. The height of what is already placed decides
 * where the next part goes, so the parts have to be added from top to bottom. The schedule picks
 * the footer's artwork, and the mode matters to it during battles alone. Taps go to the given
 * actions, and the owner calls UpdateChallenge after an exchange.
 */
#include "game/screens/royal/term_view.h"

#include "game/models/modes/royal_battle.h"
#include "game/screens/royal/detail_view.h"
#include "game/screens/royal/stock_challenge_views.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/stock_challenges.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/selection/element_corrections.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {
namespace {

using ChromeParts::Place;

// The term goes before the mode: a RESULT term with BO1 still gets "FooterResult". In a battle
// term, a mode that is neither BO1 nor BO3 gets "FooterNoGame".
std::string_view FooterOf(BattleScheduleTerm term, RoyalBattleGameMode mode) {
  using enum BattleScheduleTerm;
  if (term == TOTALIZATION) return "FooterTotalization";
  if (term != BATTLE) return "FooterResult";
  return mode == RoyalBattleGameMode::BO1   ? "FooterBO1"
         : mode == RoyalBattleGameMode::BO3 ? "FooterBO3"
                                            : "FooterNoGame";
}

bool HasNewMedalCards(const RoyalBattleInfoModel& info) {
  // Without a medal status there are no times to compare, which counts as nothing new.
  if (!info.RoyalMedalStatus) return false;
  const auto& times = info.RoyalMedalStatus->CardLatestTimes;
  return ShopStatusCache::IsNewRoyalMedalCard({times.begin(), times.end()});
}

}  // namespace

RoyalBattleTermView::RoyalBattleTermView(const RoyalBattleInfoModel& info, double now,
                                         const StockChallengeUseCase& challenges,
                                         const RoyalBattleTermActions& actions) {
  AddAsset();
  const auto detail = std::make_shared<RoyalBattleDetailView>(info, now, false, actions.ranking);
  Place(*Asset(), AddDestroyableItem(detail), 7);
  const BattleScheduleModel* term = info.ScheduleList.GetNow(now, true);
  // Were the standing 900 high, the footer would lie at 930 outside battles and at 900 in them.
  // With a challenge block 200 high, the block starts at 890, ends at 1090, and the footer follows
  // at 1105.
  float top = Asset()->height() + 30;
  if (term && term->Term == BattleScheduleTerm::BATTLE) {
    top = Asset()->height();
    if (const auto& stock = info.StockChallenge) {
      challenge_ = std::make_shared<RoyalBattleTopChallengeView>(stock->StockCount, stock->EmptyStatus,
                                                                 actions.challengeList, actions.changeChallenge);
      Place(*Asset(), AddDestroyableItem(challenge_), 0, top - 10);
      UpdateChallenge(challenges);
      top = Asset()->height() + 15;
    }
  }
  AddFooter(info, now, top, actions);
}

void RoyalBattleTermView::UpdateChallenge(const StockChallengeUseCase& challenges) {
  // There is no block outside battles or when the term has no stock challenge; the call then does
  // nothing.
  if (challenge_) challenge_->Update(challenges.FirstChallenge(), challenges.IsChangeable());
}

void RoyalBattleTermView::AddFooter(const RoyalBattleInfoModel& info, double now, float top,
                                    const RoyalBattleTermActions& actions) {
  const BattleScheduleModel* term = info.ScheduleList.GetNow(now, true);
  const RoyalBattleGameMode mode = info.CurrentGameMode(now);
  const auto footer =
      Place(*Asset(),
            BattleClip(FooterOf(term ? term->Term : BattleScheduleTerm::RESULT, mode), LinkageSWF::ROYAL_BATTLE_DETAIL),
            0, top);
  const auto medal = footer->GetMovieClip("medal_btn");
  AddDestroyableItem(ChromeParts::ButtonOn(*medal, actions.medalShop));
  AddDestroyableItem(ChromeParts::ButtonOn(*footer->GetMovieClip("report_btn"), actions.report));
  if (HasNewMedalCards(info)) {
    // Measured before the mark is added, which could widen the button. For a button of 200 and a
    // mark of 60 the mark starts at 130 and ends 10 before the edge.
    const float width = medal->width();
    const auto mark = AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::NORMAL));
    Place(*medal, mark, width - mark->width() - 10, 5 - mark->height() / 2);
  }
  // Past this point the footer is that of BO1 or BO3, where the corrections have their place.
  if (!term || term->Term != BattleScheduleTerm::BATTLE || mode == RoyalBattleGameMode::NONE ||
      info.ElementCorrections.empty())
    return;
  const auto place = footer->GetMovieClip("element_correction_base");
  place->AddChild(AddDestroyableItem(std::make_shared<RoyalBattleElementCorrectionView>(info.ElementCorrections)));
}

}  // namespace game
