/*
 * Checks that bot orders shared by the server reach the client with their target resolved to the
 * client's own entity, and that a blocked line of fire noted by the client gets back to the
 * server.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/bot_brain.h"
#include "framework/make.h"
#include "support/network_test.h"

using namespace game;

namespace {

class BotOrdersTest : public NetworkTest {};

}  // namespace

TEST_F(BotOrdersTest, OrdersComeFromTheServerAndCoveredTargetsAreReported) {
  Start();
  Connect();
  std::shared_ptr<IEntity> enemy = remote->Share(1).Share();
  ServerEntity& bot = remote->Share(2, {Make<BotDestination>([&](BotDestination& destination) {
                                          destination.Active = destination.FollowEntity = true;
                                          destination.TargetEntity = enemy;
                                        }),
                                        Make<BotCombat>([](BotCombat& combat) { combat.Accuracy = 0.5f; })});
  ServerEntity& guard = remote->Share(3, {Make<BotDestination>([](auto& order) { order.Point = {1, 2, 3}; })});
  Settle();
  IEntity& here = EntityLookup::GetEntityById(bot.Id());
  EXPECT_EQ(here.GetComponentOf<BotDestination>().Target(), &EntityLookup::GetEntityById(1));
  // The guard has just a point to go to; without a target entity, Target gives null.
  EXPECT_EQ(EntityLookup::GetEntityById(guard.Id()).GetComponentOf<BotDestination>().Target(), nullptr);

  BotCombat& combat = here.GetComponentOf<BotCombat>();
  EXPECT_EQ(combat.Accuracy, 0.5f);
  combat.LineOfFireBlocked = true;
  // The field above is written directly, so this call is what announces the change.
  combat.NotifyChanged();
  Settle();
  EXPECT_TRUE(bot.GetComponentOf<BotCombat>().LineOfFireBlocked);
}
