/*
 * Checks that values written down as texts for a shared account land in the right component
 * fields, first through a connected engine and then on a bare list of components.
 */
#include "app/practice/practice_account.h"

#include <gmock/gmock.h>

#include "account/current_user.h"
#include "account/user_components.h"
#include "support/network_test.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct UserNode : Node {
  Has<CurrentUserComponent> User;
  Has<NameTextComponent> Name;
  Has<LevelTableComponent> Levels;
  Has<PrimaryBalanceComponent> Money;
};

}  // namespace

// A class whose fields have changed makes this fail: its values in practice_account.cpp follow their order.
TEST_F(NetworkTest, PracticeAccountSuitsTheFeatures) {
  Start();
  Connect();
  PracticeAccount account(*remote, "Hornet");
  EXPECT_THAT(account.Mismatches, IsEmpty());
  Settle();
  // ASSERT stops the test here when no node has joined, because the next line takes the first
  // element unchecked.
  ASSERT_EQ(IEngine::Select<UserNode>().size(), 1u);
  UserNode& user = IEngine::NodesOfType<UserNode>()[0];
  EXPECT_EQ(user.Name->Text, "Hornet");
  EXPECT_EQ(user.Money->Amount, 5000);
  EXPECT_THAT(user.Levels->Thresholds, ElementsAre(0, 200, 500, 1000, 2000, 4000));

  account.Unshare();
  Settle();
  EXPECT_EQ(IEngine::Select<UserNode>().size(), 0u);
}

TEST(NamedComponents, PassOverWhatTheGameDoesNotHave) {
  NamedComponents components;
  components.Add("NameTextComponent", {"Hornet", "too much"}).Add("NoSuchComponent", {"1"}).Add("GameTime");
  components.Add("PrimaryBalanceComponent", {"much"});
  // The list keeps both components that had a bad value; NoSuchComponent and GameTime are left out
  // and cause no mismatch.
  EXPECT_EQ(components.List.size(), 2u);
  EXPECT_THAT(components.Mismatches,
              ElementsAre("NameTextComponent, value 2: too much", "PrimaryBalanceComponent, value 1: much"));
}
