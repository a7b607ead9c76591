/*
 * Loads each card master from its folder at the first call and returns that same object
 * afterwards.
 */
#include "tests/support/sample_master.h"

#include "tools/folders.h"

namespace game {

const ContentMaster& SampleMaster() {
  static const ContentMaster master(SourcePath("tests/support/master"));
  return master;
}

const ContentMaster& OwnMaster() {
  static const ContentMaster master(SourcePath("content/master"));
  return master;
}

}  // namespace game
