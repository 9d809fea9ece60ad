/*
 * Switches the camera's mode markers, moves the watch marker between vehicles, and chooses the
 * object that stands for each visible vehicle. CameraTargetSystem gives a vehicle its view when
 * its parts are shown, points the view at the weapon's turret object while the turret is detached,
 * and returns it to the turret part afterwards. Adding the watch marker is also a signal: the
 * camera's flight code reacts to it according to the mode the camera is in, so the order of
 * leaving a mode and watching a vehicle matters.
 */
#include "battle/camera/modes/camera_modes.h"

#include "battle/camera/modes/camera_transition.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/skinned_mesh_renderer.h"

namespace game {

// Works in any mode and in none. A new mode's marker must be removed here too, or Enter would
// leave the camera in two modes at once.
void CameraModes::Leave(IEntity& camera) {
  camera.RemoveComponentIfPresent<FollowModeMarker>();
  camera.RemoveComponentIfPresent<OrbitModeMarker>();
  camera.RemoveComponentIfPresent<FreeModeMarker>();
  camera.RemoveComponentIfPresent<TransitionMarker>();
  camera.RemoveComponentIfPresent<SightModeMarker>();
}

namespace {

struct WatchedNode : Node {
  Has<CameraTargetMarker> IsWatched;
};

/// Selects the object of each vehicle that cameras look at. Lets the camera watch the player's own vehicle.
class CameraTargetSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<SceneObjectComponent> Model;
    Has<AttachedPartComponent> Turret;
  };
  struct OwnNode : ShownNode {
    Has<DriveInputComponent> Driver;
  };
  struct CameraNode : Node {
    Has<CameraTransitionState> Flight;
  };
  struct WreckNode : Node {
    Has<GameObjectComponent> View;
    Has<AttachedPartComponent> Turret;
    Has<TurretDetachedComponent> HasNoTurret;
  };
  struct WeaponNode : Node {
    Has<WeaponPartsComponent> Parts;
    Has<SceneObjectComponent> Turret;
  };

  CameraTargetSystem() {
    On<&CameraTargetSystem::AddView>();
    On<&CameraTargetSystem::RemoveView>();
    On<&CameraTargetSystem::LookAtWreck>();
    On<&CameraTargetSystem::LookAtNewGun>();
    On<&CameraTargetSystem::LookAwayFromGun>();
    On<&CameraTargetSystem::LookAtTurretAgain>();
    OnLate<&CameraTargetSystem::WatchOwnVehicle>();  // after the visible vehicle was placed
  }

  void AddView(ComponentAddedEvent&, ShownNode& vehicle) {
    Ref<Transform> turret = vehicle.Turret->Part->GetTransform();
    vehicle.Entity->AddComponentOf<HullRendererComponent>([&](auto& hull) {
      hull.Renderer = HullOf<SkinnedMeshRenderer>(vehicle, turret);  // excludes smoke and attached objects
      // Without a skinned mesh outside the turret, the first renderer of any kind outside it is
      // taken. The reference stays null if there is none.
      if (!hull.Renderer) hull.Renderer = HullOf<Renderer>(vehicle, turret);
    });
    vehicle.Entity->AddComponentOf<GameObjectComponent>([&](auto& view) { view.GameObject = turret->GetGameObject(); });
  }
  void RemoveView(ComponentRemovedEvent&, ShownNode& vehicle) {
    // AddView does not bring this marker back. A flight to a vehicle that is hidden on the way
    // finds no watched vehicle at its end, and the camera becomes free.
    vehicle.Entity->RemoveComponentIfPresent<CameraTargetMarker>();
    vehicle.Entity->RemoveComponentIfPresent<GameObjectComponent>();
    vehicle.Entity->RemoveComponentIfPresent<HullRendererComponent>();
  }
  /// Lets the camera look at the weapon's own turret object. The visible turret of a wreck is no longer on its mount,
  /// and the camera needs the mount.
  void LookAtWreck(ComponentAddedEvent&, WreckNode& vehicle, Joined<VehicleGroupComponent, NodeList<WeaponNode>> guns) {
    if (!guns.empty()) vehicle.View->GameObject = guns[0].Turret->GameObject;
  }
  // Covers a weapon that appears after the turret was detached. LookAtWreck covers one that was
  // there before.
  void LookAtNewGun(ComponentAddedEvent&, WeaponNode& gun, Joined<VehicleGroupComponent, WreckNode> vehicle) {
    vehicle->View->GameObject = gun.Turret->GameObject;
  }
  void LookAwayFromGun(ComponentRemovedEvent&, WeaponNode& gun, Joined<VehicleGroupComponent, WreckNode> vehicle) {
    // If a new weapon has already taken over the view, removing the old one must not change it.
    if (vehicle->View->GameObject == gun.Turret->GameObject) LookAtTurret(*vehicle);
  }
  void LookAtTurretAgain(ComponentRemovedEvent&, WreckNode& vehicle) { LookAtTurret(vehicle); }
  /// Places the camera behind the player's vehicle immediately, without a flight from the wreck or from another
  /// vehicle.
  void WatchOwnVehicle(ComponentAddedEvent&, OwnNode& vehicle, All<Optional<CameraNode>> camera) {
    // Watch does nothing for a vehicle that already has the marker, so the marker is removed first
    // and then added anew.
    CameraTarget::WatchNothing();
    // Without a mode, the camera matches none of the nodes that answer a new watch marker with a
    // flight. This must therefore happen before Watch.
    if (camera) CameraModes::Leave(*camera->Entity);
    CameraTarget::Watch(*vehicle.Entity);
  }

 private:
  static void LookAtTurret(WreckNode& vehicle) {
    // If the turret part is gone, the view keeps its last object.
    if (vehicle.Turret->Part) vehicle.View->GameObject = vehicle.Turret->Part->GetGameObject();
  }
  template <class Look>
  static Ref<Renderer> HullOf(const ShownNode& vehicle, const Ref<Transform>& turret) {
    for (const Ref<Look>& part : vehicle.Model->GameObject->GetComponentsInChildren<Look>(true)) {
      if (!part->GetTransform()->IsChildOf(turret)) return part;
    }
    return {};
  }
};

}  // namespace

void CameraTarget::WatchNothing() {
  for (WatchedNode& old : IEngine::NodesOfType<WatchedNode>()) old.Entity->RemoveComponentOf<CameraTargetMarker>();
}
void CameraTarget::Watch(IEntity& vehicle) {
  // Watching the same vehicle again adds no marker, so it does not restart a flight.
  if (vehicle.HasComponentOf<CameraTargetMarker>()) return;
  WatchNothing();
  vehicle.AddComponentOf<CameraTargetMarker>();
}

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraTargetSystem);

}  // namespace game
