#include "battle/hud/markers/followers.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

using Released = NodeWith<FollowerReleasedState>;
using InRange = NodeWith<FollowerInRangeState>;
using OutOfRange = NodeWith<FollowerOutOfRangeState>;
using Detached = NodeWith<FollowerDetachedState>;

struct FollowerNode : Node {
  Has<ScreenFollower> Follower;
  Has<FollowerDistanceComponent> Distance;
  Has<FollowerRangeComponent> Range;
  Has<FollowerStateMachineComponent> States;
};

template <class State>
struct FollowerIn : FollowerNode {
  Has<State> IsInState;
};

struct VehicleReturnedEvent : EcsEvent {};

class FollowerSpawnSystem : public EntityLookup {
 public:
  struct LivingNode : HudNodes::OtherVehicle {
    Lacks<DestroyedComponent> IsAlive;
  };
  struct WreckNode : HudNodes::OtherVehicle {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct FollowedNode : HudNodes::OtherVehicle {
    Has<FollowedMarker> IsFollowed;
    Has<TeamGroupComponent> Side;
  };
  struct RelatedNode : HudNodes::OtherVehicle {
    Has<RelationMarkerComponent> Relation;
  };
  struct CanvasNode : Node {
    Has<FollowerCanvas> Canvas;
    Has<FollowerColorsComponent> Colors;
  };
  using FreeForAllNode = NodeWith<FreeForAllMarker>;

  FollowerSpawnSystem() {
    On<&FollowerSpawnSystem::AddTrackedMarker>();
    On<&FollowerSpawnSystem::AwaitReturn>();
    On<&FollowerSpawnSystem::RemoveTrackedMarker>();
    OnArrival<&FollowerSpawnSystem::CreateFollower>(*this);
    On<&FollowerSpawnSystem::ColourByMarker>();
    On<&FollowerSpawnSystem::ColourByRelation>();
    On<&FollowerSpawnSystem::ColourAnew>();
    On<&FollowerSpawnSystem::Release>();
  }

  void AddTrackedMarker(AnyOf<ComponentAddedEvent, VehicleReturnedEvent>, LivingNode& vehicle) {
    vehicle.Entity->AddComponentIfAbsent<FollowedMarker>();
  }
  /// Delays the event, so that a wreck that is being deleted never receives it.
  void AwaitReturn(ComponentRemovedEvent&, WreckNode& vehicle) {
    NewEventOfType<VehicleReturnedEvent>().AttachNode(vehicle).ScheduleDelayed(0);
  }
  void RemoveTrackedMarker(ComponentAddedEvent&, WreckNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<FollowedMarker>();
  }

  void CreateFollower(EcsEvent&, FollowedNode& vehicle, All<CanvasNode> canvas) {
    auto object = Object::Instantiate(canvas->Canvas->FollowerPrefab, canvas->Canvas->GetTransform());
    IEntity& follower = *object->GetComponent<EntityBehaviour>()->Entity;
    follower.AddComponentOf<FollowerDistanceComponent>();
    follower.JoinGroup<VehicleGroupComponent>(vehicle.Group->Key);
    follower.JoinGroup<TeamGroupComponent>(vehicle.Side->Key);
    follower.AddComponentOf<FollowerStateMachineComponent>([](FollowerStateMachineComponent& states) {
      states.Machine.AddState<Released>();
      states.Machine.AddState<InRange>();
      states.Machine.AddState<OutOfRange>();
      states.Machine.AddState<Detached>();
    });
  }

