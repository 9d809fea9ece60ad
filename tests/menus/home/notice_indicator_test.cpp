/*
 * Checks that an indicator's animator flag follows the existence of a notice entity with a reward,
 * in both directions.
 */
#include "menus/home/notice_indicator.h"

#include <gtest/gtest.h>

#include "account/notices/notice_cards.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "platform/animation/animator.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct RewardIndicator : testing::Test, NavigationWorld {
  RewardIndicator() : NavigationWorld({"ScreenBindingSystem", "FrameMarkedIndicatorSystem"}) {}
};

TEST_F(RewardIndicator, IndicatorIsOnWhileNoticeHoldsReward) {
  auto indicator = Make<NoticeIndicator>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    Ui::OwnEntity(object);
  });
  IEntity& notice = With(NoticeRewardComponent());
  // The flag lags behind the entities: it is still off right after the notice is made. Two frames
  // are allowed for it to change, here and after the deletion, so checking sooner could read the
  // old state.
  EXPECT_FALSE(indicator->Animator->GetBool(ShownFlag));
  Frames(2);
  EXPECT_TRUE(indicator->Animator->GetBool(ShownFlag));
  Engine().DeleteEntity(notice);
  Frames(2);
  EXPECT_FALSE(indicator->Animator->GetBool(ShownFlag));
}

}  // namespace
}  // namespace game
