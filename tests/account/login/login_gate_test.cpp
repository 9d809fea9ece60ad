#include "account/login/login_gate.h"

#include <gtest/gtest.h>

#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "model/session.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct SessionGate : testing::Test, NavigationWorld {
  SessionGate() : NavigationWorld({"PanelShowHideSystem"}) {}
};

TEST_F(SessionGate, LoginScreenAppearsInANewSessionWithoutAUser) {
  auto gate = Make<PanelObjectComponent>([](auto& made, GameObject& object) {
    made.PanelObject = Ui::Hidden(object, "Login");
    Ui::OwnEntity(object);
  });
  With(SessionComponent());
  EXPECT_FALSE(Shown("Login"));
  User.RemoveComponentOf<CurrentUserComponent>();
  With(SessionComponent());
  EXPECT_TRUE(Shown("Login"));
  gate->GetGameObject()->SetActive(false);
  EXPECT_FALSE(gate->PanelObject->ActiveSelf());
}

}  // namespace
}  // namespace game
