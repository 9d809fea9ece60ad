/*
 * Keeps one sound per beam weapon at the point that the beam hits. Spawn creates the player under
 * the turret, and while the weapon fires, the target handlers move it and choose between ClipA for
 * a target and ClipB for anything else. The fades follow the firing state and the appearance of
 * the vehicle. UsingA records which clip is in use. BeamNode does not guarantee a Player, so the
 * handlers test it first.
 */
#include "audio/weapons/positioned_loop.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(PositionedLoopSound);

namespace {

/// Plays a sound where the player's beam ends.
class PositionedLoopSoundSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<PositionedLoopSound> Sound;
    Has<SceneObjectComponent> Turret;
  };
  struct TargetNode : Node {
    Has<PositionedLoopSound> Sound;
    Has<CurrentTarget> Target;
  };
  struct BeamNode : TargetNode {
    Has<TriggerFiringState> IsFiring;
  };

  PositionedLoopSoundSystem() {
    On<&PositionedLoopSoundSystem::Spawn>();
    On<&PositionedLoopSoundSystem::FadeIn>();
    On<&PositionedLoopSoundSystem::FadeInAgain>();
    On<&PositionedLoopSoundSystem::FadeOut>();
    On<&PositionedLoopSoundSystem::BeginOnTarget>();
    On<&PositionedLoopSoundSystem::FollowTarget>();
    On<&PositionedLoopSoundSystem::EndOnTarget>();
  }

  void Spawn(ComponentAddedEvent&, WeaponNode& weapon) {
    const Ref<Transform> place = weapon.Turret->GameObject->GetTransform();
    weapon.Sound->Player = Object::Instantiate(weapon.Sound->Prefab, place->Position(), place->Rotation(), place)
                               ->GetComponent<SoundPlayer>();
  }
  void FadeIn(ComponentAddedEvent&, BeamNode& weapon) {
    if (weapon.Sound->Player) weapon.Sound->Player->FadeIn();
  }
  /// Starts the sound when the vehicle appears, because it was silent until then.
  void FadeInAgain(ComponentAddedEvent& event, NodeWith<PartsShownMarker>&,
                   Each<Joined<VehicleGroupComponent, BeamNode>> weapon) {
    FadeIn(event, *weapon);
  }
  void FadeOut(ComponentRemovedEvent&, BeamNode& weapon) {
    if (weapon.Sound->Player) weapon.Sound->Player->FadeOut();
  }

  void BeginOnTarget(ComponentAddedEvent&, BeamNode& weapon) {
    if (!weapon.Sound->Player) return;
    // Restarts without comparing UsingA, which can still hold the value of the previous beam.
    Restart(*weapon.Sound, weapon.Target->Target.has_value());
    PlaceAt(*weapon.Sound, *weapon.Target);
  }
  void FollowTarget(TargetUpdateEvent& event, BeamNode& weapon) {
    if (!weapon.Sound->Player) return;
    const bool hasTarget = event.Target.has_value();
    // Restarts only when the beam moves onto or off a target. For updates with no target, a target
    // and another target, only the second restarts the sound, while all three go on to PlaceAt.
    if (hasTarget != weapon.Sound->UsingA) Restart(*weapon.Sound, hasTarget);
    PlaceAt(*weapon.Sound, event);
  }
  // Uses TargetNode, which does not need the firing state: releasing the trigger leads only to
  // FadeOut, while the loss of CurrentTarget cuts the sound at once and returns the player to the
  // turret's origin.
  void EndOnTarget(ComponentRemovedEvent&, TargetNode& weapon) {
    const Ref<SoundPlayer>& player = weapon.Sound->Player;
    if (!player) return;
    player->StopNow();
    player->GetTransform()->SetLocalPosition(Vector3::Zero);
  }

 private:
  static void Restart(PositionedLoopSound& sound, bool onTarget) {
    sound.UsingA = onTarget;
    // The clip is exchanged between stop and start, so that PlayNow begins with the new one.
    sound.Player->StopNow();
    sound.Player->Source->Clip = onTarget ? sound.ClipA : sound.ClipB;
    sound.Player->PlayNow();
  }
  /// `place` has an optional target and an optional surface.
  static void PlaceAt(const PositionedLoopSound& sound, const auto& place) {
    const Ref<Transform> player = sound.Player->GetTransform();
    if (place.Target) player->SetPosition(place.Target->Position);
    // Comes second, so a surface point wins over the target position if both are set. With
    // neither, the player stays where it was.
    if (place.Surface) player->SetPosition(place.Surface->Point);
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, PositionedLoopSoundSystem);

}  // namespace game
