// Where a LegacyRandom without a seed takes one: from the program's chance, which its effects draw on as well.
#pragma once

namespace game::LegacySeeds {

// From now on this thread's come from a sequence of their own: the computer's moves then repeat, whatever is shown.
void Repeat(unsigned seed);

}  // namespace game::LegacySeeds
