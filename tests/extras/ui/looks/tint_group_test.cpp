/*
 * Tints an image through its group, then moves it to a second group and checks that just the new
 * group counts.
 */
#include "extras/ui/looks/tint_group.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct TintGroups : testing::Test, NavigationWorld {};

TEST_F(TintGroups, ATintAppliesToMembersOfTheNearestGroup) {
  auto group = Make<TintGroup>(), other = Make<TintGroup>();
  auto image = Ui::Add<Image>(*group->GetGameObject(), "Member",
                              [](Image& made) { made.GetGameObject()->AddComponent<TintMember>(); });
  group->Colour = {0.2f, 0.4f, 0.6f, 0.5f};
  Frames(2);
  // Alpha is the strength of the tint, blended from white: red is 1 + (0.2 - 1) * 0.5 = 0.6, and
  // the image stays opaque.
  EXPECT_EQ(image->Color(), (Color{0.6f, 0.7f, 0.8f, 1}));

  image->GetTransform()->SetParent(other->GetTransform(), false);
  group->Colour = Color::Red;
  other->Colour = Color::Green;
  Frames(2);
  EXPECT_EQ(image->Color(), Color::Green);
  EXPECT_THAT(group->Members, IsEmpty());
}

}  // namespace
}  // namespace game