  void ColourByMarker(ComponentAddedEvent&, FollowerNode& follower, OfSameVehicle<HudNodes::OtherVehicle> vehicle,
                      All<CanvasNode> canvas, All<FreeForAllNode>) {
    const bool standsOut = vehicle->Entity->HasComponentOf<StandoutMarker>();
    follower.Follower->SetColor(standsOut ? canvas->Colors->Secondary : canvas->Colors->Primary);
    follower.Follower->Pinned = false;
    follower.Follower->ShowPrimaryContent(*follower.Entity);
  }
  void ColourByRelation(ComponentAddedEvent&, FollowerNode& follower, OfSameVehicle<RelatedNode> vehicle,
                        All<CanvasNode> canvas, All<Optional<FreeForAllNode>> freeForAll) {
    if (!freeForAll) Colour(follower, *vehicle, *canvas);
  }
  /// Updates the colours when the relation becomes known, for example when the player joins a side.
  void ColourAnew(ComponentAddedEvent&, RelatedNode& vehicle, OfSameVehicle<NodeList<FollowerNode>> followers,
                  All<CanvasNode> canvas, All<Optional<FreeForAllNode>> freeForAll) {
    if (freeForAll) return;
    for (FollowerNode& follower : followers) Colour(follower, vehicle, *canvas);
  }

  void Release(ComponentRemovedEvent&, FollowedNode&, OfSameVehicle<NodeList<FollowerNode>> followers) {
    for (FollowerNode& follower : followers) follower.States->Machine.ChangeState<Released>();
  }

 private:
  static void Colour(const FollowerNode& follower, const RelatedNode& vehicle, const CanvasNode& canvas) {
    const std::uint8_t relation = vehicle.Relation->Kind;
    if (relation != 1 && relation != 2) return;
    follower.Follower->SetColor(relation == 1 ? canvas.Colors->Primary : canvas.Colors->Secondary);
    follower.Follower->Pinned = relation == 2;
    if (relation == 1) {
      follower.Follower->ShowPrimaryContent(*follower.Entity);
    } else {
      follower.Follower->ShowSecondaryContent(*follower.Entity);
    }
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, FollowerSpawnSystem);

class FollowerVisibilitySystem : public EntityLookup {
 public:
  struct LivingNode : FollowerNode {
    Lacks<FollowerReleasedState> IsNotReleased;
  };
  using DetachedNode = FollowerIn<FollowerDetachedState>;
  struct VanishingNode : HudNodes::OtherVehicle {
    Has<VanishingComponent> Vanishing;
    bool HasVanished() const { return Vanishing->Seen <= 0; }
  };
  using Vehicle = OfSameVehicle<Optional<VanishingNode>>;

  FollowerVisibilitySystem() {
    On<&FollowerVisibilitySystem::Start>();
    On<&FollowerVisibilitySystem::EnterInRange>();
    On<&FollowerVisibilitySystem::EnterDetached>();
    On<&FollowerVisibilitySystem::DetachWhenOtherEntity>();
    On<&FollowerVisibilitySystem::ShowWhenInRange>();
    On<&FollowerVisibilitySystem::HideWhenOutOfRange>();
    On<&FollowerVisibilitySystem::FadeInStep>();
    On<&FollowerVisibilitySystem::FadeOutStep>();
    On<&FollowerVisibilitySystem::FadeOutAndDestroyStep>();
    On<&FollowerVisibilitySystem::DestroyFollowerObject>();
    On<&FollowerVisibilitySystem::RemoveMarker>();
  }

  void Start(ComponentAddedEvent&, FollowerNode& follower) {
    follower.Follower->SetAlpha(0);
    follower.States->Machine.ChangeState<InRange>();
  }
  void EnterInRange(FollowerFocusEndedEvent&, HudNodes::Battle&, All<NodeList<DetachedNode>> followers) {
    for (DetachedNode& follower : followers) follower.States->Machine.ChangeState<InRange>();
  }
  void EnterDetached(ComponentAddedEvent&, HudNodes::EndedBattle&, All<NodeList<LivingNode>> followers) {
    for (LivingNode& follower : followers) Detach(follower);
  }
  void DetachWhenOtherEntity(FollowerFocusEvent&, HudNodes::OtherVehicle& focus, All<NodeList<LivingNode>> followers) {
    for (LivingNode& follower : followers) {
      if (!follower.Entity->IsInSameGroup<VehicleGroupComponent>(*focus.Entity)) Detach(follower);
    }
  }

