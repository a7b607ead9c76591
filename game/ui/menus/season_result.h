// Announces the result of a season over the whole screen: its parts zoom in one after the other, with a flash, a sound
// and particles. A tap closes it, or else its time does.
//
// A mode tells which parts come, and when; the rest is the same for all:
//
//   Flows::Register<SeasonResultFlow<SeasonOf::CUP>>([](const auto& flow) {
//     const CupResultModel result(flow.result);
//     const auto build = [result](SeasonResultSheet& sheet) {
//       sheet.SetArt(LinkageSWF::CUP, "CupResultDisplay");
//       sheet.Part("title_mc", SheetEntrance::TITLE);
//       sheet.Part("cupTitleDetail_mc", SheetEntrance::FIGURE);
//       sheet.Number(NumberStyle::GOLD164, NumberText(result.Ranking) + "R", 0, 1133);
//     };
//     AnnounceSeasonResult({LinkageSWF::CUP}, build, flow.done);
//   });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/numbers/number_style.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BackgroundView;

// What the result messages leave to the features, each with its part of the list. One that announces nothing calls
// `done` at once. The messages of the mode are told afterwards in any case.
enum class SeasonOf { CLASS_MATCH, GLORY_MODE, ROYAL_BATTLE, CUP, SKARVEL_QUALIFYING, SKARVEL };
template <SeasonOf MODE>
struct SeasonResultFlow {
  JsonNode result;
  std::function<void()> done;
};

// The player has reached the glory mode. False: that is no news to him, and its messages are told like any others.
struct GloryModeUnlockFlow {
  std::function<void(bool isAnnounced)> done;
};

// After `delay` a part fades in. One that zooms begins at `scale` times its size.
struct SheetEntrance {
  float delay, fade;
  float scale = 1, zoom = 0;
  std::string_view transition = "linear";
  std::function<void()> arrived = nullptr;  // when it has its size

  static const SheetEntrance TITLE, SUBTITLE, FIGURE, NUMBER;
};

class SeasonResultSheet : public AppDisplayObjectContainer {
 public:
  float EffectDelay = 0.9f;  // the particles come with the figure
  float Seconds = 5;         // until it closes by itself

  // --- Building. Heights are those of the 1536 high design sheet; every part stands in the middle, and is made smaller
  // where it is too wide.
  std::shared_ptr<MovieClip> SetArt(const LinkageSWF::Entry& artwork, std::string_view symbol);
  std::shared_ptr<MovieClip> Part(std::string_view name, const SheetEntrance& entrance);  // at its height in the art
  void Place(std::shared_ptr<DisplayObject> part, const SheetEntrance& entrance, std::optional<float> designY = {});
  // A size of 0 is that of the style.
  std::shared_ptr<DisplayObject> Number(NumberStyle style, std::string_view text, float size, float designY,
                                        const SheetEntrance& entrance = SheetEntrance::NUMBER);
  void ShowsAfter(Task<> loading) { needed_.push_back(std::move(loading)); }  // a failure counts as an end, too

  // --- For the screen around it
  Task<> Ready();
  Task<> Show();  // ends when it is closed
  void Destroy() override;

 private:
  struct Entering {
    std::shared_ptr<DisplayObject> part;
    SheetEntrance entrance;
  };
  void Enter(const Entering& entering);
  void PlayEffect();

  std::vector<Entering> parts_;
  std::vector<Task<>> needed_;
  std::shared_ptr<BackgroundView> light_;
  ObjectRef effect_;
};

// Loads the artwork, and calls `done` once the sheet is closed, or at once if it cannot be shown. Not when the main
// scene ends before.
void AnnounceSeasonResult(std::vector<LinkageSWF::Entry> artwork, std::function<void(SeasonResultSheet&)> build,
                          std::function<void()> done);

}  // namespace game
