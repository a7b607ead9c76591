// The device's own sign that the program is busy.
#pragma once

namespace game::NativeIndicatorUtils {

void Appear();
void AppearBlack();  // on a black ground; not while one is there
void Disappear();
bool IsAnimating();

}  // namespace game::NativeIndicatorUtils
