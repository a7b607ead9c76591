// A closer look at something that a profile card can wear, over whatever is open.
#pragma once

#include <functional>

#include "game/models/profile/profile_card_looks.h"

namespace game {

enum class FirstGrade { REACHED, FIRST };  // with which a skin is shown at first

void PresentItemDetail(PossessionSkinItemDetailDTO skin, FirstGrade first, std::function<void()> closed = nullptr);
void PresentItemDetail(PossessionCharaDetailDTO chara, std::function<void()> closed = nullptr);

}  // namespace game
