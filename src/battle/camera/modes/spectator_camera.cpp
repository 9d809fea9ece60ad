#include "battle/camera/modes/spectator_camera.h"

#include <algorithm>
#include <numeric>

#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/camera_transition.h"
#include "battle/camera/modes/orbit_camera.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"

namespace game {

REGISTER(CameraControlSettings);

std::size_t SpectatorCamera::PickNext(const std::vector<std::string>& names, std::optional<std::size_t> current,
                                      int step) {
  std::vector<std::size_t> sorted(names.size());
  std::iota(sorted.begin(), sorted.end(), 0);
  std::ranges::stable_sort(sorted, {}, [&](std::size_t i) -> const std::string& { return names[i]; });
  auto count = static_cast<std::ptrdiff_t>(sorted.size());
  std::ptrdiff_t place = current ? std::ranges::find(sorted, *current) - sorted.begin() : -1;
  if (place < 0 && step == 0) place = 0;  // no vehicle is watched yet: the previous one is the last in the list
  place += step == 1 ? 1 : step == 0 ? -1 : 0;
  return At(sorted, (place + count) % count);
}

namespace {

/// Lets a player without a vehicle watch other vehicles.
class SpectatorCameraSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<CameraTransitionState> Transition;
    Has<CameraTargetPose> Pose;
    Has<OrbitCameraState> Orbit;
    Has<ScreenshotComponent> Screenshot;
  };
  using NewCameraNode = WithoutMode<CameraNode>;
  using DriverNode = NodeWith<DriveInputComponent>;
  using VehicleNode = NodeWith<GameObjectComponent>;
  struct WatchedNode : VehicleNode {
    Has<CameraTargetMarker> IsWatched;
  };
  struct SeenVehicleNode : Node {
    Has<GameObjectComponent> View;
  };
  struct PlayerNode : Node {
    Has<NameComponent> Name;
  };
  using LocalPlayerNode = NodeWith<LocalPlayerComponent>;
  using DialogNode = NodeWith<DialogOpenMarker>;
  using ChatNode = NodeWith<ChatInputOpenMarker>;

  SpectatorCameraSystem() {
    OnLate<&SpectatorCameraSystem::BeginInFreeFlight>();  // after the visible vehicles were placed
    On<&SpectatorCameraSystem::FlyWithoutVehicle>();
    On<&SpectatorCameraSystem::ReadCycleInput>();
    On<&SpectatorCameraSystem::CycleTarget>();
    On<&SpectatorCameraSystem::FollowNewTarget>();
    On<&SpectatorCameraSystem::SwitchMode>();
    On<&SpectatorCameraSystem::Screenshot>();
  }

  /// The server shares all vehicles together. If none of these belongs to the player, the player is a spectator, and
  /// begins behind and above one of them.
  void BeginInFreeFlight(FrameEvent&, NewCameraNode& camera, All<NodeList<SeenVehicleNode>> vehicles,
                         All<Optional<DriverNode>> driver) {
    if (driver || vehicles.empty()) return;
    const Transform& vehicle = *vehicles[0].View->GameObject->GetTransform();
    const Quaternion down = Quaternion::Euler(20, vehicle.EulerAngles().Y, 0);
    camera.Pose->Pose = CameraOrbitMath::OrbitPose(vehicle, 25, down);
    ScheduleEventOnNode(CameraPoseRequest::Shared(), camera);
    CameraModes::Enter<FreeModeMarker>(*camera.Entity);
  }

  /// Lets the player fly when the watched vehicle was removed, such as the last wreck of a player with one life.
  void FlyWithoutVehicle(FrameEvent&, AnyOf<NodeWith<FollowModeMarker>, NodeWith<OrbitModeMarker>> camera,
                         All<Optional<NodeWith<CameraTargetMarker>>> watched, All<Optional<DriverNode>> driver) {
    if (!watched && !driver) CameraModes::Enter<FreeModeMarker>(*camera.Entity);
  }

  void ReadCycleInput(FrameEvent&, CameraNode& camera, All<Optional<DriverNode>> driver,
                      All<Optional<DialogNode>> dialog, All<Optional<ChatNode>> chat) {
    if (driver) return;
    const bool isTurned = camera.Entity->HasComponentOf<FreeModeMarker>();  // the right button turns the free camera
    auto isDown = [&](int button) {
      // Ignores clicks in the dialog and the chat, and the right button while it turns the free camera.
      if (dialog || chat || (isTurned && button == PointerAxes::RightButton)) return false;
      return Input::GetMouseButtonDown(button);
    };
    SpectatorCycleEvent cycle;
    if (InputService->IsActionTriggered(CameraActions::PreviousTarget) || isDown(PointerAxes::RightButton)) {
      cycle.Step = 0;
    } else if (InputService->IsActionTriggered(CameraActions::NextTarget) || isDown(PointerAxes::LeftButton)) {
      cycle.Step = 1;
    } else {
      return;
    }
    ScheduleEventOnNode(cycle, camera);
  }

