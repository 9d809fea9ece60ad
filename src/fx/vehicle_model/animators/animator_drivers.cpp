/*
 * Passes changes of an entity's components on to the animator flags and sounds of its model. The
 * two flag systems work alike: Start gives the driver its animator and then adds a marker, and the
 * nodes that switch the flag require this marker. The sound systems need no such preparation and
 * call the player directly, for control that is gained or lost and for shots.
 */
#include "fx/vehicle_model/animators/animator_drivers.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"

namespace game {

REGISTER(AnimatorBoolDriver);
REGISTER(SecondAnimatorBoolDriver);
REGISTER(SoundPlayerComponent);
REGISTER(TriggerPairAsset);
REGISTER(TriggerPairAssetB);

namespace {

/// A flag of weapons while they fire.
class BoolDriverSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<AnimatorBoolDriver> Driver;
  };
  // The marker is part of the node, so a weapon that already fires when its driver becomes ready
  // gets its flag as well.
  struct FiringNode : Node {
    Has<AnimatorBoolDriver> Driver;
    Has<BoolDriverReady> IsReady;
    Has<FiringState> IsFiring;
  };
  BoolDriverSystem() {
    On<&BoolDriverSystem::Start>();
    On<&BoolDriverSystem::SwitchOn>();
    On<&BoolDriverSystem::SwitchOff>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    // Must come before the marker: On and Off use the animator and the hash that Setup stores.
    node.Driver->Setup(node.Model->Animator);
    node.Entity->AddComponentIfAbsent<BoolDriverReady>();
  }
  void SwitchOn(ComponentAddedEvent&, FiringNode& node) { node.Driver->On(); }
  void SwitchOff(ComponentRemovedEvent&, FiringNode& node) { node.Driver->Off(); }
};

/// A flag of weapons while they have a target.
class SecondBoolDriverSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<SecondAnimatorBoolDriver> Driver;
  };
  // Has a marker of its own, so that neither flag waits for the driver of the other.
  struct AimingNode : Node {
    Has<SecondAnimatorBoolDriver> Driver;
    Has<SecondBoolDriverReady> IsReady;
    Has<CurrentTarget> Target;
  };
  struct VehicleNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  SecondBoolDriverSystem() {
    On<&SecondBoolDriverSystem::Start>();
    On<&SecondBoolDriverSystem::Rebind>();
    On<&SecondBoolDriverSystem::SwitchOn>();
    On<&SecondBoolDriverSystem::SwitchOff>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator);
    node.Entity->AddComponentIfAbsent<SecondBoolDriverReady>();
  }
  // Runs when a vehicle stops being destroyed, for each weapon in its group. Setup stores the
  // animator and the hash again but does not change the flag itself.
  void Rebind(ComponentRemovedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, NewNode>> weapon) {
    weapon->Driver->Setup(weapon->Model->Animator);
  }
  void SwitchOn(ComponentAddedEvent&, AimingNode& node) { node.Driver->On(); }
  void SwitchOff(ComponentRemovedEvent&, AimingNode& node) { node.Driver->Off(); }
};

/// Sounds of entities that fade in and out with them.
class PartSoundSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<SoundPlayerComponent> Sound;
  };
  struct DrivenNode : SoundNode {
    Has<ControlEnabledComponent> Drives;
  };
  // Builds on SoundNode, so models without a sound player get no link from here.
  struct RootNode : SoundNode {
    Has<ModelRootComponent> Root;
  };
  struct OwnerNode : Node {
    Has<OwnerRefComponent> Owner;
  };
  PartSoundSystem() {
    On<&PartSoundSystem::FadeInSound>();
    On<&PartSoundSystem::FadeOutSound>();
    On<&PartSoundSystem::LinkEntityRef>();
  }
  void FadeInSound(ComponentAddedEvent&, DrivenNode& node) {
    // The marker is there from the start of the fade-in until the fade-out begins, not until
    // silence.
    node.Entity->AddComponentIfAbsent<PartSoundPlaying>();
    node.Sound->Player->FadeIn();
  }
  void FadeOutSound(ComponentRemovedEvent&, DrivenNode& node) {
    node.Entity->RemoveComponentIfPresent<PartSoundPlaying>();
    node.Sound->Player->FadeOut();
  }
  void LinkEntityRef(ComponentAddedEvent&, RootNode& node, Self<OwnerNode> owner) {
    // The link sits on the root object of the model, so code that finds this object can get to the
    // entity of the owner.
    Ref<ModelEntityRef> link = node.Root->Root->GetGameObject()->AddComponent<ModelEntityRef>();
    link->Entity = owner->Owner->Owner;
    // An entity that has a link keeps it; the new one is then only on the game object.
    if (!node.Entity->HasComponentOf<ModelEntityRef>()) node.Entity->AddComponent(link);
  }
};

/// Sounds of weapons that start anew with each shot.
class SoundRestartSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<SoundPlayerComponent> Sound;
  };
  SoundRestartSystem() { On<&SoundRestartSystem::Restart>(); }
  void Restart(BarrelDirectionEvent&, SoundNode& node) {
    // Cuts off what is left from the previous shot. The order matters, since a stop after FadeIn
    // would silence the new one.
    node.Sound->Player->StopNow();
    node.Sound->Player->FadeIn();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BoolDriverSystem);
INSTALL("EffectsInstaller.Install", 500, SecondBoolDriverSystem);
INSTALL("EffectsInstaller.Install", 500, PartSoundSystem);
INSTALL("EffectsInstaller.Install", 500, SoundRestartSystem);

}  // namespace game
