/*
 * Changes what is owned and what is required, and compares the label's colour with the AllMet
 * flag.
 */
#include "extras/ui/numbers/requirement_labels.h"

#include "ui/widget_world.h"

namespace game {
namespace {

TEST(RequirementCounter, AllMetStaysFalseUntilAReset) {
  WidgetWorld world;
  auto counter = world.Make<RequirementCounter>([](auto& made, GameObject& object) {
    made.Texts = {Ui::Label(object, "Text")};
    made.Markers = {Ui::Child(object, "Marker")};
  });
  counter->SetHave(3);
  // Reset replaces the requirement but keeps the 3 already owned.
  counter->Reset(5);
  EXPECT_THAT(TextsIn(counter), ElementsAre("3 / 5"));
  EXPECT_EQ(counter->Texts[0]->Color(), counter->ShortColour);
  counter->SetRequired(3);
  EXPECT_EQ(counter->Texts[0]->Color(), counter->EnoughColour);
  // SetRequired recolours the text yet leaves the flag alone; the next Reset works it out anew.
  EXPECT_FALSE(counter->AllMet);
  counter->Reset(3);
  EXPECT_TRUE(counter->AllMet);
  EXPECT_THROW(counter->SetHaveAt(1, 2), IndexError);
}

}  // namespace
}  // namespace game