  void CycleTarget(SpectatorCycleEvent& event, CameraNode&, All<NodeList<VehicleNode>> vehicles,
                   All<Optional<WatchedNode>> current, All<Optional<LocalPlayerNode>> spectator) {
    std::vector<IEntity*> candidates = Candidates(vehicles, current, spectator);
    if (candidates.empty()) return;
    std::ranges::sort(candidates, {}, [](const IEntity* vehicle) { return vehicle->Id(); });
    std::vector<std::string> names;
    for (IEntity* vehicle : candidates) names.push_back(NameOf(*vehicle));
    std::optional<std::size_t> place;
    if (current) place = std::ranges::find(candidates, current->Entity) - candidates.begin();
    IEntity* next = candidates[SpectatorCamera::PickNext(names, place, event.Step)];
    if (!current || next != current->Entity) ScheduleEventOfType<WatchVehicleEvent>(*next);
  }
  /// The camera stays in its mode, and flies to the new vehicle.
  void FollowNewTarget(WatchVehicleEvent&, VehicleNode& vehicle) { CameraTarget::Watch(*vehicle.Entity); }

  /// Switches from following to orbiting, then to free flight, then back to following. If no vehicle is watched, the
  /// camera chooses one, or flies freely if there is none.
  void SwitchMode(FrameEvent&, CameraNode& camera, All<Optional<DriverNode>> driver, All<Optional<WatchedNode>> current,
                  All<NodeList<VehicleNode>> vehicles) {
    if (driver || !InputService->IsActionTriggered(CameraActions::SwitchMode)) return;
    IEntity& entity = *camera.Entity;
    if (vehicles.empty()) {
      CameraModes::Enter<FreeModeMarker>(entity);
    } else if (!current) {
      SpectatorCycleEvent next;
      next.Step = 1;
      ScheduleEventOnNode(next, camera);
    } else if (entity.HasComponentOf<FollowModeMarker>()) {
      CopyOrbitRotation(camera);
      CameraModes::Enter<OrbitModeMarker>(entity);
    } else if (entity.HasComponentOf<OrbitModeMarker>()) {
      CameraModes::Enter<FreeModeMarker>(entity);
    } else if (entity.HasComponentOf<FreeModeMarker>()) {
      CameraTransitionState::Begin(entity, std::nullopt);
    }
  }

  /// Saves a screenshot. Each press of the key creates a new file.
  void Screenshot(FrameEvent&, CameraNode& camera) {
    if (!InputService->IsActionHeld(CameraActions::Screenshot)) return;
    int& number = camera.Screenshot->Number;
    if (InputService->IsActionTriggered(CameraActions::Screenshot)) {
      while (File::Exists(ScreenshotFile(number))) ++number;
    }
    try {
      AppPlatform::CaptureScreenshot(ScreenshotFile(number));
    } catch (const IoError& error) {
      Logger->Warn(FormatText("The screenshot is not saved: {0}", error.what()));
    }
  }

  static inline Injected<IInputService> InputService;

 private:
  static std::filesystem::path ScreenshotFile(int number) {
    return Application::LocalDataPath() / ("Battle " + std::to_string(number) + ".png");
  }
  static void CopyOrbitRotation(CameraNode& camera) { camera.Orbit->Rotation = camera.Pose->Pose.Rotation; }

  static std::string NameOf(IEntity& vehicle) {
    PlayerNode* player = GroupNodesOfType<PlayerGroupComponent, PlayerNode>(vehicle).First();
    return player ? ReplaceAll(player->Name->Name, ContactSign, "") : vehicle.Name();
  }

  /// Returns the vehicles of other players, or all vehicles if there are no others. Always includes the current
  /// vehicle.
  static std::vector<IEntity*> Candidates(const NodeList<VehicleNode>& vehicles, const Optional<WatchedNode>& current,
                                          const Optional<LocalPlayerNode>& spectator) {
    std::vector<IEntity*> all, others;
    for (VehicleNode& vehicle : vehicles) {
      all.push_back(vehicle.Entity);
      if (spectator && vehicle.Entity->IsInSameGroup<PlayerGroupComponent>(*spectator->Entity)) continue;
      others.push_back(vehicle.Entity);
    }
    std::vector<IEntity*>& candidates = others.empty() ? all : others;
    if (current && std::find(candidates.begin(), candidates.end(), current->Entity) == candidates.end()) {
      candidates.push_back(current->Entity);
    }
    return candidates;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SpectatorCameraSystem);

}  // namespace game
