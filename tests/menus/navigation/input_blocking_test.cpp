/*
 * Checks that blocking or unblocking raycasts on one transform also reaches a panel elsewhere that
 * listens through its PanelInputComponent.
 */
#include "menus/navigation/input_blocking.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class InputBlocking : public testing::Test, protected NavigationWorld {
 protected:
  InputBlocking() : NavigationWorld({"RaycastToggleSystem"}) {}

  // Parts are added after the entity is attached and before build runs, so build may look them up.
  template <class... Parts>
  Ref<GameObject> View(const char* name, const GameObject::Build& build = {}) {
    return Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      (object.AddComponent<Parts>(), ...);
      if (build) build(object);
    });
  }
};

TEST_F(InputBlocking, BlockingReachesEveryPanel) {
  auto panel = View<>("Panel", [](GameObject& object) {
    object.AddComponent<PanelInputComponent>()->Group = object.AddComponent<CanvasGroup>();
  });
  // No CanvasGroup is added to the cover here, although the checks below read one from it.
  auto cover = Add("Cover");
  RaycastBlockNotifier::UnblockAndNotify(*cover->GetTransform());
  EXPECT_FALSE(panel->GetComponent<CanvasGroup>()->BlocksRaycasts ||
               cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
  RaycastBlockNotifier::BlockAndNotify(*cover->GetTransform());
  EXPECT_TRUE(panel->GetComponent<CanvasGroup>()->BlocksRaycasts && cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
}

}  // namespace
}  // namespace game
