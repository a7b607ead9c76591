#include "standin/older_worlds.h"

#include <gtest/gtest.h>

#include "tests/temporary_directory.h"

namespace standin {
namespace {

TEST(OlderWorlds, AWorldOfANewerProgramIsLeftAlone) {
  const TemporaryDirectory folder;
  Store store(folder / "world.sqlite");
  BringUpToDate(store);
  EXPECT_NO_THROW(BringUpToDate(store));
  store.Put("world", "steps", "1000");
  EXPECT_THROW(BringUpToDate(store), NewerWorld);
  EXPECT_EQ(store.Get("world", "steps"), "1000");
}

}  // namespace
}  // namespace standin
