/*
 * Checks that notifications sent together appear one after another and leave no objects behind.
 */
#include "battle/hud/messages/notification_queue.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using NotificationQueueTest = HudTest;

TEST_F(NotificationQueueTest, NotificationsWaitForEachOther) {
  auto& queue = Widget<NotificationQueue>();
  SetText("hudPickedUp", "<{0}>");
  NotificationEvent event;
  IEntity& battle = Entity<>();
  Send(battle, event);
  event.Code = 1;
  Send(battle, event);
  Run(0.4f);
  event.Code = 99;
  Send(battle, event);  // an unknown code is ignored
  EXPECT_FALSE(queue.Current->GetGameObject()->ActiveSelf());
  // At 0.6 seconds the first notification is active and the group is transparent. The second has
  // replaced it by 2.6, and by 5.2 the queue is empty and the group is opaque again.
  Run(0.2f);
  EXPECT_EQ(queue.Group->Alpha, 0);
  EXPECT_TRUE(queue.Current->GetGameObject()->ActiveSelf());
  EXPECT_EQ(queue.Current->Label->Content(), "<hudRepair>");
  Run(2);
  EXPECT_EQ(queue.Current->Label->Content(), "<hudShield>");
  EXPECT_TRUE(queue.Current->GetGameObject()->ActiveSelf());
  Run(2.6f);
  EXPECT_EQ(queue.Group->Alpha, 1);
  EXPECT_EQ(queue.GetTransform()->ChildCount(), 0);
}

}  // namespace
}  // namespace game
