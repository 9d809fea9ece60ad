#include "extras/menus/navigation/input_blocking.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class InputBlocking : public testing::Test, protected NavigationWorld {
 protected:
  InputBlocking() : NavigationWorld({"RaycastToggleSystem"}) {}
};

TEST_F(InputBlocking, PanelsFollowBlockedAndUnblockedInput) {
  auto panel = View<PanelInputComponent>(
      "Panel", [](auto& input, GameObject& object) { input.Group = object.AddComponent<CanvasGroup>(); });
  auto cover = Add("Cover");
  RaycastBlockNotifier::UnblockAndNotify(*cover->GetTransform());
  EXPECT_FALSE(panel->Group->BlocksRaycasts || cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
  RaycastBlockNotifier::BlockAndNotify(*cover->GetTransform());
  EXPECT_TRUE(panel->Group->BlocksRaycasts && cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
}

}  // namespace
}  // namespace game
