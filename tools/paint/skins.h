// The parts of profile cards: the rows of content/master/profile_skins.txt, each with a picture for every grade.
#pragma once

#include <string>

namespace paint {

// Writes below the target, for each picture and for its thumbnail, a folder with its description; packing draws it.
// Looks are the patterns of content/skins. A mistake raises an error.
void DescribeSkins(const std::string& content, const std::string& target);

}  // namespace paint
