/*
 * Saves camera views under the keypad's number keys and flies the camera back to them. PollKeys
 * decides when a key is released whether to save or to restore, and sends the event to the
 * camera's entity. For saving, the marker of the current mode selects the handler, so nothing is
 * saved during a flight or at a gun. Restoring a view of a vehicle takes two steps: Restore finds
 * the vehicle by its id and sends it the command, then Apply makes it the watched one and begins
 * the flight.
 */
#include "battle/camera/modes/camera_bookmarks.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/camera_transition.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/orbit_camera.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "ui/text_input/text_focus.h"

namespace game {

namespace {

/// Saves the camera's view under a key, and returns to this view later.
class CameraBookmarkSystem : public EntityLookup {
 public:
  struct InputNode : Node {
    Has<CameraBookmarkInput> Input;
  };
  struct CameraNode : Node {
    Has<CameraBookmarks> Bookmarks;
    Has<CameraTransitionState> Transition;
  };
  // Bookmarks are not restored while the camera is in sight mode.
  struct FlyingNode : CameraNode {
    Lacks<SightModeMarker> IsFree;
  };
  struct FollowNode : CameraNode {
    Has<FollowModeMarker> Mode;
    Has<FollowZoomComponent> Zoom;
  };
  struct OrbitNode : CameraNode {
    Has<OrbitModeMarker> Mode;
    Has<OrbitCameraState> Orbit;
  };
  struct FreeNode : CameraNode {
    Has<FreeModeMarker> Mode;
    Has<TransformComponent> Place;
  };
  struct VehicleNode : Node {
    Has<GameObjectComponent> View;
  };
  struct DriverNode : VehicleNode {
    Has<DriveInputComponent> Driver;
  };
  struct WatchedNode : VehicleNode {
    Has<CameraTargetMarker> IsWatched;
  };

  CameraBookmarkSystem() {
    On<&CameraBookmarkSystem::PollKeys>();
    On<&CameraBookmarkSystem::SaveFollow>();
    On<&CameraBookmarkSystem::SaveOrbit>();
    On<&CameraBookmarkSystem::SaveFree>();
    On<&CameraBookmarkSystem::Restore>();
    On<&CameraBookmarkSystem::Apply>();
  }

  void PollKeys(FrameEvent&, InputNode& camera) {
    if (TextFocus::IsEditingText()) return;
    // One flag serves all the keys. Pressing a key clears it, and holding the key together with
    // the Bookmark action sets it until the next press. The action may therefore be let go before
    // the key, and the release still saves.
    bool& isArmed = camera.Input->SaveArmed;
    for (int i = 0; i < static_cast<int>(CameraBookmarkKeys.size()); ++i) {
      KeyCode key = CameraBookmarkKeys[i];
      if (InputService->IsKeyDown(key)) isArmed = false;
      if (InputService->IsKeyHeld(key) && InputService->IsActionHeld(CameraActions::Bookmark)) isArmed = true;
      if (!InputService->IsKeyUp(key)) continue;
      if (isArmed) {
        Send<SaveCameraBookmark>(i, camera);
      } else {
        Send<RestoreCameraBookmark>(i, camera);
      }
    }
  }

  void SaveFollow(SaveCameraBookmark& event, FollowNode& camera, All<WatchedNode> target) {
    const FollowZoomCurve& curve = camera.Zoom->Curve;
    camera.Bookmarks->Slots[event.Index] =
        CameraCommand::Follow(target->View->GameObject, curve.Zoom(), curve.OffsetNormalized());
    // The id is kept beside the command because the vehicle's view object can be replaced, while
    // Restore must still find the same vehicle.
    camera.Bookmarks->Vehicles[event.Index] = target->Entity->Id();
  }
  void SaveOrbit(SaveCameraBookmark& event, OrbitNode& camera, All<WatchedNode> target) {
    camera.Bookmarks->Slots[event.Index] =
        CameraCommand::Orbit(target->View->GameObject, camera.Orbit->Distance, camera.Orbit->Rotation);
    camera.Bookmarks->Vehicles[event.Index] = target->Entity->Id();
  }
  void SaveFree(SaveCameraBookmark& event, FreeNode& camera) {
    camera.Bookmarks->Slots[event.Index] = CameraCommand::AtTransform(*camera.Place->Transform);
    // Removes the id that an earlier follow or orbit view left in this slot. If it were the
    // player's own, Restore would accept this free view while the player drives.
    camera.Bookmarks->Vehicles.Remove(event.Index);
  }

  /// Returns to a saved view. While the player drives, the view must show the player's own vehicle, because no key
  /// leads back to it.
  void Restore(RestoreCameraBookmark& event, FlyingNode& camera, All<NodeList<VehicleNode>> vehicles,
               All<Optional<DriverNode>> driver) {
    const CameraCommand* command = camera.Bookmarks->Slots.Find(event.Index);
    const EntityId* shown = camera.Bookmarks->Vehicles.Find(event.Index);
    // A free view has no id, so it is refused while the player drives.
    if (!command || (driver && (!shown || *shown != driver->Entity->Id()))) return;
    if (command->Kind == CameraCommand::Kinds::Pose) {
      // A vehicle that kept the marker would be skipped by a later Watch, and the camera would get
      // no event to fly back to it.
      CameraTarget::WatchNothing();
      CameraTransitionState::Begin(*camera.Entity, *command);
      return;
    }
    for (VehicleNode& vehicle : vehicles) {
      // If the saved vehicle is no longer there, the loop ends without a match and the camera
      // stays as it is.
      if (!shown || vehicle.Entity->Id() != *shown) continue;
      ApplyCameraBookmark apply;
      apply.Command = *command;
      apply.Command.Target = vehicle.View->GameObject;  // the view of a wreck is another object
      ScheduleEventOnNode(apply, vehicle);
      return;
    }
  }
  void Apply(ApplyCameraBookmark& event, VehicleNode& vehicle, All<CameraNode> camera) {
    // Must come before Begin, because the start of the flight computes its end from the watched
    // vehicle.
    CameraTarget::Watch(*vehicle.Entity);
    CameraTransitionState::Begin(*camera->Entity, event.Command);
  }

  static inline Injected<IInputService> InputService;

 private:
  template <class Event>
  void Send(int index, InputNode& camera) {
    Event event;
    event.Index = index;
    ScheduleEventOnNode(event, camera);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraBookmarkSystem);

}  // namespace game
