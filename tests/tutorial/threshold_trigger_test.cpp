/*
 * Tests that a tutorial step starts when a component's value is above its threshold, whether the
 * trigger or the value comes first, and that it waits while a window holds a BackOverride. The
 * tests give the component to an entity and count StepActivatedEvent.
 */
#include "tutorial/threshold_trigger.h"

#include <gtest/gtest.h>

#include "menus/navigation/navigation_world.h"
#include "tutorial/tutorial_places.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/back_override.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

struct ThresholdTrigger : testing::Test, NavigationWorld {
  ThresholdTrigger() : NavigationWorld({"ThresholdTutorialTrigger"}) {}
};

TEST_F(ThresholdTrigger, StepStartsOnlyAboveItsThreshold) {
  // A value equal to the threshold is not enough: with 2, the value 2.0 starts nothing and 2.5
  // starts one step.
  for (auto [value, steps] : {std::pair{1.0f, 0}, {2.0f, 0}, {2.5f, 1}}) {
    auto trigger = Make<TutorialStepTrigger>([](auto& made, GameObject& object) {
      Ui::OwnEntity(object);
      made.ActivationMode = StepActivation::Manual;
    });
    Give(Entity("Shared"), Of<ThresholdComponent>(2.0f, value));
    trigger->Retire();
    EXPECT_EQ(Count("StepActivatedEvent"), steps) << value;
  }
}

TEST_F(ThresholdTrigger, StepStartsIfItsTriggerAppearsAfterTheValue) {
  Give(Entity("Shared"), Of<ThresholdComponent>(0.0f, 1.0f));
  Make<TutorialStepTrigger>([](auto& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.ActivationMode = StepActivation::Manual;
  });
  NavigationWorld::Run(0.1f);
  EXPECT_EQ(Count("StepActivatedEvent"), 1);
}

TEST_F(ThresholdTrigger, StepWaitsUntilTheWindowIsClosed) {
  const Ref<Component> window = GameObject::Create("Window")->GetTransform();
  BackOverride::Take(window, [] {});
  TutorialPlaces(1).AddStart(*Canvas, 2, "", Ui::Child(*Canvas, "Button")->GetTransform());
  Give(Entity("Shared"), Of<ThresholdComponent>(0.0f, 1.0f));
  // The step gets three seconds both before and after Leave, so the window is what holds it back,
  // and not a delay.
  NavigationWorld::Run(3);
  EXPECT_EQ(Count("StepActivatedEvent"), 0);
  BackOverride::Leave(*window);
  NavigationWorld::Run(3);
  EXPECT_EQ(Count("StepActivatedEvent"), 1);
}

}  // namespace
}  // namespace game