  void ShowWhenInRange(FrameEvent&, FollowerIn<FollowerOutOfRangeState>& follower, Vehicle vehicle) {
    if (vehicle && vehicle->HasVanished()) return;
    if (follower.Follower->Pinned || follower.Range->SqrRange > follower.Distance->SqrCameraDistance)
      follower.States->Machine.ChangeState<InRange>();
  }
  void HideWhenOutOfRange(FrameEvent&, FollowerIn<FollowerInRangeState>& follower, Vehicle vehicle) {
    const bool isFar = !follower.Follower->Pinned && follower.Distance->SqrCameraDistance > follower.Range->SqrRange;
    if (isFar || (vehicle && vehicle->HasVanished())) follower.States->Machine.ChangeState<OutOfRange>();
  }

  void FadeInStep(FrameEvent& frame, FollowerIn<FollowerInRangeState>& follower) {
    follower.Distance->HasRoom ? FadeIn(*follower.Follower, frame.DeltaTime)
                               : FadeOut(*follower.Follower, frame.DeltaTime);
  }
  void FadeOutStep(FrameEvent& frame, FollowerIn<FollowerOutOfRangeState>& follower, Vehicle vehicle) {
    if (!follower.Follower->Pinned || (vehicle && vehicle->HasVanished())) FadeOut(*follower.Follower, frame.DeltaTime);
  }
  void FadeOutAndDestroyStep(FrameEvent& frame, FollowerIn<FollowerReleasedState>& follower) {
    FadeOut(*follower.Follower, frame.DeltaTime);
    if (follower.Follower->Alpha() <= 0) SceneObjectUtil::Discard(follower.Follower->GetGameObject());
  }

  /// Destroys the markers of removed vehicles immediately, without fading.
  void DestroyFollowerObject(ComponentRemovedEvent&, HudNodes::OtherVehicle&,
                             OfSameVehicle<NodeList<FollowerNode>> followers) {
    for (FollowerNode& follower : followers) SceneObjectUtil::Discard(follower.Follower->GetGameObject());
  }
  void RemoveMarker(ComponentRemovedEvent&, HudNodes::OtherVehicle& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<FollowedMarker>();
  }

 private:
  static void Detach(LivingNode& follower) { follower.States->Machine.ChangeState<Detached>(); }
  static void AddAlpha(ScreenFollower& follower, float delta) {
    follower.SetAlpha(Mathf::Clamp01(follower.Alpha() + delta));
  }
  static void FadeIn(ScreenFollower& follower, float seconds) {
    if (follower.Alpha() < 1) AddAlpha(follower, follower.FadeInRate * seconds);
  }
  static void FadeOut(ScreenFollower& follower, float seconds) { AddAlpha(follower, -follower.FadeOutRate * seconds); }
};
INSTALL("HudInstaller.RegisterSystems", 500, FollowerVisibilitySystem);

Ref<GameObject> FollowerPrefab() {
  return GameObject::Prefab("Follower", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    auto follower = object.AddComponent<ScreenFollower>();
    follower->FadeInRate = follower->FadeOutRate = 2;
    follower->PrimaryContent = follower->SecondaryContent = FollowerContentPrefab();
    follower->TintGraphic = Ui::Picture(object, "Tint");  // a line below the name
    Ui::Place(*follower->TintGraphic->GetGameObject(), {0.5f, 0.5f}, {0, -1}, {144, 2});
    object.AddComponent<FollowerRangeComponent>();
    Ui::OwnEntity(object);
  });
}

void BuildFollowers(GameObject& canvas) {
  canvas.AddComponent<FollowerCanvas>()->FollowerPrefab = FollowerPrefab();
  canvas.AddComponent<FollowerColorsComponent>();
}
const bool isPart = HudCanvases::InWorld(&BuildFollowers, 10);

}  // namespace

REGISTER(FollowerReleasedState);
REGISTER(FollowerInRangeState);
REGISTER(FollowerOutOfRangeState);
REGISTER(FollowerDetachedState);
REGISTER(StandoutMarker);
REGISTER(FollowerFocusEvent);
REGISTER(FollowerFocusEndedEvent);

}  // namespace game
