// Draws frames twice: in parts, as a window without a graphics card does, and each as a whole. Both must look the same.
#pragma once

#include "engine/draw/draw_list.h"

namespace drive {

class DrawnTwice {
 public:
  void Compare();  // raises a Failure that names the first pixel that differs

 private:
  engine::KeptPicture parts_;
};

}  // namespace drive
