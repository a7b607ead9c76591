// Icons that many screens share: each call makes a new clip of the common artwork; null while that is not loaded.
#pragma once

#include <memory>

#include "engine/display/movie_clip.h"
#include "game/base/names.h"
#include "game/definitions/rewards/title_ids.h"

namespace game {

enum class ClassMatchIconSize { S, M, L };
enum class RarityStarStyle { PLAIN, EMBOSS };

namespace IconFactory {

std::shared_ptr<MovieClip> Lock();
std::shared_ptr<MovieClip> Star(RarityStarStyle style);
std::shared_ptr<MovieClip> CupTitleId(game::CupTitleId id);
std::shared_ptr<MovieClip> EventTitle(float width);
std::shared_ptr<MovieClip> SkarvelTitle();
std::shared_ptr<MovieClip> RoyalBattleGrade();
std::shared_ptr<MovieClip> SeasonClassIcon(ClassMatchIconSize size);

}  // namespace IconFactory
}  // namespace game
