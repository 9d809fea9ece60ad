
/*
 * Checks that a settled text is reported once, after the typing has paused.
 */
#include "ui/text_input/delayed_text_event.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct DelayedTexts : testing::Test, NavigationWorld {};

TEST_F(DelayedTexts, TypingRestartsTheDelay) {
  auto input = Make({300, 40}, [](GameObject& object) { return Ui::Input(object, "Input"); });
  input->GetGameObject()->AddComponent<DelayedTextEvent>()->Bind(User);
  // The second text comes 0.4 seconds after the first, and neither pause is long enough to send
  // the event.
  for (const char* text : {"a", "ab"}) {
    input->SetText(text);
    Pass(0.4f);
  }
  EXPECT_EQ(Count("TextSettledEvent"), 0);
  Pass(2);
  EXPECT_EQ(Count("TextSettledEvent"), 1);
}

}  // namespace
}  // namespace game
