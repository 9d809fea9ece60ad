/*
 * Checks two countdown labels. TimeLeftLabel follows the wall clock, which the test moves by hand,
 * and holds its button back until the end; CountdownText reports its end through OnFinished.
 */
#include "ui/numbers/clock_labels.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct ClockLabels : testing::Test, NavigationWorld {};

TEST_F(ClockLabels, AButtonIsDisabledUntilTheCountdownEnds) {
  SetText("timeLeft", "{seconds} s");
  Clocks().Wall = 1'000'000'000'000;
  auto label = Make<TimeLeftLabel>([](auto& view, GameObject& object) {
    view.Display = object.AddComponent<LayoutElement>();
    view.Button = Ui::AddButton(object, "Send");
    view.Label = Ui::Label(object, "Left");
  });
  label->Begin(60);
  // Parts of a second round up: 60 less 0.5 is 59.5 and shows 60, then 58.9 shows 59. The last
  // step passes the end, and the label goes away.
  for (auto [seconds, text] : {std::pair{0.5, "60 s"}, {0.6, "59 s"}, {59.0, "(not shown)"}}) {
    EXPECT_FALSE(label->Button->Interactable());
    // The wall clock has ten million units to a second, so 0.5 adds 5,000,000.
    Clocks().Wall += static_cast<std::int64_t>(seconds * 1e7);
    Frame();
    EXPECT_EQ(TextOf("Left"), text);
  }
  EXPECT_TRUE(label->Button->Interactable());
  EXPECT_EQ(label->Display->PreferredHeight(), 50);
}

TEST_F(ClockLabels, ACountdownFinishesOnce) {
  SetText("count", "{0:0}");
  auto countdown = Make<CountdownText>([](auto& view, GameObject& object) {
    view.Label = object.AddComponent<Text>();
    view.Format = {"count"};
  });
  int finished = 0;
  countdown->OnFinished.AddListener([&] { ++finished; });
  countdown->Duration = 3;
  countdown->Begin();
  Frame(2);
  EXPECT_EQ(countdown->Label->Content(), "3");
  Pass(2);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(countdown->Remaining, 0);
}

}  // namespace
}  // namespace game
