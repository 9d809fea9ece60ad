#include "menus/navigation/view_containers.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class ViewContainers : public testing::Test, protected NavigationWorld {
 protected:
  ViewContainers() : NavigationWorld({"ViewContainerSystem"}) {}

  template <class... Parts>
  Ref<GameObject> View(const char* name, const GameObject::Build& build = {}) {
    return Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      (object.AddComponent<Parts>(), ...);
      if (build) build(object);
    });
  }
};

class CancelCounter : public Behaviour, public ICancelHandler {
 public:
  int Cancels = 0;
  void OnCancel(BaseEventData*) override { ++Cancels; }
};

TEST_F(ViewContainers, MergeAndHandOnTheCancelKey) {
  auto main = View<ViewContainerComponent, MainContainerTag>("Main");
  auto merged = View<ViewContainerComponent, MergingContainerTag>(
      "Other", [](GameObject& object) { object.Child("Child")->AddComponent<CancelCounter>(); });
  Frame();
  EXPECT_FALSE(merged);
  main->GetComponent<ViewContainerComponent>()->OnCancel(nullptr);
  EXPECT_EQ(Shown("Main/Child")->GetComponent<CancelCounter>()->Cancels, 1);
  main->GetComponent<CallbackBridge>()->Callback(3);
  EXPECT_EQ(Count("ContainerCallbackEvent"), 1);
}

}  // namespace
}  // namespace game
