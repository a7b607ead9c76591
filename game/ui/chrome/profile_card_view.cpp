/*
 * Builds a profile card and its like button from templates in one asset bundle, each as a clone
 * under a given parent. Both Create coroutines go through CreateFitted, which loads and clones the
 * template and attaches FitToParent and the view. The card then gets its texts at once and its
 * character's picture after a second load. The button keeps its latest LikeDTO in like_, which the
 * tap handler reads to decide whether a tap is passed on.
 */
#include "game/ui/chrome/profile_card_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/base/crash_report.h"
#include "game/base/engine_utils.h"
#include "game/base/json_node_utils.h"
#include "game/definitions/cards/meta_card.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/widgets/canvas/template_parts.h"

namespace game {
namespace {

template <class View>
Task<Handle<View>> CreateFitted(std::string name, ObjectRef parent) {
  const AssetName asset{"profilecard/profilecard", std::move(name)};
  const auto load = AssetBundleLoader::Load(asset, true);
  Task<> loading = WaitFor(load);
  co_await loading;
  const auto original = load->HasError() ? nullptr : load->template GetAsset<SceneTemplate>();
  // The parent is tested after the wait, as it may have gone while the bundle loaded. A null
  // handle tells the caller that nothing was made.
  if (!original || !parent) co_return nullptr;
  SceneObject& copy = original->Object().Clone(parent.Get());
  EngineUtils::SetLayer(copy, parent->layer);
  copy.AddComponent<FitToParent>();
  copy.SetActive(true);
  co_return &copy.AddComponent<View>();
}

// The name must be listed with type T: the result is dereferenced without a test.
template <class T>
T& PartOf(const Component& view, const std::string& name) {
  return *view.Object().GetOrAddComponent<UIContainer>().GetObject<T>(name);
}

// One that the master lacks is left out.
MetaCard CharaOf(const UserModel& user) {
  const JsonNode& chara = user.ProfileCard["chara"];
  try {
    // The leader stands in both when the card names no "card_id" and when the lookup throws; the
    // second case is also logged.
    return chara.Has("card_id") ? MetaCardModel::FromMaster(JsonNode::Object({{"card_id", chara["card_id"]}}))
                                : user.LeaderCard;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return user.LeaderCard;
  }
}

}  // namespace

void FitToParent::OnLateUpdate() {
  const Vector2 own = RectOf(Object()).Size(), room = RectOf(*Object().Parent()).Size();
  // The smaller ratio wins, so both sides fit and the proportions stay: 200 x 100 in a room of 300
  // x 120 gives min(1.5, 1.2) = 1.2, thus 240 x 120. Worked out at each late update, it follows a
  // parent that changes size.
  GetTransform().SetLocalScale(Vector3::One() * std::min(room.x / own.x, room.y / own.y));
}

Task<> ProfileCardView::Create(UserModel user, ObjectRef parent) {
  Task<Handle<ProfileCardView>> creating = CreateFitted<ProfileCardView>("ProfileCard", parent);
  const Handle<ProfileCardView> view = co_await creating;
  if (!view) co_return;
  // The texts come before the picture's load, so they stay even if there is no character or its
  // texture fails.
  view->UpdateTexts(user);
  const MetaCard chara = CharaOf(user);
  if (!chara) co_return;
  view->Object().GetOrAddComponent<Animator>().SetInteger("Tribe", static_cast<int>(chara->Tribe));

  const auto load = AssetBundleUtils::LoadChara(chara->AssetId, "512", true);
  Task<> loading = WaitFor(load);
  co_await loading;
  const auto figure = load->HasError() ? nullptr : load->GetAsset<Texture>();
  // Tested a second time, because the card may have been destroyed during the second wait.
  if (!view || !figure) co_return;
  CanvasImage& image = PartOf<CanvasImage>(*view, "Chara");
  image.sprite = WholeSprite(figure);
  image.Object().SetActive(true);
}

void ProfileCardView::UpdateTexts(const UserModel& user) {
  const auto write = [this](const char* name, std::string words) {
    CanvasText& label = PartOf<CanvasText>(*this, name);
    // With rich text off, markup in a player's name or comment shows as plain characters.
    label.isRich = false;
    label.text = std::move(words);
  };
  const ClassMatchId best = user.LastHighestClassId;
  write("Name", user.Username);
  write("Rank", UserDisplayConverter::Rank(user));
  write("Wins", UserDisplayConverter::BattleWonCount(user));
  write("Class", best == ClassMatchId::UNKNOWN ? "－" : std::string(ClassMatchDefinition::GetClassName(best)));
  write("Comment", UserDisplayConverter::UserComment(user));
}

// --- the like button

LikeDTO ProfileCardLikeButtonView::LikeOf(const UserModel& user) {
  const JsonNode& card = user.ProfileCard;
  // A missing count reads as 0, but the third value is then false, so SetUp leaves the number
  // blank instead of showing 0.
  return {JsonNodeUtils::ToValue(card["like_cnt"], 0), JsonNodeUtils::ToValue(card["already_like"], false),
          card["like_cnt"] != nullptr};
}

Task<> ProfileCardLikeButtonView::Create(LikeDTO like, ObjectRef parent, Callback tapped) {
  Task<Handle<ProfileCardLikeButtonView>> creating = CreateFitted<ProfileCardLikeButtonView>("LikeButton", parent);
  const Handle<ProfileCardLikeButtonView> view = co_await creating;
  if (!view) co_return;
  view->SetUp(like);
  view->Object().GetOrAddComponent<Button>().onClick = [view, tapped = std::move(tapped)] {
    // Reads like_ at the time of the tap, not the value given to Create, so a like stored since
    // then by SetUp already counts.
    if (!view->like_.AlreadyLike) tapped(*view);
  };
}

void ProfileCardLikeButtonView::SetUp(const LikeDTO& like) {
  like_ = like;
  PartOf<CanvasText>(*this, "Count").text = like.IsShowLike ? NumberText(like.LikeCount) : "";
  Object().GetOrAddComponent<Animator>().SetBool("IsLiked", like.AlreadyLike);
}

void ProfileCardLikeButtonView::StartLikedAnimation() {
  // Goes through SetUp so that like_, the number and "IsLiked" are up to date before the trigger
  // fires.
  SetUp(like_.Like());
  Object().GetOrAddComponent<Animator>().SetTrigger("Liked");
}

}  // namespace game
