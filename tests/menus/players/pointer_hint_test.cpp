/*
 * Takes one hint through its states in a single test: closed below the limit, opened by the event
 * at the limit, kept open by a click on itself, closed by a click elsewhere, and held back while a
 * popup is open. The steps depend on each other, since each starts from the state the previous one
 * left.
 */
#include "menus/players/pointer_hint.h"

#include "menus/account/user_level_view.h"
#include "menus/rooms/member_limit.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "ui/building/ui_tree.h"
#include "ui/menu_views.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

struct PointerHints : MenuViews {};

TEST_F(PointerHints, HintAppearsWhenTheLimitIsReached) {
  world.SetText("full", "Four are enough");
  auto hint = Make<PointerHint>([](GameObject& object) {
    // The component is fetched, not added, because Make has already attached it when this callback
    // runs.
    auto made = object.GetComponent<PointerHint>();
    made->Label = object.AddComponent<Text>();
    made->CaptionB = {"full"};
    made->Bubble = object.Child("Bubble", [](GameObject& bubble) { bubble.AddComponent<RectTransform>(); })
                       ->AddComponent<HintBubble>();
  });
  // Closed at the start, so that the event with a count of 3 can be seen to leave it closed and
  // the one with 4 to open it.
  hint->Hide();
  With(hint);
  auto label = Make<ServiceTextLabel>([](GameObject& object) {
    object.GetComponent<ServiceTextLabel>()->InteractiveObject =
        object.Child("On", [](GameObject& button) { button.AddComponent<Button>(); });
    object.GetComponent<ServiceTextLabel>()->InactiveObject = object.Child("Off");
    object.AddComponent<PointerHintAnchor>()->Place = object.GetTransform();
    Ui::OwnEntity(object);
  });
  IEntity& count = world.Entity("Count");
  count.AddComponentOf<CountLimitComponent>([](auto& limit) { limit.Count = 3; });
  Send<CountLimitEvent>(count);
  EXPECT_FALSE(hint->Bubble->GetGameObject()->ActiveSelf());
  count.GetComponentOf<CountLimitComponent>().Count = 4;
  Send<CountLimitEvent>(count);
  EXPECT_TRUE(hint->Bubble->GetGameObject()->ActiveSelf());
  EXPECT_EQ(hint->Label->Content(), "Four are enough");
  EXPECT_TRUE(label->InactiveObject->ActiveSelf());
  // The flag is set by hand in place of a moving pointer, so this press counts as a click on the
  // hint.
  hint->PointerOver = true;
  PressMouse(0);
  world.Frame();
  EXPECT_TRUE(hint->Bubble->GetGameObject()->ActiveSelf());
  // The button must be released first, or the next press would not be a new one.
  ReleaseMouse(0);
  hint->PointerOver = false;
  world.Frame();
  PressMouse(0);
  world.Frame();
  EXPECT_FALSE(hint->Bubble->GetGameObject()->ActiveSelf());
  world.Entity("Window").AddComponentOf<PopupOpenMarker>();
  // The count is still 4, so the same event that opened the hint before now has to be ignored.
  Send<CountLimitEvent>(count);
  EXPECT_FALSE(hint->Bubble->GetGameObject()->ActiveSelf()) << "the hint would cover the window";
}

}  // namespace
}  // namespace game
