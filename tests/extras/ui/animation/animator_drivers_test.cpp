
#include "extras/ui/animation/counted_labels.h"
#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct CountedLabels : testing::Test, NavigationWorld {};

TEST_F(CountedLabels, ALabelIsCountedOnceUntilItIsDestroyed) {
  auto counter = Make<LabelAnimationCounter>();
  const auto label = Ui::Add<CountedLabelAnimation>(
      *counter->GetGameObject(), "Label", [](auto& made) { made.GetGameObject()->template AddComponent<Animator>(); });
  const auto counts = [&] { return std::pair(counter->Entered, counter->Left); };
  for (auto expected : {std::pair(1, 0), {1, 1}, {1, 1}}) {
    label->Play();
    EXPECT_EQ(counts(), expected);
  }
  EXPECT_TRUE(WasSet(label->GetGameObject(), LabelAnimationCounter::LeaveTrigger));
  Object::DestroyImmediate(label->GetGameObject());
  EXPECT_EQ(counts(), std::pair(0, 0));
}

}  // namespace
}  // namespace game
