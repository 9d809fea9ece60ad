/*
 * Shows how a group hands its styles to the members below it. Selecting a style, resetting and
 * moving a member into the group each recolour members. A member outside the group is passed over.
 */
#include "extras/ui/looks/style_group.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;
namespace {

class Styles : public ModuleTest {};

TEST_F(Styles, AStyleReachesTheMembersBelowItsGroup) {
  Ref<Image> second, tracking;
  const auto group = Make([&](GameObject& object) {
    auto styles = object.AddComponent<StyleGroup>();
    // Two styles are marked as default, and the later one wins: the tracking image starts blue.
    styles->Styles = {{.ColorA = Color::Red, .IsDefault = true},
                      {.ColorA = Color::Blue, .IsDefault = true},
                      {.ColorB = Color::Black}};
    (second = Ui::Picture(object, "Second"))->GetGameObject()->AddComponent<GraphicStyleMember>()->UseSecondColour =
        true;
    (tracking = Ui::Picture(object, "Tracking"))->GetGameObject()->AddComponent<TrackingStyleMember>();
    return styles;
  });
  EXPECT_EQ(tracking->Color(), Color::Blue);
  tracking->SetColor(Color::Yellow);
  group->SelectStyle(2);
  EXPECT_EQ(second->Color(), Color::Black);
  // The colour that other code gave this image survives the change of style.
  EXPECT_EQ(tracking->Color(), Color::Yellow);
  EXPECT_THROW(group->SelectStyle(3), IndexError);

  // Once outside, the image keeps its black through the reset.
  second->GetTransform()->SetParent(Canvas->GetTransform());
  group->ResetToDefault();
  EXPECT_EQ(second->Color(), Color::Black);
  second->GetTransform()->SetParent(group->GetTransform());
  // Coming back applies the current style at once. The default style sets no ColorB, so green is
  // that field's initial value.
  EXPECT_EQ(second->Color(), Color::Green);
}

}  // namespace
