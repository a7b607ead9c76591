#include "engine/base/slow_hash.h"

#include <gtest/gtest.h>

#include "engine/base/crypt.h"

using namespace engine;

// Whoever has linked his account is known by it.
TEST(SlowHash, StaysTheSame) {
  EXPECT_EQ(ToHex(SlowHash("password", "salt")), "669cfe52482116fda1aa2cbe409b2f56c8e4563752b7a28f6eaab614ee005178");
}
