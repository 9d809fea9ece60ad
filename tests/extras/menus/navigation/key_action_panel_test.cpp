#include "extras/menus/navigation/key_action_panel.h"

#include "battle/input/action_names.h"
#include "battle/input/input_bindings.h"
#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct OverviewKey : testing::Test, NavigationWorld {};

TEST_F(OverviewKey, OnlyTheKeyOfTheOverviewReachesTheTargetOfItsPanel) {
  const auto keys = std::make_shared<InputBindings>();
  ServiceRegistry::Instance().Register<IInputService>(keys);
  keys->RegisterBinding(std::make_shared<InputBinding>(
      InputBinding{.Query = {.Name = "Overlay", .Context = std::string(InputContexts::Start)},
                   .Action = {"Test", std::string(InputActionNames::Overlay)},
                   .Keys = {KeyCode::F1}}));
  keys->ActivateContext(InputContexts::Start);
  auto panel = Make<KeyActionPanel>();
  for (auto [key, target, sent] : {std::tuple{KeyCode::F1, false, 0}, {KeyCode::F2, true, 0}, {KeyCode::F1, true, 1}}) {
    panel->Target = target ? User.Share() : nullptr;
    TapKey(key);
    EXPECT_EQ(Count("PanelKeyEvent"), sent);
  }
}

}  // namespace
}  // namespace game
