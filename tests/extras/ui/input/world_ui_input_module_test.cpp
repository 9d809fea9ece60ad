/*
 * Drives the input module frame by frame and watches what reaches a clickable target on a canvas.
 * In ray mode the test sets PointerHeld itself, and presses, releases and click counts follow from
 * it. In virtual pointer mode the movement of the mouse is scaled and added to a stored position.
 * The last test covers how the module takes over from other input modules.
 */
#include "extras/ui/input/world_ui_input_module.h"

#include <gtest/gtest.h>

#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

struct ClickCounter : Behaviour, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
  void OnPointerDown(PointerEventData*) override { ++Presses; }
  void OnPointerUp(PointerEventData*) override { ++Releases; }
  void OnPointerClick(PointerEventData* data) override { LastCount = data->ClickCount; }
  int Presses = 0, Releases = 0, LastCount = 0;
};

class WorldUiInputModuleTest : public testing::Test {
 protected:
  WorldUiInputModuleTest() {
    events = GameObject::Create("Events")->AddComponent<EventSystem>();
    GameObject::Create("Canvas", [&](GameObject& canvas) {
      canvas.AddComponent<Canvas>();
      canvas.AddComponent<GraphicRaycaster>();
      canvas.Child("Target", [&](GameObject& object) {
        object.AddComponent<Image>();
        target = object.AddComponent<ClickCounter>();
      });
    });
  }
  // Sets the button state and then runs two frames of half the time each, so the module sees the
  // state both when it changes and when it lasts.
  void Hold(bool isHeld, float seconds = 0.05f) {
    WorldUiInputModule::Instance()->PointerHeld = isHeld;
    runtime.Frame(seconds / 2);
    runtime.Frame(seconds / 2);
  }

  // Declared first, so it exists before the constructor body creates objects and outlives the
  // references below.
  Runtime runtime;
  Ref<EventSystem> events;
  Ref<ClickCounter> target;
};

}  // namespace

TEST_F(WorldUiInputModuleTest, ARayPressesWhileOtherCodeHoldsItsButton) {
  WorldUiInputModule::Instance()->ControlMethod = WorldUiInputModule::ControlMethods::CustomRay;
  runtime.Frame(0.1f);
  MoveTo(target);
  Hold(true);
  EXPECT_EQ(WorldUiInputModule::Instance()->HoveredObject, target->GetGameObject());
  // Holding on is not a new press: the count stays at 1.
  Hold(true);
  EXPECT_EQ(target->Presses, 1);
  Hold(false);
  EXPECT_EQ(target->Releases, 1);
  EXPECT_EQ(target->LastCount, 1);
  Hold(true);
  Hold(false);
  EXPECT_EQ(target->LastCount, 2) << "soon after the first one";
  // The 0.4 s pause is too long for a double click, so the next click counts as 1 again.
  Hold(false, 0.4f);
  Hold(true);
  Hold(false);
  EXPECT_EQ(target->LastCount, 1);
  const int presses = target->Presses;
  Cursor::LockState = CursorLockMode::Locked;  // locks the mouse, but not the ray
  Hold(true);
  EXPECT_EQ(target->Presses, presses + 1);
}

TEST_F(WorldUiInputModuleTest, TheMouseMovesTheVirtualPointer) {
  Ref<WorldUiInputModule> module = WorldUiInputModule::Instance();
  module->ControlMethod = WorldUiInputModule::ControlMethods::VirtualPointer;
  module->PointerScale = 2;
  module->SetPointerPosition({10, 10});
  EXPECT_EQ(module->PointerDelta(), Vector2());
  // The mouse goes from 0 to (3, 0) and then to (3, 4). At scale 2 the steps are (6, 0) and (0,
  // 8), which take the pointer from (10, 10) to (16, 18), and the delta holds the last step alone.
  MovePointer(3, 0);
  runtime.Frame(0.1f);
  MovePointer(3, 4);
  runtime.Frame(0.1f);
  EXPECT_EQ(module->PointerDelta(), Vector2(0, 8));
  EXPECT_EQ(module->PointerPosition(), Vector2(16, 18));
}

TEST_F(WorldUiInputModuleTest, OtherInputModulesAreDisabled) {
  Ref<PointerInputModule> other = events->GetGameObject()->AddComponent<PointerInputModule>();
  Ref<WorldUiInputModule> module = WorldUiInputModule::EnsureActive();
  EXPECT_FALSE(other->Enabled());
  EXPECT_EQ(WorldUiInputModule::EnsureActive(), module);
  Object::DestroyImmediate(events->GetGameObject());
  // Asking for the module after its event system is gone logs one error and gives null.
  test::ExpectErrors(1);
  EXPECT_FALSE(WorldUiInputModule::Instance());
}
