#include "extras/ui/animation/reversible_animation.h"

#include "ui/menu_views.h"

namespace game {
namespace {

struct ReversibleAnimations : MenuViews {};

TEST_F(ReversibleAnimations, AnAnimationChangesItsDirectionAtTheCurrentTime) {
  auto turning = Make<ReversibleAnimation>([](GameObject& object) {
    object.GetComponent<ReversibleAnimation>()->Animator = object.GetComponent<Animator>();
  });
  auto animator = turning->Animator;
  IEntity& entity = With(turning);
  animator->SetState("Turn", 1, 1.3f);
  Send<PlayBackwardEvent>(entity);
  EXPECT_EQ(animator->GetFloat("Speed"), -1);
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 1);
  animator->SetState("Turn", 1, 0.4f);
  Send<PlayForwardEvent>(entity);
  EXPECT_EQ(animator->GetFloat("Speed"), 1);
  EXPECT_FLOAT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 0.4f);
}

}  // namespace
}  // namespace game
