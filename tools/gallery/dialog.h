// The list of skills that the board's button opens.
#pragma once

namespace gallery {

void OpenSkillDialog();

}  // namespace gallery
