/*
 * Plays the game by holding keys and invoking buttons. In a battle, `Drive` looks for the nearest
 * enemy in each frame, turns the turret and the hull towards it and fires, while other handlers
 * count the shots and hits of the player's vehicle in `ShotRecord`. In the menu, `SelfPlaySystem`
 * goes to the home screen and presses the button that leads to a battle. The switches in
 * `SelfDrive` are shared by both systems and are read on each call, so they can change during a
 * run.
 */
#include "app/autopilot/self_drive.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "framework/system.h"
#include "model/battle/battle_search.h"
#include "model/groups.h"
#include "model/user/current_user.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

bool& SelfDrive::IsOn() {
  static PerRun<bool> isOn = false;
  return isOn;
}

bool& SelfDrive::PressesPlay() {
  static PerRun<bool> pressesPlay = false;
  return pressesPlay;
}

ShotRecord& ShotRecord::Current() {
  static PerRun<ShotRecord> record;
  return record;
}

namespace {

class SelfDriveSystem : public EntityLookup {
 public:
  // Includes the enabled control, so the vehicle is driven while it may be controlled, and `LetGo`
  // runs when that ends.
  struct OwnNode : Node {
    Has<DriveInputComponent> Own;
    Has<RigidbodyComponent> Body;
    Has<ControlEnabledComponent> Control;
    Has<TeamGroupComponent> Side;
  };
  using OwnVehicleNode = NodeWith<DriveInputComponent>;
  struct TurretNode : Node {
    Has<WeaponKindComponent> Kind;
    Has<SceneObjectComponent> Turret;
  };
  using WeaponNode = NodeWith<WeaponKindComponent>;
  // Does not exclude the player's own side or vehicle; `Drive` does that by comparing the team
  // keys. Destroyed vehicles do not match.
  struct EnemyNode : Node {
    Has<RigidbodyComponent> Body;
    Has<TeamGroupComponent> Side;
    Has<PartsShownMarker> Shown;
    Lacks<DestroyedComponent> Alive;
  };

  SelfDriveSystem() {
    On<&SelfDriveSystem::Drive>();
    On<&SelfDriveSystem::LetGo>();
    On<&SelfDriveSystem::CountShot>();
    On<&SelfDriveSystem::CountHits>();
  }

  void Drive(FrameEvent& frame, OwnNode& own, Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets,
             All<NodeList<EnemyNode>> vehicles) {
    if (!SelfDrive::IsOn() || turrets.empty()) return;
    // Speed times frame time: 10 m/s during 0.02 s adds 0.2 m. This comes before the search, so it
    // also counts when there is no enemy.
    ShotRecord::Current().Distance += own.Body->Rigidbody->Velocity().Magnitude() * frame.DeltaTime;
    const Ref<Transform> hull = own.Body->Transform();
    // The zero vector stands for "no enemy found yet".
    Vector3 way;
    for (EnemyNode& other : vehicles) {
      if (other.Side->Key == own.Side->Key) continue;
      const Vector3 toOther = other.Body->Transform()->Position() - hull->Position();
      if (way == Vector3() || toOther.Magnitude() < way.Magnitude()) way = toOther;
    }
    if (way == Vector3()) return;

    // A positive angle means that the enemy is to the right. The ranges overlap on purpose of the
    // fire key: at 2.5 degrees the turret still turns and the weapon already fires, at 1 degree it
    // only fires.
    const float aim = AngleTo(turrets[0].Turret->GameObject->GetTransform()->Forward(), way);
    Hold(KeyCode::Z, aim < -2);
    Hold(KeyCode::X, aim > 2);
    Hold(KeyCode::Space, std::abs(aim) < 3);

    // A vehicle that is stuck drives backwards for a moment.
    const float now = Time::Now();
    // More than a second without a call means that driving starts afresh. `lastMove` is then
    // reset, or the pause itself would look like being stuck.
    const bool hasJustBegun = now - std::exchange(lastDrive, now) > 1;
    if (hasJustBegun || own.Body->Rigidbody->Velocity().Magnitude() > 1) lastMove = now;
    // If the last movement was at 10.0, then at 11.6 the vehicle starts to back until 13.1. Moving
    // `lastMove` to that time keeps the next frames from extending the phase again and again.
    if (now - lastMove > 1.5f) {
      backUntil = now + 1.5f;
      lastMove = backUntil;
    }
    const bool isBacking = now < backUntil;
    const float turn = AngleTo(hull->Forward(), way);
    // While backing, A is held too, so that the vehicle leaves the obstacle with another heading.
    // Otherwise an enemy at 30 degrees means W and D together, and one at 90 degrees means D
    // alone, to turn on the spot first.
    Hold(KeyCode::S, isBacking);
    Hold(KeyCode::W, !isBacking && std::abs(turn) < 60);
    Hold(KeyCode::A, isBacking || turn < -10);
    Hold(KeyCode::D, !isBacking && turn > 10);
  }

