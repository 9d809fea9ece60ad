#include "account/login/login_gate.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/value_forwarding.h"
#include "model/session.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct SessionGate : testing::Test, NavigationWorld {
  SessionGate() : NavigationWorld({"LinkedValuesSystem", "LinkedRefSystem", "PanelShowHideSystem"}) {
    Watch<LinkedValuesEvent>([this](auto& event, IEntity&) { sent.emplace_back(event.First, event.Second); });
  }
  IEntity& Value(int value) { return With(Of<ForwardedValueComponent>(value)); }

  std::vector<std::pair<std::int64_t, std::int64_t>> sent;
};

TEST_F(SessionGate, ANewSessionWithoutAUserOpensTheGate) {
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
