#include "game/ui/widgets/icons/icon_factory.h"

#include "game/services/assets/linkage_swf.h"

namespace game::IconFactory {
namespace {

std::shared_ptr<MovieClip> Create(std::string_view symbol, const LinkageSWF::Entry& artwork = LinkageSWF::COMMON_ICON) {
  return LinkageSWF::CreateMovieClip(artwork, symbol);
}

std::shared_ptr<MovieClip> Stopped(std::shared_ptr<MovieClip> clip) {
  if (clip) clip->StopAll();
  return clip;
}

}  // namespace

std::shared_ptr<MovieClip> Lock() {
  return Create("Icon_Lock");
}

std::shared_ptr<MovieClip> Star(RarityStarStyle style) {
  return Create(style == RarityStarStyle::EMBOSS ? "Icon_Star_2" : "Icon_Star_1");
}

std::shared_ptr<MovieClip> CupTitleId(game::CupTitleId id) {
  auto clip = Create("CupTitleId");
  if (clip) clip->gotoAndStop(static_cast<int>(id));
  return clip;
}

std::shared_ptr<MovieClip> EventTitle(float width) {
  auto clip = Create("Icon_EventTitle");
  if (!clip) return nullptr;
  clip->SetWidth(width);
  clip->scaleY = clip->scaleX;
  return clip;
}

std::shared_ptr<MovieClip> SkarvelTitle() {
  return Stopped(Create("Icon_SkarvelTitle"));
}

std::shared_ptr<MovieClip> RoyalBattleGrade() {
  return Stopped(Create("Icon_RoyalBattleGrade"));
}

std::shared_ptr<MovieClip> SeasonClassIcon(ClassMatchIconSize size) {
  switch (size) {
    case ClassMatchIconSize::S:
      return Stopped(Create("SeasonPlate_S", LinkageSWF::COMMON_SEASONMATCH_PLATE_S));
    case ClassMatchIconSize::M:
      return Stopped(Create("SeasonPlate_M", LinkageSWF::COMMON_SEASONMATCH_PLATE_M));
    case ClassMatchIconSize::L:
      return Stopped(Create("SeasonPlate_L", LinkageSWF::COMMON_SEASONMATCH_PLATE_L));
  }
  return std::make_shared<MovieClip>();
}

}  // namespace game::IconFactory
