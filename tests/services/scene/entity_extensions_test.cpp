/*
 * Checks the helpers that change an entity's components by a group of classes or by the entity's
 * id. In a group at most one class stays on the entity, and a switch to a class that is already
 * there changes nothing. Markers added by id come with a ListedEntryMarker, which also decides
 * whether they may be removed by id.
 */
#include "services/scene/entity_extensions.h"

#include <gtest/gtest.h>

#include "framework/engine_world.h"

using namespace game;

namespace {

struct Idle : PlainComponent {
  int Number = 0;
};
struct Busy : PlainComponent {};
struct VeryBusy : Busy {};
struct Friend : PlainComponent {};

}  // namespace

TEST(EntityExtensions, AddingAStateRemovesTheOtherStates) {
  auto world = EngineWorld::With<>();
  const EntityExtensions::Group states{&ClassOf<Idle>(), &ClassOf<Busy>(), &ClassOf<VeryBusy>()};
  IEntity& entity = world.Make<Idle, VeryBusy>();
  // VeryBusy derives from Busy, but counts as a different state.
  EntityExtensions::AddComponentOfType<Busy>(entity, states);
  EXPECT_TRUE(entity.HasComponentOf<Busy>());
  EXPECT_FALSE(entity.HasComponentOf<Idle>());
  EXPECT_FALSE(entity.HasComponentOf<VeryBusy>());

  // This pointer is kept so that the address can show later which of the two Idle objects is on
  // the entity.
  auto idle = std::make_shared<Idle>();
  EntityExtensions::SwitchComponent(entity, idle, states);
  EntityExtensions::SwitchComponent(entity, std::make_shared<Idle>(), states);
  EXPECT_EQ(&entity.GetComponentOf<Idle>(), idle.get());  // the existing component stays
  EXPECT_FALSE(entity.HasComponentOf<Busy>());
  // The null component is refused before a state is removed, so Idle is still there afterwards.
  EXPECT_THROW(EntityExtensions::SwitchComponent(entity, nullptr, states), NullReferenceError);
  EXPECT_TRUE(entity.HasComponentOf<Idle>());
}

TEST(EntityExtensions, ListMarkersAreAddedAndRemovedTogether) {
  auto world = EngineWorld::With<>();
  IEntity& entity = world.Make<>();
  EntityExtensions::AddMarkerById<Friend>(entity.Id());
  EntityExtensions::AddMarkerById<Friend>(entity.Id() + 1);  // an unknown id is ignored
  EXPECT_TRUE(entity.HasComponentOf<ListedEntryMarker>());
  EntityExtensions::RemoveMarkerById<Friend>(entity.Id());
  EXPECT_FALSE(entity.HasComponentOf<Friend>());
  EXPECT_FALSE(entity.HasComponentOf<ListedEntryMarker>());

  entity.AddComponentOf<Friend>();
  EntityExtensions::RemoveMarkerById<Friend>(entity.Id());
  EXPECT_TRUE(entity.HasComponentOf<Friend>());  // not added by AddMarkerById, so not removed
}
