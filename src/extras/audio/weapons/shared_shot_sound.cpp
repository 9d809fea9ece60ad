#include "extras/audio/weapons/shared_shot_sound.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

REGISTER(OneShotPrefabComponent);

namespace {

/// Plays the sound of a vehicle's shots, if one of the vehicle's weapons has a target.
class OneShotSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<OneShotPrefabComponent> Sound;
  };
  struct TargetNode : Node {
    Has<CurrentTarget> Target;
  };
  OneShotSystem() { On<&OneShotSystem::PlayWhenAny>(); }
  void PlayWhenAny(BarrelDirectionEvent&, SoundNode& node, Joined<VehicleGroupComponent, NodeList<TargetNode>> aiming) {
    if (!aiming.empty()) ThrottledOneShot::TryPlay(node.Sound->Prefab);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, OneShotSystem);

}  // namespace game