  // Without this the keys would stay down after control is lost. When the autopilot is off, the
  // keys belong to the player and are left alone.
  void LetGo(ComponentRemovedEvent&, OwnNode&) {
    if (!SelfDrive::IsOn()) return;
    for (KeyCode key : {KeyCode::W, KeyCode::A, KeyCode::S, KeyCode::D, KeyCode::Z, KeyCode::X, KeyCode::Space}) {
      Hold(key, false);
    }
  }

  // The join through the vehicle group limits the count to weapons of the player's vehicle.
  void CountShot(FireEvent&, WeaponNode&, Joined<VehicleGroupComponent, OwnVehicleNode>) {
    ++ShotRecord::Current().Shots;
  }
  void CountHits(HitListEvent& event, WeaponNode&, Joined<VehicleGroupComponent, OwnVehicleNode>) {
    // One event can carry several hits, so `Hits` can exceed `Shots`.
    ShotRecord::Current().Hits += static_cast<int>(event.Hits.size());
  }

 private:
  static float AngleTo(Vector3 forward, Vector3 way) {  // degrees, clockwise seen from above
    // Without the height, an enemy on a hill straight ahead is still at 0 degrees.
    forward.Y = way.Y = 0;
    return Vector3::SignedAngle(forward, way, Vector3::Up);
  }
  static void Hold(KeyCode key, bool isDown) {
    // Acts on a change only, so a key held over many frames is pressed once.
    if (Input::GetKey(key) != isDown) isDown ? Press(key) : Release(key);
  }

  // With -2, even a first call at time 0 counts as a fresh start, because 0 - (-2) is more than 1.
  float lastDrive = -2, lastMove = 0, backUntil = 0;  // seconds
};
INSTALL("BattleInstaller.Install", 500, SelfDriveSystem);

/// Presses the play button after the menu has been open for a second, and "Ready" when a battle is found.
class SelfPlaySystem : public EntityLookup {
 public:
  SelfPlaySystem() { On<&SelfPlaySystem::Play>(); }

  void Play(FrameEvent& frame, NodeWith<ScreenStateManager>& menu, All<NodeWith<CurrentUserComponent>>,
            All<NodeList<NodeWith<SearchComponent>>> searches) {
    if (!SelfDrive::IsOn() && !SelfDrive::PressesPlay()) return;
    // The timer also spaces the attempts: after each one, another second has to pass.
    if ((waited += frame.DeltaTime) < 1) return;
    waited = 0;
    if (searches.empty() && menu.Its->State() != ScreenState::Home) return menu.Its->ClearHistoryAndGoHome();
    // These paths follow the object names in the menu, so renaming an object there requires a
    // change here.
    auto button = menu.Its->GetTransform()->Find(searches.empty() ? "Screens/Home/Play"
                                                                  : "Panels/PlayPanelHolder/PlayPanel/Buttons/Ready");
    // A button that is hidden is not pressed; the next attempt checks again.
    if (button->GetGameObject()->ActiveInHierarchy()) button->GetComponent<Button>()->OnClick.Invoke();
  }

 private:
  float waited = 0;  // seconds
};
INSTALL("ModeSelectionInstaller.Install", 500, SelfPlaySystem);

}  // namespace
}  // namespace game
