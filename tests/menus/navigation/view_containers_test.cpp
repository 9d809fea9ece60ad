/*
 * Checks that a merging container hands its children to the main one and disappears, and that the
 * main container passes on cancel keys and callbacks.
 */
#include "menus/navigation/view_containers.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class ViewContainers : public testing::Test, protected NavigationWorld {
 protected:
  ViewContainers() : NavigationWorld({"ViewContainerSystem"}) {}
};

class CancelCounter : public Behaviour, public ICancelHandler {
 public:
  int Cancels = 0;
  void OnCancel(BaseEventData*) override { ++Cancels; }
};

TEST_F(ViewContainers, MergeAndHandOnTheCancelKey) {
  auto main =
      View<ViewContainerComponent>("Main", [](auto&, GameObject& object) { object.AddComponent<MainContainerTag>(); });
  auto merged = View<ViewContainerComponent>("Other", [](auto&, GameObject& object) {
    object.AddComponent<MergingContainerTag>();
    // The counter starts in the container that will vanish, so a cancel counted under "Main"
    // proves both the merge and the passing on.
    object.Child("Child")->AddComponent<CancelCounter>();
  });
  Frame();
  // A reference to a destroyed object tests as false.
  EXPECT_FALSE(merged);
  main->OnCancel(nullptr);
  EXPECT_EQ(Shown("Main/Child")->GetComponent<CancelCounter>()->Cancels, 1);
  main->GetComponent<CallbackBridge>()->Callback(3);
  EXPECT_EQ(Count("ContainerCallbackEvent"), 1);
}

}  // namespace
}  // namespace game
