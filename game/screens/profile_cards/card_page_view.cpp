/*
 * Lays out the page of the player's cards and turns taps and swipes into commands. SetUp comes
 * first, then either the Show methods fill the page or ShowClosed replaces it with a message;
 * FitIntoRoom comes last, as it depends on whether the news line is on. The news methods share
 * boxes_, likes_ and told_: Tell writes the line and records which news it shows, TakeTurns
 * alternates between the two, and a tap opens the one recorded.
 */
#include "game/screens/profile_cards/card_page_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_paging.h"

namespace game {
namespace {

constexpr const char *SHEET = "Safe/Sheet", *CONTENT = "Safe/Sheet/Content", *NEWS = "Safe/Sheet/News";
// The room the sheet leaves for the bars at its ends, and the height the news line takes from the
// content. With a top of 40 the upper margin is 116 + 40 = 156.
constexpr float NAVIGATION_BAR = 116, TAB_BAR = 179, NEWS_LINE = 92;

std::string InContent(std::string_view node) {
  return std::string(CONTENT) + "/" + std::string(node);
}

}  // namespace

void ProfileCardListView::SetUp(float top, int cards, const Commands& commands) {
  RectOf(NodeAt(Object(), SHEET)).Fill(0, TAB_BAR, 0, NAVIGATION_BAR + top);
  // Passes the step on, not a position; the controller adds it to its index and wraps around at
  // either end. The command is copied, as it is used after SetUp has returned.
  NodeAt<PageController>(Object(), InContent("Pages")).OnPageChanged = [turn = commands.turn](int x, int) { turn(x); };
  NodeAt(Object(), InContent("Turns")).SetActive(cards > 1);
  CanvasRect& page = RectOf(Page());
  // The scrolled content gets the size of the area around it, so that one card fills it.
  page.SetSize(RectOf(*page.Object().Parent()).Size());

  const auto onTap = [this](std::string_view button, const std::function<void()>& command) {
    NodeAt<UIShiftDownButton>(Object(), InContent(button)).Initialize([command](UIButton&) { command(); });
  };
  onTap("CardEditButton", commands.editCard);
  onTap("PanelEditButton", commands.editPanel);
  onTap("SkinShopButton", commands.openShop);
  onTap("LikeButton", commands.openLikes);
  NodeAt<Button>(Object(), InContent("MainButton")).onClick = commands.setMain;
  // Reads told_ at the moment of the tap, so it opens the news then on display even while the two
  // alternate.
  NodeAt<Button>(Object(), NEWS).onClick = [this, open = commands.openNews] { open(told_); };

  const SceneObject& dot = NodeAt(Object(), InContent("Dots/Dot"));
  // The template stays as the first child and the copies follow it: three cards make four
  // children, a single card adds none.
  for (int i = 0; i < cards && cards > 1; ++i) dot.Clone(dot.Parent()).SetActive(true);
}

SceneObject& ProfileCardListView::Page() const {
  return NodeAt<ScrollRect>(Object(), InContent("Pages")).content->Object();
}

void ProfileCardListView::ShowIndex(int index, bool isMain) {
  const auto dots = NodeAt(Object(), InContent("Dots")).Children();  // the first is their template
  // Starts behind the template, so card 0 lights child 1 and card 2 lights child 3.
  for (std::size_t i = 1; i < dots.size(); ++i) NodeAt(*dots[i], "On").SetActive(static_cast<int>(i) == index + 1);
  NodeAt(Object(), InContent("MainBadge")).SetActive(isMain);
  // The main card shows the badge, the others the button that makes them main.
  NodeAt(Object(), InContent("MainButton")).SetActive(!isMain);
}

void ProfileCardListView::ShowLikes(int count) {
  NodeAt<CanvasText>(Object(), InContent("LikeButton/Count")).text = NumberText(count);
}

void ProfileCardListView::ShowShopNews(bool hasNewGoods, bool hasNewSurplus) {
  NodeAt(Object(), InContent("SkinShopButton/New")).SetActive(hasNewGoods);
  NodeAt(Object(), InContent("SkinShopButton/Recycle")).SetActive(hasNewSurplus);
}

void ProfileCardListView::ShowNews(int boxes, int likes) {
  // Stored before Tell, which puts them into its text.
  boxes_ = boxes;
  likes_ = likes;
  const bool isAny = boxes > 0 || likes > 0;
  NodeAt(Object(), NEWS).SetActive(isAny);
  if (!isAny) return;
  Tell(boxes > 0 ? ProfileCardNews::BOX : ProfileCardNews::LIKE);
  // Alternating needs both kinds. With 2 boxes and no likes, the line about the boxes simply
  // stays.
  if (boxes > 0 && likes > 0) RunTask(TakeTurns());
}

void ProfileCardListView::FitIntoRoom() {
  CanvasRect& content = RectOf(NodeAt(Object(), CONTENT));
  const float line = NodeAt(Object(), NEWS).ActiveSelf() ? NEWS_LINE : 0;
  const float room = RectOf(NodeAt(Object(), SHEET)).Size().y - line;
  // With a sheet of 1000 and the news line, the room is 1000 - 92 = 908; content 1135 high is
  // scaled by 0.8. The limit of 1 keeps small content from being enlarged.
  const float scale = std::min(room / content.Size().y, 1.0f);
  // Shifted by half the news line, here -46, to centre the content in the room that is left.
  content.SetAnchoredPosition({0, -line / 2, 0});
  content.GetTransform().SetLocalScale({scale, scale, 1});
}

void ProfileCardListView::Tell(ProfileCardNews news) {
  // The single place that sets told_, which keeps the tap and the alternation in step with the
  // words shown.
  told_ = news;
  const bool isBox = news == ProfileCardNews::BOX;
  const SceneObject& words = NodeAt(Object(), std::string(NEWS) + "/Words");
  NodeAt(words, "Box").SetActive(isBox);
  NodeAt(words, "Like").SetActive(!isBox);
  NodeAt<CanvasText>(words, "Text").text =
      isBox ? "未開錠の宝箱があります" : "いいね!が" + NumberText(likes_) + "件ついています";
  // The likes already have their number in the sentence, so the separate count is for boxes.
  NodeAt<CanvasText>(words, "Count").text = isBox ? NumberText(boxes_) : "";
}

Task<> ProfileCardListView::TakeTurns() {
  constexpr float READING = 3, MOVING = 0.6f, GOING = 0.4f, COMING = 0.5f, WAY = 100;
  // The loop has no end of its own, so its callbacks hold a handle and test it in case the words
  // have been destroyed.
  const Handle<SceneObject> words = &NodeAt(Object(), std::string(NEWS) + "/Words");
  const auto fade = [words](float alpha) {
    if (words) words->GetComponent<CanvasGroup>()->alpha = alpha;
  };
  const auto move = [words](float x) {
    if (words) RectOf(*words).SetAnchoredPosition({x, 0, 0});
  };
  while (true) {
    co_await Delay(READING);
    // The fade takes 0.4 and the movement 0.6 seconds, so the words are invisible before they
    // stop. One turn lasts 3 + 0.6 + 0.5 = 4.1 seconds.
    co_await Routine2::Parallel(Tween::Create(0, WAY, MOVING, 0, Easing::easeOutQuad)->OnUpdate(move)->ToRoutine(),
                                Tween::Create(1, 0, GOING, 0, Easing::easeOutSine)->OnUpdate(fade)->ToRoutine());
    // Moved back and exchanged while alpha is 0, so neither the jump nor the change of text is
    // seen.
    move(0);
    Tell(told_ == ProfileCardNews::BOX ? ProfileCardNews::LIKE : ProfileCardNews::BOX);
    co_await Tween::Create(0, 1, COMING, 0, Easing::easeOutSine)->OnUpdate(fade)->ToRoutine();
  }
}

// Takes the place of the cards when their status isn't OK. Turning the news off also makes
// FitIntoRoom reserve no line for it.
void ProfileCardListView::ShowClosed(const std::string& message) {
  NodeAt(Object(), CONTENT).SetActive(false);
  NodeAt(Object(), NEWS).SetActive(false);
  NodeAt(Object(), std::string(SHEET) + "/Closed").SetActive(true);
  NodeAt<CanvasText>(Object(), std::string(SHEET) + "/Closed/Text").text = message;
}

}  // namespace game
