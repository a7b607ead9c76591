#include "standin/purse.h"

#include <gtest/gtest.h>

#include "engine/base/message_pack.h"
#include "standin/gifts.h"
#include "standin/refusal.h"
#include "tests/standin/client.h"

namespace standin {
namespace {

TEST(PurseTest, SpendsWhatWasGivenBeforeWhatWasBought) {
  Purse purse;
  purse.Gain("vc", 5);
  purse.Gain("vc", 10);
  purse.Gain(Purse::BOUGHT, 10);
  purse.Pay("vc", 4, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
  EXPECT_EQ(purse.Of(Purse::BOUGHT), 10);
  purse.Pay("vc", 3, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
  EXPECT_EQ(purse.Of("vc"), 8);
  EXPECT_EQ(purse.Of(Purse::BOUGHT), 8);
  EXPECT_THROW(purse.Pay("vc", 9, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC), Refusal);
  EXPECT_THROW(purse.Pay("vc", -1, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC), Refusal);
  EXPECT_EQ(purse.Of("vc"), 8);
}

}  // namespace
}  // namespace standin
