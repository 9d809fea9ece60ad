/*
 * Creates side-coloured objects at a vehicle's position and destroys them when the vehicle loses
 * its prefabs component. The work runs in two stages. Spawning stores the new objects in a
 * component on the vehicle, and taking off only removes that component. Its removal then triggers
 * the handler that destroys the objects, so they also go when the component is removed in another
 * way.
 */
#include "extras/battle/teams/team_visuals.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "framework/system.h"
#include "model/battle/team.h"

namespace game {

REGISTER(TeamVisualPrefabs);
REGISTER(TeamVisualPrefab);

namespace {

/// Adds objects in the colour of the vehicle's side to each vehicle.
class TeamVisualsSystem : public EntityLookup {
 public:
  template <class Prefabs>
  struct VehicleNode : Node {
    Has<Prefabs> Look;
    Has<TeamComponent> Side;
    Has<RigidbodyComponent> Body;

    // Side 1 maps to prefab 0; every other value, including 0, maps to prefab 1, so the index
    // always fits the arrays of two.
    int Index() const { return Side->Team == 1 ? 0 : 1; }
    Vector3 Place() const { return Body->Transform()->Position(); }
  };
  // Matches vehicles that already have spawned objects; its removal event is the signal to destroy
  // them.
  struct PairNode : Node {
    Has<TeamVisuals> Look;
  };
  struct SingleNode : Node {
    Has<TeamVisual> Look;
  };
  TeamVisualsSystem() {
    On<&TeamVisualsSystem::SpawnPair>();
    On<&TeamVisualsSystem::SpawnSingle>();
    On<&TeamVisualsSystem::TakePairOff>();
    On<&TeamVisualsSystem::TakeSingleOff>();
    On<&TeamVisualsSystem::DestroyPair>();
    On<&TeamVisualsSystem::DestroySingle>();
  }

  void SpawnPair(ComponentAddedEvent&, VehicleNode<TeamVisualPrefabs>& vehicle) {
    const int side = vehicle.Index();
    // The position is read once and the rotation is neutral. Nothing here makes the object a child
    // of the vehicle.
    Ref<GameObject> main = Object::Instantiate(vehicle.Look->Main[side], vehicle.Place(), Quaternion::Identity);
    // The child is created under the main object's transform, so it moves with it.
    Ref<GameObject> child = Object::Instantiate(vehicle.Look->Child[side], main->GetTransform());
    // Lets code that finds this object get back to the vehicle. The prefab must have an
    // EntityLink, because the result is used without a test.
    main->GetComponent<EntityLink>()->OwnerEntity = vehicle.Entity->Share();
    vehicle.Entity->AddComponentOf<TeamVisuals>([&](auto& look) {
      look.Main = main;
      look.Child = child;
    });
  }
  void SpawnSingle(ComponentAddedEvent&, VehicleNode<TeamVisualPrefab>& vehicle) {
    Ref<GameObject> look =
        Object::Instantiate(vehicle.Look->Main[vehicle.Index()], vehicle.Place(), Quaternion::Identity);
    vehicle.Entity->AddComponentOf<TeamVisual>([&](auto& visual) { visual.Instance = look; });
  }

  // Does not destroy anything itself: removing TeamVisuals leads to DestroyPair.
  void TakePairOff(ComponentRemovedEvent&, VehicleNode<TeamVisualPrefabs>& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<TeamVisuals>();
  }
  void TakeSingleOff(ComponentRemovedEvent&, VehicleNode<TeamVisualPrefab>& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<TeamVisual>();
  }
  // Destroying the main object also destroys `Child`, which is below it in the hierarchy.
  void DestroyPair(ComponentRemovedEvent&, PairNode& vehicle) { Object::Destroy(vehicle.Look->Main); }
  void DestroySingle(ComponentRemovedEvent&, SingleNode& vehicle) { Object::Destroy(vehicle.Look->Instance); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TeamVisualsSystem);

}  // namespace game
