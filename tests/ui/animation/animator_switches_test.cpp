/*
 * Checks UI helpers that write to an Animator or hold a state by themselves, on components built
 * in a test world. Time passes when a test runs the world, so results are read between two runs,
 * and the Animator's recorded writes show what was set and how often.
 */
#include "ui/animation/animator_switches.h"

#include "extras/ui/layout/world_rotation_lock.h"
#include "ui/small_views.h"
#include "ui/text_input/text_focus.h"
#include "ui/widget_world.h"

namespace game {
namespace {

struct AnimatorSwitches : SmallViews {};

TEST_F(AnimatorSwitches, ADelayedTriggerIsSetAfterItsDelay) {
  auto trigger = Make<DelayedTrigger>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    made.Delay = 0.5f, made.TriggerName = "Go";
  });
  auto field = Make<InputFocusKeeper>([](auto&, GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<InputField>()->TextComponent = Ui::Label(object, "Text");
  });
  auto upright = Make<WorldRotationLock>();
  // Turning the canvas turns its children too, so an identity rotation below means the lock has
  // undone these 30 degrees.
  world.Canvas->GetTransform()->SetEulerAngles({0, 30, 0});
  world.Run(0.4f);
  EXPECT_TRUE(trigger->Animator->Writes().empty());
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), field->GetGameObject());
  EXPECT_EQ(upright->GetTransform()->Rotation(), Quaternion::Identity);
  // The total is now 0.6 seconds, past the delay of 0.5, while the first 0.4 were too short.
  world.Run(0.2f);
  ASSERT_EQ(trigger->Animator->Writes().size(), 1u);
  EXPECT_EQ(trigger->Animator->Writes()[0].Name, "Go");
}

TEST(OneShotAnimatorButton, OnlyTheFirstClickSetsTheFlag) {
  WidgetWorld world;
  auto shot = world.Make<OneShotAnimatorButton>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    made.Button = Ui::AddButton(object, "Button");
  });
  world.ClickOn(shot->Button, 0, 2);
  EXPECT_EQ(shot->Animator->Writes().size(), 1u);
}

}  // namespace
}  // namespace game
