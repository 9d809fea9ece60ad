/*
 * Checks that RatingRow shows a whole number and sends halves to the even neighbour, so 2.5
 * becomes 2 while 3.5 becomes 4.
 */
#include "ui/numbers/value_rows.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct ValueRows : testing::Test, NavigationWorld {};

TEST_F(ValueRows, ARatingIsRoundedToTheNearestEvenNumber) {
  SetText("rating", "Rating");
  auto row = Make<RatingRow>([](RatingRow& made, GameObject& object) {
    made.Name = Ui::Label(object, "Name");
    made.Value = Ui::Label(object, "Value");
    made.Icon = Ui::Icon(object, "Icon");
    made.Caption = {"rating"};
  });
  row->Set("Ann", "", 2.5);
  // The space belongs to the comparison, since without it a 12 would pass as well.
  EXPECT_TRUE(row->Value->Content().ends_with(" 2")) << row->Value->Content();
  row->Set("Ann", "", 3.5);
  EXPECT_TRUE(row->Value->Content().ends_with(" 4"));
}

}  // namespace
}  // namespace game
