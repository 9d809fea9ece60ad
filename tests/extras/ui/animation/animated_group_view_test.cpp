#include "extras/ui/animation/animated_group_view.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class AnimatedGroups : public testing::Test, protected NavigationWorld {};

TEST_F(AnimatedGroups, OnlyTheNamedGroupsAreShown) {
  auto view = Make<AnimatedGroupView>();
  auto first = Make<Animator>(), second = Make<Animator>();
  second->GetGameObject()->SetActive(false);
  view->Groups = {{"first", first}, {"none", nullptr}, {"second", second}};
  view->SaveEntries();
  view->RestoreEntries();
  view->ShowGroup("first");
  EXPECT_THROW(view->ResetAll({"none", "second", "third"}), ArgumentError);
  EXPECT_TRUE(!first->GetBool("Shown") && second->GetBool("Shown") && IsShown(second));
}

}  // namespace
}  // namespace game
