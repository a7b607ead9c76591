// Alerts of every build, one above the other: closing one shows the next. "--set alert=N" shows that one alone.
#include "game/base/engine_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/models/decks/deck_rule.h"
#include "game/models/growth/power_up.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
using namespace game::AlertsFactory;

void ShowRules() {
  DeckRuleModel rule;
  rule.DeckKind = DeckKind::NORMAL;
  rule.DeckCost = 180;
  rule.IsIkusaRule = rule.IsSkarvelRule = true;
  CreateBattleRule(rule, true, "");
}

std::shared_ptr<IReward> SampleGold() {
  const auto gold = std::make_shared<IReward>();
  gold->Amount = 3000, gold->DetailName = "3,000ゴールド";
  return gold;
}

void ShowGift() {
  ImmutableGiftModel gift(ImmutableRewardModel(SampleGold(), RewardType::GOLD));
  gift.Title = "冬祭りの贈り物です。";
  gift.ReceiveTime = 1798254000000, gift.ExpireTime = 1800846000000;
  Forget(GiftAlert::CreateAsync(std::move(gift), nullptr));
}

GachaPickUp SamplePickUp() {
  const auto card = std::make_shared<MetaCardModel>();
  card->Id = card->AssetId = "c13";
  card->Name_JP = "灯の巫女";
  return {card};
}

void Build() {
  SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>());
  const std::vector<std::function<void()>> alerts{
      ShowRules,
      [] { CreateClearCache(false, nullptr); },
      [] { CreateMaxBoxSlot(300, 120, 300); },
      [] { CreateInputUsernameAndTerms(nullptr).SetInputText("アルマ"); },
      [] { TembrilSetBirthdayAlert(1990, 0, nullptr, nullptr); },
      [] { CreateCardBankSaleInput("灯の巫女", 5, 1200, 30, nullptr); },
      [] { CreateStarPieceInfoCanvas(120, 35); },
      [] { CreateGachaBagUpAlert(1, 3, 6, true); },
      [] { CreateDeckImageAlert("trial_god"); },
      [] {
        PowerUpAlertFactory::CreateCantPowerUpUseless(
            {DisableUselessReason::LV_MAX, DisableUselessReason::SKILL_LV_MAX});
      },
      ShowGift,
      [] { Forget(CreateConfirmPremiumGacha(50, "", SamplePickUp(), nullptr)); },
  };
  const std::string only = Setting("alert", "");
  for (std::size_t i = 0; i < alerts.size(); ++i)
    if (only.empty() || only == std::to_string(i)) alerts[i]();
  SceneObjectUtils::AddDestroyTrigger(SceneObject::Create("Alerts"), [] {
    while (CanvasAlert::IsActive()) CanvasAlert::Hide();
  });
}

const Page ALERTS{"alerts", "アラート", [] {
                    BuildWithArtwork({LinkageSWF::MAIN_PIECE, LinkageSWF::MAIN_ASSETS, LinkageSWF::COMMON_ICON}, Build);
                  }};

}  // namespace
}  // namespace gallery
