/*
 * Stamps each shot of a pellet weapon with the current frame and then announces its direction.
 * FireEvent stores the frame in the weapon and in its spread pattern. A later event sends the
 * direction: FireFollowEvent for weapons that shoot straight, ShotFinishedEvent for those that use
 * targeting. StraightShotMarker decides between the two, so a weapon takes one path only.
 */
#include "battle/weapons/firing/scattered_shots.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(FrameStampComponent);
REGISTER(StraightShotMarker);

namespace {

/// Announces the shots of weapons that fire pellets, with the direction and the frame of each shot.
class FrameStampSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<FrameStampComponent> Stamp;
    Has<SceneObjectComponent> Turret;
  };
  struct ScatteringNode : Node {
    Has<SpreadPattern> Pattern;
  };
  struct StraightNode : WeaponNode {
    Has<StraightShotMarker> IsStraight;
  };
  struct AimingNode : WeaponNode {
    Lacks<StraightShotMarker> Aims;
  };

  FrameStampSystem() {
    On<&FrameStampSystem::OnStamp>();
    On<&FrameStampSystem::OnSendFromObject>();
    On<&FrameStampSystem::OnSendFromTargeting>();
  }

  void OnStamp(FireEvent&, WeaponNode& weapon, Self<Optional<ScatteringNode>> scattering) {
    weapon.Stamp->Frame = Time::FrameCount();
    weapon.Stamp->NotifyChanged();
    // Sets the seed now, because the hits are calculated before the shot is drawn.
    if (scattering) scattering->Pattern->Seed = weapon.Stamp->Frame;
  }
  void OnSendFromObject(FireFollowEvent&, StraightNode& weapon) {
    Send(weapon.Turret->GameObject->GetTransform()->Forward(), weapon);
  }
  void OnSendFromTargeting(ShotFinishedEvent& pass, AimingNode& weapon) {
    // Without a best ray there is no direction, so no shot is announced, although the frame has
    // been stamped.
    if (pass.Data->Best) Send(pass.Data->Best->Direction, weapon);
  }

 private:
  void Send(const Vector3& direction, WeaponNode& weapon) {
    StampedDirectionEvent shot;
    shot.Direction = direction;
    // Reads the frame that OnStamp has stored, so the stamp must come first. Otherwise the shot
    // would carry the seed of the previous one.
    shot.Frame = weapon.Stamp->Frame;
    ScheduleEventOnNode(shot, weapon);
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 500, FrameStampSystem);

}  // namespace game
