/*
 * Checks components that work as requests: adding one to an entity spawns another entity, sends
 * unit records, raises selection events on a target or shares a component with it.
 */
#include "extras/menus/upgrades/entity_spawning.h"

#include "menus/items/item_use.h"
#include "menus/settings/language_page.h"
#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class ServerRequests : public ModuleTest {
 protected:
  ServerRequests()
      : ModuleTest({"SignalTargetSystem", "ComponentShareSystem", "UnitRecordSenderSystem", "TemplateSpawnSystem",
                    "RegisterCardTemplate"}) {}
};

TEST_F(ServerRequests, ASpawnedEntityHasTheTemplateOfItsSourceAndThePayload) {
  Engine()
      .CreateEntityWithTemplateType<LanguageCardTemplate>("languages/de")
      .AddComponentOf<SpawnRequestComponent>(
          [](auto& request) { request.Payload = std::make_shared<StackComponent>(); });
  // The payload's type identifies the spawned entity. Its code "de" shows that it was built from
  // the template and path of the entity that carried the request.
  const auto spawned = IEngine::NodesOfType<NodeWith<StackComponent>>();
  ASSERT_EQ(spawned.size(), 1u);
  EXPECT_EQ(spawned[0].Entity->GetComponentOf<LanguageCard>().Code, "de");
}

TEST_F(ServerRequests, RequestComponentsTakeEffectWhenAdded) {
  IEntity& crate = Entity("Crate");
  crate.AddComponentOf<OwnedQuantityComponent>().Quantity = 5;
  crate.AddComponentOf<UseOneRequestComponent>();
  crate.AddComponentOf<UseAllRequestComponent>();
  // The first request sends 1 and the second the whole quantity. It is still 5, so sending a
  // record does not lower the count here.
  EXPECT_THAT(Requests(), ElementsAre("UnitRecord, Crate, 1", "UnitRecord, Crate, 5"));

  Events.clear();
  crate.AddComponentOf<SignalTargetComponent>([&](auto& signal) { signal.Target = plate->OwnedItem; });
  EXPECT_THAT(Events, ElementsAre("RowSelectedEvent", "ItemSelectedEvent"));

  crate.AddComponentOf<ComponentLinkComponent>([&](auto& link) {
    link.Linked = crate.ShareComponentOf<OwnedQuantityComponent>();
    link.Target = user.Share();
  });
  EXPECT_EQ(user.GetComponentOf<OwnedQuantityComponent>().Quantity, 5);
  // The target holds the shared component only as long as the link exists.
  crate.RemoveComponentOf<ComponentLinkComponent>();
  EXPECT_FALSE(user.HasComponentOf<OwnedQuantityComponent>());
}

}  // namespace
