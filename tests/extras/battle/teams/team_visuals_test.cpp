/*
 * Checks that a vehicle gets the models of its team, linked to its entity, and loses them with the
 * prefabs. The models are made when the prefabs join the vehicle, so the team is set first.
 */
#include "extras/battle/teams/team_visuals.h"

#include <gtest/gtest.h>

#include "battle/weapons/weapon_test.h"
#include "model/battle/team.h"

using namespace game;

namespace {

using TeamVisualsTest = WeaponTest<>;

}  // namespace

TEST_F(TeamVisualsTest, VehiclesHaveTheColourOfTheirSide) {
  auto prefab = [](std::string name) {
    return GameObject::Prefab(name, [](GameObject& object) { object.AddComponent<EntityLink>(); });
  };
  // Teams count from 1. There is no third prefab, so team 7 gets the second one as well.
  for (auto [team, name] : {std::pair{1, "First"}, {2, "Second"}, {7, "Second"}}) {
    IEntity* vehicle = world.Add({}).Vehicle;
    Give<TeamComponent>(vehicle, [&](auto& side) { side.Team = team; });
    Ref<TeamVisualPrefabs> prefabs = GameObject::Create("Hull")->AddComponent<TeamVisualPrefabs>();
    prefabs->Main = {prefab("First"), prefab("Second")};
    prefabs->Child = {prefab("FirstChild"), prefab("SecondChild")};
    vehicle->AddComponent(prefabs);
    // A copy, so that its references can still be tested when the prefabs have been removed.
    const TeamVisuals look = vehicle->GetComponentOf<TeamVisuals>();
    EXPECT_TRUE(look.Main->Name().starts_with(name)) << look.Main->Name();
    EXPECT_EQ(look.Main->GetComponent<EntityLink>()->OwnerEntity.get(), vehicle);
    EXPECT_EQ(look.Child->GetTransform()->Parent(), look.Main->GetTransform());
    vehicle->RemoveComponentOf<TeamVisualPrefabs>();
    // The model is gone after this frame at the latest, and the reference to it then tests as
    // false.
    world.Frame();
    EXPECT_FALSE(look.Main);
  }
}
