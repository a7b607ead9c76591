/*
 * Makes the views of a profile card, of one part of it and of its like button, each cloned from a
 * template and scaled to its parent by CreateFitted. A card's data passes through UpdateCard to
 * pictures that load by themselves, while OnUpdate waits for IsSettled and then reveals the
 * content. While the figure is held, isCharaHeld_ keeps updates from moving it. The like button
 * keeps its last LikeDTO to restore itself, and a waiting flag that refuses taps until Open is
 * called.
 */
#include "game/ui/profile_cards/profile_card_view.h"

#include <algorithm>
#include <array>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/scene_objects.h"
#include "game/models/profile/profile_card.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/services/data/profile_card_master.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/thumbnails/thumbnail_texture.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/input/pinch_zoom.h"

namespace game {
namespace {

constexpr float TAG_SMALLEST = 15, TAG_LARGEST = 38;

// The pictures of a card, each by the node that shows it.
constexpr std::array PICTURES = {"BaseBg", "Base", "Window/Chara", "Profile/Panel", "Name/Plate", "Frame"};

// Scales its node so that it just fits into the parent.
struct FitToParent : Component {
  BundleReference bundle;  // a name's titles are copied from what it depends on, at any time

  void OnLateUpdate() override {
    const Vector2 own = RectOf(Object()).Size(), room = RectOf(*Object().Parent()).Size();
    // The smaller ratio wins, so nothing sticks out: 800 x 400 in a room of 400 x 300 gives 0.5
    // and 0.75, and the scale is 0.5. Doing this on every late update lets the node follow a
    // parent that changes its size.
    GetTransform().SetLocalScale(Vector3::One() * std::min(room.x / own.x, room.y / own.y));
  }
};

// Loads the template, clones it under the parent, centres it there and adds the view as a
// component. The result is null when the load fails or the parent is gone.
template <class View>
Task<Handle<View>> CreateFitted(std::string name, ObjectRef parent) {
  // Held before the load begins and then moved into FitToParent, so the hold lasts without a gap
  // for as long as the copy does.
  BundleReference bundle = AssetBundleManager::Hold("profilecard/profilecard");
  const auto load = AssetBundleLoader::Load({"profilecard/profilecard", std::move(name)}, true);
  co_await load;
  const auto original = load->HasError() ? nullptr : load->template GetAsset<SceneTemplate>();
  // The parent is tested after the wait, because it can disappear while the template loads.
  if (!original || !parent) co_return nullptr;
  SceneObject& copy = original->Object().Clone(parent.Get());
  EngineUtils::SetLayer(copy, parent->layer);
  CanvasRect& rect = RectOf(copy);
  rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect.SetAnchoredPosition({});
  copy.AddComponent<FitToParent>().bundle = std::move(bundle);
  copy.SetActive(true);
  co_return &copy.AddComponent<View>();
}

AssetName NameOf(const ProfileCardSkinAssetDTO& asset) {
  return {asset.Bundle, asset.Asset};
}

std::optional<AssetName> PictureOf(ProfileCardSkinCategory category, const std::optional<SkinDTO>& skin) {
  return skin ? std::optional(NameOf(ProfileCardSkinAssetDTO::WithSkin(category, *skin))) : std::nullopt;
}

void Write(const SceneObject& root, const std::string& path, std::string words) {
  CanvasText& text = NodeAt<CanvasText>(root, path);
  text.isRich = false;
  text.text = std::move(words);
}

}  // namespace

// --- the card

Task<Handle<ProfileCardView>> ProfileCardView::Create(ObjectRef parent) {
  const Handle<ProfileCardView> view = co_await CreateFitted<ProfileCardView>("ProfileCard", parent);
  // A new card starts with its indicator on. It stays so until a card is given, since IsSettled is
  // false without one.
  if (view) view->SetWhole(false);
  co_return view;
}

ProfileCardDTO ProfileCardView::LookOf(const ProfileCard& card, const UserModel& owner) {
  return ProfileCardDTO::Of(card, owner, ProfileCardModelGenerator::Instance());
}

// The owner is taken by value because he is read again after the wait, when a caller's object
// might be gone.
Task<> ProfileCardView::Draw(UserModel owner, ObjectRef parent) {
  if (!owner.ProfileCard) co_return;
  const Handle<ProfileCardView> view = co_await Create(parent);
  if (view) view->ShowCard(LookOf(*owner.ProfileCard, owner));
  // The handle is tested again on each frame, so the wait also ends when the view disappears
  // before its pictures are settled.
  while (view && !view->IsSettled()) {
    co_await NextFrame();
  }
}

ThumbnailTexture& ProfileCardView::Picture(const std::string& node) const {
  return NodeAt<ThumbnailTexture>(Object(), "Content/" + node);
}

void ProfileCardView::Show(const std::string& node, const std::optional<AssetName>& picture) const {
  ThumbnailTexture& shown = Picture(node);
  shown.HasOwnSize = false;
  shown.KeepsLast = true;
  shown.Load(picture);
}

// Hides by alpha and leaves "Content" active. OnUpdate reads the same alpha to learn whether the
// card is still hidden, so nothing else should set it to 0.
void ProfileCardView::SetWhole(bool isWhole) const {
  NodeAt<CanvasGroup>(Object(), "Content").alpha = isWhole ? 1 : 0;
  NodeAt(Object(), "Indicator").SetActive(!isWhole);
}

// Pictures that are settled at once leave the card visible without a hidden phase; otherwise
// OnUpdate reveals it later.
void ProfileCardView::ShowCard(const ProfileCardDTO& card) {
  UpdateCard(card);
  SetWhole(IsSettled());
}

// Leaves the visibility alone, so a card that is already shown stays on screen while its parts
// change.
void ProfileCardView::UpdateCard(const ProfileCardDTO& card) {
  using enum ProfileCardSkinCategory;
  hasCard_ = true;
  std::optional<AssetName> rim, figure;
  if (card.Base) rim = NameOf(ProfileCardSkinAssetDTO::BaseBg(card.Base->Grade, card.Base->GradePart.BgImage));
  // The id names both bundle and asset: "x1" gives "chara/main/x1" and "x1". Without an id the
  // figure stays unset and no bundle name is made up from the bare folder.
  if (!card.Chara.AssetId.empty()) figure = AssetName{"chara/main/" + card.Chara.AssetId, card.Chara.AssetId};
  Show("BaseBg", rim);
  Show("Base", PictureOf(BASE, card.Base));
  Show("Window/Chara", figure);
  Show("Profile/Panel", PictureOf(PROFILE, card.Profile));
  Show("Name/Plate", PictureOf(NAME, card.Name));
  Show("Frame", PictureOf(FRAME, card.Frame));
  ShowParticle(card.Base ? card.Base->GradePart.Particle : "");
  // Placing the figure during a drag would pull it away from the finger.
  if (!isCharaHeld_) PlaceChara(card.Chara);
  UsernameStatusView& name = NodeAt<UsernameStatusView>(Object(), "Content/Name/UserNameStatus");
  name.UpdateStatus(card.NamePlate);
  if (card.Name) name.SetNameColor(Color::FromHex(card.Name->Color()));
  ShowFacts(card);
}

// The art has a hidden node for each effect, by its name.
void ProfileCardView::ShowParticle(const std::string& name) {
  // The same name returns early, so a running effect is not switched off and on again when other
  // parts of the card change.
  if (name == particle_) return;
  const auto show = [this](const std::string& particle, bool isShown) {
    // An empty name means no effect, and a name without a node is passed over.
    SceneObject* node = particle.empty() ? nullptr : Object().Find("Content/Window/Particles/" + particle);
    if (node) node->SetActive(isShown);
  };
  show(particle_, false);
  show(particle_ = name, true);
}

// The figure and the content of the gesture area get the same place and scale, so the next drag or
// pinch starts from where the figure stands.
void ProfileCardView::PlaceChara(const CharaDTO& chara) const {
  const auto place = [&chara](SceneObject& node) {
    RectOf(node).SetAnchoredPosition({chara.X, chara.Y, 0});
    node.transform.SetLocalScale({chara.Size, chara.Size, 1});
  };
  place(NodeAt(Object(), "Content/Window/Chara"));
  place(NodeAt(Object(), "Content/Gestures/Content"));
}

// The art has a hidden node for each fact, by its name.
void ProfileCardView::ShowFacts(const ProfileCardDTO& card) const {
  const SceneObject& facts = NodeAt(Object(), "Content/Profile/Facts");
  // All facts are hidden first, since this card may list fewer of them than the one before.
  for (SceneObject* fact : facts.Children()) fact->SetActive(false);
  for (const PanelItemDTO& item : card.PanelItems) {
    // The key's name in lower case is the node's name, so TAG looks for "tag". A key without a
    // node is skipped.
    SceneObject* fact = facts.Find(ToLower(EnumName(item.Key)));
    if (!fact) continue;
    fact->SetActive(true);
    if (card.Profile) {
      const auto plate = [&](const char* node, const ProfileCardSkinAssetDTO& asset) {
        ThumbnailTexture& picture = NodeAt<ThumbnailTexture>(*fact, node);
        picture.HasOwnSize = false;
        picture.KeepsLast = true;
        picture.Load(NameOf(asset));
      };
      plate("TitlePlate", ProfileCardSkinAssetDTO::ProfileTitleBg(card.Profile->ItemId));
      // The tag fact shows two labels instead of a text, so it gets only the title plate.
      if (item.Key != ProfileCardPanelItemKey::TAG)
        plate("TextPlate", ProfileCardSkinAssetDTO::ProfileTextBg(card.Profile->ItemId));
    }
    if (item.Key == ProfileCardPanelItemKey::TAG) {
      NodeAt<TagLabel>(*fact, "Tag1").UpdateTag(item.GetTagAt(0), TAG_SMALLEST, TAG_LARGEST);
      NodeAt<TagLabel>(*fact, "Tag2").UpdateTag(item.GetTagAt(1), TAG_SMALLEST, TAG_LARGEST);
      continue;
    }
    // A ranking takes precedence over the description, and only a ranking comes with the "At"
    // text.
    Write(*fact, "Text", item.Ranking.empty() ? item.Description : item.Ranking);
    if (card.Profile) NodeAt<CanvasText>(*fact, "Text").color = Color::FromHex(card.Profile->Color());
    if (!item.Ranking.empty()) Write(*fact, "At", item.At);
  }
}

// Without hasCard_ a view that has not been given a card could count as settled and be revealed
// empty.
bool ProfileCardView::IsSettled() const {
  return hasCard_ && std::ranges::all_of(PICTURES, [this](const char* node) { return Picture(node).IsSettled(); });
}

void ProfileCardView::OnUpdate() {
  // The alpha is tested first, so the look at every picture is spared once the card is visible.
  if (NodeAt<CanvasGroup>(Object(), "Content").alpha == 0 && IsSettled()) SetWhole(true);
}

void ProfileCardView::SetButtonCallback(std::function<void()> tapped) {
  NodeAt<Button>(Object(), "Content/Button").onClick = std::move(tapped);
}

void ProfileCardView::LetCharaBeMoved(std::function<void()> began,
                                      std::function<void(Vector2 position, float size)> moved) {
  auto& scroll = NodeAt<ScrollRectForPinchZoom>(Object(), "Content/Gestures");
  scroll.isElastic = scroll.inertia = false;  // it stays where the finger leaves it
  scroll.onBeginMove = [this, began = std::move(began)] {
    isCharaHeld_ = true;
    began();
  };
  scroll.onEndMove = [this, moved = std::move(moved)](Vector2 position, float size) {
    // Cleared before the callback runs, so that an UpdateCard made from within it places the
    // figure again.
    isCharaHeld_ = false;
    // The limited position is only reported here. The figure takes it when a card that carries it
    // is passed to UpdateCard.
    moved(InSight(position, size), size);
  };
}

// A strip of the figure's body, which is the inner half of its picture, stays between the panel and the name: there it
// can be taken hold of again.
Vector2 ProfileCardView::InSight(Vector2 position, float size) const {
  constexpr float STRIP = 100;
  const auto rect = [this](const char* node) -> const CanvasRect& { return RectOf(NodeAt(Object(), node)); };
  const CanvasRect &window = rect("Content/Window"), &figure = rect("Content/Window/Chara"),
                   &panel = rect("Content/Profile"), &name = rect("Content/Name");
  const Vector2 half = window.Size() * 0.5f, middle = {window.AnchoredPosition().x, window.AnchoredPosition().y};
  // Both edges are measured from the middle of the window, like half, so that they can be compared
  // with it.
  const float panelLeft = panel.AnchoredPosition().x - panel.Size().x / 2 - middle.x,
              nameTop = name.AnchoredPosition().y + name.Size().y / 2 - middle.y;
  // Turns the anchor into an offset from the window's middle: an anchor of 0.5 gives 0, and an
  // anchor of 0 gives minus half the window.
  const Vector2 anchor = {(2 * figure.anchorMin.x - 1) * half.x, (2 * figure.anchorMin.y - 1) * half.y};
  // A quarter of the scaled picture is half the width of the body. A picture 1000 wide at size 1
  // gives 250 - 100 = 150, and one 300 wide gives 0 instead of -25.
  const float reach = std::max(figure.Size().x * size / 4 - STRIP, 0.0f);
  // With half.x 500, reach 150, panelLeft 100 and no anchor offset, x stays between -650 and 250.
  // At -650 the body ends at -400, which is 100 inside the window's left edge. std::clamp needs
  // the lower bound not to exceed the upper, so the panel's left edge and the name's top must lie
  // within the window.
  return {std::clamp(position.x, -half.x - reach - anchor.x, panelLeft + reach - anchor.x),
          std::clamp(position.y, nameTop - reach - anchor.y, half.y + reach - anchor.y)};
}

void ProfileCardView::SetCharaMovable(bool isMovable) {
  // A switch in the middle of a drag must not leave the flag set, or UpdateCard would go on
  // skipping PlaceChara.
  isCharaHeld_ = false;
  NodeAt(Object(), "Content/Gestures").SetActive(isMovable);
}

// --- one part

Task<Handle<ProfileCardSkinPartsView>> ProfileCardSkinPartsView::Create(ObjectRef parent) {
  return CreateFitted<ProfileCardSkinPartsView>("ProfileCardSkinParts", parent);
}

void ProfileCardSkinPartsView::UpdateSkin(ProfileCardSkinCategory category, const SkinDTO& skin) {
  // Goes through all categories, because a part shown by an earlier call has to be switched off.
  for (const ProfileCardSkinCategory each : ProfileCardDefinition::AllSkinCategories) {
    SceneObject& part = NodeAt(Object(), EnumName(each));
    part.SetActive(each == category);
    if (each != category) continue;
    ThumbnailTexture& picture = part.GetOrAddComponent<ThumbnailTexture>();
    picture.HasOwnSize = false;
    picture.Load(NameOf(ProfileCardSkinAssetDTO::WithSkin(category, skin)));
  }
}

void ProfileCardSkinPartsView::UpdateChara(const std::string& assetId) {
  ThumbnailTexture& picture = NodeAt<ThumbnailTexture>(Object(), "CHARA");
  picture.Object().SetActive(true);
  picture.HasOwnSize = false;
  picture.Load(AssetName{"chara/main/" + assetId, assetId});
}

// --- the like button

Task<> ProfileCardLikeButtonView::Create(LikeDTO like, ObjectRef parent, Callback tapped) {
  const Handle<ProfileCardLikeButtonView> view = co_await CreateFitted<ProfileCardLikeButtonView>("LikeButton", parent);
  if (!view) co_return;
  view->SetUp(like);
  view->SetCallback(std::move(tapped));
}

// An owner without a card gets the values of a default ProfileCardLike.
LikeDTO ProfileCardLikeButtonView::LikeOf(const UserModel& user) {
  const ProfileCardLike like = user.ProfileCard ? user.ProfileCard->Like : ProfileCardLike{};
  return {like.LikeCount, like.AlreadyLike, like.LikeEnabled};
}

void ProfileCardLikeButtonView::SetCallback(Callback tapped) {
  Object().GetOrAddComponent<Button>().onClick = [this, tapped = std::move(tapped)] {
    // The exchange stands last, so a tap refused for another reason does not set the flag. Once
    // set, it turns further taps away until Open clears it.
    if (!like_ || like_->AlreadyLike || std::exchange(isWaiting_, true)) return;
    tapped(*this);
  };
}

void ProfileCardLikeButtonView::SetUp(const LikeDTO& like) {
  like_ = like;
  ShowCount();
  Object().GetOrAddComponent<Animator>().SetBool("IsLiked", like.AlreadyLike);
  Object().GetOrAddComponent<Button>().interactable = !like.AlreadyLike;
}

void ProfileCardLikeButtonView::OnEnable() {
  // SetUp assigns to like_ from a reference, so it gets a copy and not a reference into like_
  // itself.
  if (like_) SetUp(LikeDTO(*like_));
}

void ProfileCardLikeButtonView::ShowCount() const {
  NodeAt<CanvasText>(Object(), "Count").text = like_ && like_->IsShowLike ? NumberText(like_->LikeCount) : "";
}

void ProfileCardLikeButtonView::OnAnimatorEvent(const std::string& message) {
  // StartLikedAnimation has already raised the stored number; the text follows only at this event
  // of the animation.
  if (message == "counted") ShowCount();
}

void ProfileCardLikeButtonView::StartLikedAnimation() {
  // Needs an earlier SetUp, as value() throws when there is no like yet. The old number stays on
  // screen for now, because ShowCount is not called here.
  like_ = like_.value().Like();
  Object().GetOrAddComponent<Button>().interactable = false;
  Object().GetOrAddComponent<Animator>().SetTrigger("Liked");
}

}  // namespace game
