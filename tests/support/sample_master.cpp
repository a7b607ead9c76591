#include "tests/support/sample_master.h"

namespace game {

const ContentMaster& SampleMaster() {
  static const ContentMaster master(SOURCE_DIR "/content/master");
  return master;
}

}  // namespace game
