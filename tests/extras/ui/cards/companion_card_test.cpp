#include "extras/ui/cards/companion_card.h"

#include "ui/widget_world.h"

namespace game {
namespace {

TEST(CompanionCards, ACardGetsACompanionNamedAfterItsEntity) {
  struct CompanionNode : Node {
    Has<CompanionIdComponent> Of;
  };
  WidgetWorld world({"CompanionEntitySystem"});
  auto card = world.Make<CompanionCard>([](auto&, GameObject& object) { Ui::OwnEntity(object); });
  auto companions = IEngine::NodesOfType<CompanionNode>();
  ASSERT_EQ(companions.size(), 1u);
  EXPECT_EQ(companions[0].Entity->Name(), FormatText("Companion{0}", WidgetTree::EntityAround(*card)->Id()));
  EXPECT_EQ(world.Count("TypedEntityRefHolder"), 1);
}

}  // namespace
}  // namespace game
