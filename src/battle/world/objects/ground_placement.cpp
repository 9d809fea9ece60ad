/*
 * Puts battle objects on the ground, sizes and colours the display of their radius, and reports
 * when something touches them. A new position goes out as a GroundPointRequest, which
 * BattleObjectSystem answers with a GroundPointComponent; that component completes GroundedNode,
 * and PlaceOnGround then moves and tilts the root object. Size and colour are applied to children
 * of the same root. Touches become activation signals, and a time kept on the object holds back
 * repeats.
 */
#include "battle/teams/hostility.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/trigger_contacts.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(ObjectPositionComponent);
REGISTER(ObjectRadiusComponent);

namespace {

struct SetOffComponent : PlainComponent {
  // Far enough in the past that the first touch passes the pause even at time 0: 0 - (-1000) =
  // 1000 seconds.
  float Time = -1000;  // when the object was last set off, in seconds
};

/// Places battle objects on the ground, and shows their radius.
class GroundPlacementSystem : public EntityLookup {
 public:
  struct PlaceNode : Node {
    Has<ObjectPositionComponent> Place;
    Has<SpawnedRootComponent> Spawned;
  };
  struct ArmedNode : PlaceNode {
    Lacks<DestroyedComponent> HasNotGoneOff;
  };
  // An entity that has a radius but no place of its own. It needs the ground point of an object in
  // its group, so BroadcastPosition attaches it to that object's request.
  struct AreaNode : Node {
    Has<ObjectRadiusComponent> Area;
    Lacks<ObjectPositionComponent> BelongsToAnother;
  };
  struct GroundedNode : PlaceNode {
    Has<GroundPointComponent> Ground;
  };
  struct GroundedAreaNode : Node {
    Has<ObjectRadiusComponent> Area;
    Has<SpawnedRootComponent> Spawned;
    Has<GroundPointComponent> Ground;
  };

  // Leaves out entities that have a position of their own, so two battle objects that touch do not
  // set each other off.
  struct VisitorNode : Node {
    Lacks<ObjectPositionComponent> IsNoSuchObject;
  };
  struct PresentNode : Node {
    Has<SpawnedRootComponent> Spawned;
    Lacks<DestroyedComponent> HasNotGoneOff;
  };
  template <class Relation>
  struct MetNode : PresentNode {
    Has<Relation> IsKnown;
  };

  GroundPlacementSystem() {
    On<&GroundPlacementSystem::BroadcastPosition>();
    // Both handlers can react to the same entity. If this one ran first, it could use a ground
    // point that BroadcastPosition is about to replace.
    OnLate<&GroundPlacementSystem::PlaceOnGround>();  // after BroadcastPosition
    On<&GroundPlacementSystem::ScaleToRadius>();
    On<&GroundPlacementSystem::ShowSide>();
    On<&GroundPlacementSystem::SendActivationSignal>();
  }

  void BroadcastPosition(ComponentAddedEvent&, PlaceNode& object) {
    MendVector("the place of a battle object", object.Place->Position, 100000);
    // Searches the ground again: the point can belong to another object of the group, or to an earlier position.
    if (auto* ground = object.Entity->TryGetComponentOf<GroundPointComponent>())
      ground->FindBelow(object.Place->Position);
    GroundPointRequest request(object.Place->Position);
    auto areas = GroupNodesOfType<VehicleGroupComponent, AreaNode>(*object.Entity);
    // CastGroundPoint skips entities that already have a GroundPointComponent, so an object whose
    // point was refreshed above keeps that result.
    NewEvent(request).AttachNode(object).AttachNodes(areas).Schedule();
  }

  void PlaceOnGround(ComponentAddedEvent&, GroundedNode& object) {
    Transform& transform = *object.Spawned->Root->GetTransform();
    const GroundPointComponent& ground = *object.Ground;
    // Without ground the object goes to its given position and keeps its rotation, because the
    // method returns before the tilt.
    PhysicsUtil::SetPositionSafe(transform, ground.HasHit ? ground.Hit.Point : object.Place->Position);
    if (!ground.HasHit) return;
    PhysicsUtil::SetRotationSafe(transform, Quaternion::FromToRotation(Vector3::Up, ground.Hit.Normal));
  }

  void ScaleToRadius(ComponentAddedEvent&, GroundedAreaNode& object) {
    MendNumber("the radius of a battle object", object.Area->Radius, 0, 1000, 0);
    Ref<AreaMarker> marker = object.Spawned->Root->GetComponentInChildren<AreaMarker>();
    if (!marker) return;  // the object does not show its radius
    Ref<Transform> visual = marker->GetComponent<AreaMarkerVisual>()->GetTransform();
    // The diameter with a margin of half a metre around the radius: a radius of 5 gives (5 + 0.5)
    // * 2 = 11. With an old X scale of 0.1, X and Z both become 1.1. Z is taken from X, which
    // keeps the shape round, and the height stays as it was.
    float scale = (object.Area->Radius + 0.5f) * 2;
    Vector3 old = visual->LocalScale();
    visual->SetLocalScale({scale * old.X, old.Y, scale * old.X});
    // Lets code that starts from the marker's object find the entity.
    marker->GetGameObject()->AddComponent<AreaMarkerLink>()->Entity = object.Entity->Share();
  }

  void ShowSide(ComponentAddedEvent&, AnyOf<MetNode<FriendlyContactMarker>, MetNode<HostileContactMarker>> object) {
    const PresentNode& present = object;
    const Ref<AreaMarkerVisual> visual = present.Spawned->Root->GetComponentInChildren<AreaMarkerVisual>();
    if (!visual) return;
    const bool isHostile = object.Is<MetNode<HostileContactMarker>>();
    for (const Ref<Renderer>& look : visual->GetComponentsInChildren<Renderer>())
      look->Material()->SetColor(isHostile ? visual->HostileColor : visual->FriendlyColor);
  }

  /// Triggers an object when an entity of another side touches it. The vehicle touches it with several parts, but
  /// triggers it only once.
  void SendActivationSignal(AbilityContactEvent&, ArmedNode& object, VisitorNode& visitor) {
    constexpr float pause = 1;  // seconds; enough for the answer of the server
    // Comes before SetOffComponent is added, so a touch by the own side neither marks the object
    // nor starts the pause.
    if (TeamUtil::InSameGroup<TeamGroupComponent>(*object.Entity, *visitor.Entity)) return;
    object.Entity->AddComponentIfAbsent<SetOffComponent>();
    // A reference into the component, so the assignment below stores the time for the next
    // contact. After a touch at 12.0, one at 12.3 is dropped, and one at 13.0 passes if the object
    // still lacks DestroyedComponent.
    float& last = object.Entity->GetComponentOf<SetOffComponent>().Time;
    if (Time::Now() - last < pause) return;
    last = Time::Now();
    // Goes to the object alone, and HitAtObject turns it into a hit. The pair signal below also
    // carries the visitor.
    ScheduleEventOfTypeOnNode<ActivationSignal>(object);
    ActivationPairSignal pair;
    NewEvent(pair).AttachNode(object).AttachNode(visitor).Schedule();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, GroundPlacementSystem);

}  // namespace game
