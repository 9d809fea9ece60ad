/*
 * Spawns weapon, sight and module sounds at the models of their entities and plays them as state
 * components come and go. Most systems work in two steps: a mount handler creates the sound once
 * the model exists, and state handlers then start or stop it. Since a state can arrive before the
 * sound, handlers check for a missing source or run late. Several systems also react to
 * `PartsShownMarker`, to start the sounds of states that began before the vehicle appeared. Module
 * sounds differ: they are requested from a pool at each activation.
 */
#include "audio/weapons/weapon_sounds.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/slot_use.h"

namespace game {

REGISTER(IdleLoopSlot);
REGISTER(FiringLoopSlot);
REGISTER(SpinUpSlot);
REGISTER(SpinLoopSlot);
REGISTER(SightLoopSlot);
REGISTER(TargetLoopSlot);
REGISTER(HoldLoopSlot);
REGISTER(FullChargeSlot);
REGISTER(QuartetSoundPrefabs);
REGISTER(QuartetSoundSettings);
REGISTER(PooledSoundSettings);

namespace {

// When a vehicle appears, the sounds of its current states start.
using ShownNode = NodeWith<PartsShownMarker>;
template <class N>
using EachWeapon = Each<Joined<VehicleGroupComponent, N>>;

/// Attaches a sound to the model of its entity, and plays it while the entity has a state.
template <class Slot, class State>
class StateSoundSystem : public EntityLookup {
 public:
  struct MountNode : Node {
    Has<Slot> Sound;
    Has<SceneObjectComponent> Model;
  };
  struct StateNode : MountNode {
    Has<State> Is;
  };
  StateSoundSystem() {
    On<&StateSoundSystem::Attach>();
    On<&StateSoundSystem::Play>();
    On<&StateSoundSystem::PlayAgain>();
    On<&StateSoundSystem::Stop>();
  }

  void Attach(ComponentAddedEvent&, MountNode& node) {
    node.Sound->SpawnInto(node.Model->GameObject->GetTransform());
    // A state that was there before the sound found no source in `Play`, so its sound has to begin
    // here.
    if (const State* state = node.Entity->template TryGetComponentOf<State>()) Begin(*node.Sound, *state);
  }
  void Play(ComponentAddedEvent&, StateNode& node) {
    // Skipping is harmless while there is no source, because `Attach` looks for the state itself
    // when it creates one.
    if (node.Sound->Source) Begin(*node.Sound, *node.Is);
  }
  void PlayAgain(ComponentAddedEvent& event, ShownNode&, EachWeapon<StateNode> weapon) { Play(event, *weapon); }
  void Stop(ComponentRemovedEvent&, StateNode& node) {
    if (node.Sound->Source) node.Sound->Stop();
  }

 private:
  // The base type of the slot selects the overload: a `SoundSlot` starts at once, while a
  // `PlayerSlot` fades in.
  static void Begin(SoundSlot& sound, const State& state) {
    if (IsHeard(state)) sound.Play();
  }
  static void Begin(PlayerSlot& sound, const State& state) {
    if (IsHeard(state)) sound.Player()->FadeIn();
  }
  // The general case for marker states. Overload resolution prefers the version below for
  // `CurrentTarget`, as an exact type beats a conversion to the base.
  static bool IsHeard(const IComponent&) { return true; }
  // The sound plays while the weapon aims at a target, but not while it aims at the ground or a wall.
  static bool IsHeard(const CurrentTarget& aim) { return aim.Target.has_value(); }
};

// This slot is a `SoundSlot` and so starts with `Play`. The slots of the next two systems are
// `PlayerSlot`s and fade in.
class LoopSlotSystem : public StateSoundSystem<SightLoopSlot, SightHoldingMarker> {};
class SinglePlayerSoundSystem : public StateSoundSystem<TargetLoopSlot, CurrentTarget> {};
class LoopPlayerSystem : public StateSoundSystem<HoldLoopSlot, FirePressedState> {};

/// Plays one of two loops: one while the weapon fires, the other while it does not. The weapon of a wreck is silent.
class SoundPairSystem : public EntityLookup {
 public:
  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<HealthComponent> IsVehicle;  // a vehicle's mines can also be destroyed
  };
  using Wreck = Joined<VehicleGroupComponent, Optional<WreckNode>>;
  struct MountNode : Node {
    Has<IdleLoopSlot> Idle;
    Has<FiringLoopSlot> Firing;
    Has<SceneObjectComponent> Model;
  };
  template <class State>
  struct StateNode : MountNode {
    Has<State> Is;
  };
  SoundPairSystem() {
    On<&SoundPairSystem::Spawn>();
    On<&SoundPairSystem::PlayAgain>();
    OnLate<&SoundPairSystem::SwitchToFiring>();  // late, because it needs the sounds that `Spawn` creates
    OnLate<&SoundPairSystem::SwitchToIdle>();
    On<&SoundPairSystem::Silence>();
    On<&SoundPairSystem::PlayAfterRepair>();
  }

  void Spawn(ComponentAddedEvent&, MountNode& weapon, Wreck wreck) {
    weapon.Idle->SpawnInto(weapon.Model->GameObject->GetTransform());
    weapon.Firing->SpawnInto(weapon.Model->GameObject->GetTransform());
    // The firing loop is spawned silent. If the weapon is already firing, the late
    // `SwitchToFiring` replaces the idle loop afterwards.
    if (!wreck) weapon.Idle->Play();
  }
  void PlayAgain(ComponentAddedEvent&, ShownNode& vehicle, EachWeapon<MountNode> weapon) {
    if (vehicle.Entity->HasComponentOf<DestroyedComponent>()) return;
    // Nothing switches the state when a vehicle appears, so the loop is chosen from the state the
    // weapon has now. The cast gives both branches the common type `SoundSlot`.
    const bool fires = weapon->Entity->HasComponentOf<TriggerFiringState>();
    (fires ? static_cast<SoundSlot&>(*weapon->Firing) : *weapon->Idle).Play();
  }
  void SwitchToFiring(ComponentAddedEvent&, StateNode<TriggerFiringState>& weapon, Wreck wreck) {
    // For a wreck the last argument is false, and `Switch` then stops both loops instead of
    // starting the second.
    Switch(*weapon.Idle, *weapon.Firing, !wreck);
  }
  void SwitchToIdle(ComponentAddedEvent&, StateNode<IdleState>& weapon, Wreck wreck) {
    Switch(*weapon.Firing, *weapon.Idle, !wreck);
  }
  void Silence(ComponentAddedEvent&, WreckNode&, EachWeapon<MountNode> weapon) {
    Switch(*weapon->Firing, *weapon->Idle, false);
  }
  void PlayAfterRepair(ComponentRemovedEvent&, WreckNode&, EachWeapon<MountNode> weapon) {
    // `Silence` stopped both loops, so one has to be started again here; the weapon returns to its
    // idle loop.
    Switch(*weapon->Firing, *weapon->Idle, true);
  }

 private:
  static void Switch(SoundSlot& from, SoundSlot& to, bool isHeard) {
    // Both sources are missing until `Spawn` has run, and a change of state before that has
    // nothing to switch.
    if (!from.Source || !to.Source) return;
    from.Stop();
    // The second loop may already be running and needs its own stop. When an idle weapon's vehicle
    // is destroyed, `from` is the silent firing loop and `to` is the idle loop that is still
    // heard.
    isHeard ? to.Play() : to.Stop();
  }
};

/// Plays a start sound, then a loop. The delay of the loop is the length of the start sound.
class SoundComponentSystem : public EntityLookup {
 public:
  struct MountNode : Node {
    Has<SpinUpSlot> Start;
    Has<SpinLoopSlot> Loop;
    Has<SceneObjectComponent> Model;
  };
  struct FiringNode : MountNode {
    Has<TriggerFiringState> IsFiring;
  };
  SoundComponentSystem() {
    On<&SoundComponentSystem::Spawn>();
    OnLate<&SoundComponentSystem::PlayBoth>();  // late, because it needs the sounds that `Spawn` creates
    On<&SoundComponentSystem::PlayAgain>();
    On<&SoundComponentSystem::StopBoth>();
  }

  void Spawn(ComponentAddedEvent&, MountNode& weapon) {
    weapon.Start->SpawnUnder(weapon.Model->GameObject->GetTransform());
    weapon.Loop->SpawnUnder(weapon.Model->GameObject->GetTransform());
    // Needs the start sound to be spawned first, because its clip gives the delay: with a clip of
    // 0.8 seconds, the loop follows 0.8 seconds after the trigger.
    weapon.Loop->Player()->StartDelay = weapon.Start->Source->Clip->Length;
  }
  void PlayBoth(ComponentAddedEvent&, FiringNode& weapon) {
    // One check covers both sounds, since `Spawn` creates them in the same call.
    if (!weapon.Start->Source) return;
    weapon.Start->Play();
    // Started together with the first sound; `StartDelay` is what puts the loop after it.
    weapon.Loop->Play();
  }
  void PlayAgain(ComponentAddedEvent& event, ShownNode&, EachWeapon<FiringNode> weapon) { PlayBoth(event, *weapon); }
  void StopBoth(ComponentRemovedEvent&, FiringNode& weapon) {
    if (!weapon.Start->Source) return;
    // Both are stopped because the trigger can be released during the start sound as well as
    // during the loop.
    weapon.Start->Stop();
    weapon.Loop->Stop();
  }
};

/// Plays a hum while the charge is full.
class MarkedFadeSystem : public EntityLookup {
 public:
  struct MountNode : Node {
    Has<FullChargeSlot> Sound;
    Has<SceneObjectComponent> Model;
  };
  // Separate from `MountNode`, because following the charge needs the owner but not the model. The
  // sound may therefore not exist yet when this node does.
  struct WeaponNode : Node {
    Has<FullChargeSlot> Sound;
    Has<ChargeOwnerComponent> Charge;
  };
  MarkedFadeSystem() {
    On<&MarkedFadeSystem::Attach>();
    On<&MarkedFadeSystem::Follow>();
    On<&MarkedFadeSystem::FadeOutForShot>();
  }

  void Attach(ComponentAddedEvent&, MountNode& weapon) {
    weapon.Sound->SpawnInto(weapon.Model->GameObject->GetTransform());
  }
  // Polls every frame, because the marker is on the owner's entity and adding it there does not
  // change any node of the weapon.
  void Follow(FrameEvent&, WeaponNode& weapon) {
    const std::shared_ptr<IEntity>& owner = weapon.Charge->Owner;
    if (!weapon.Sound->Player() || !owner) return;
    if (owner->HasComponentOf<ChargeFullMarker>()) {
      weapon.Sound->Player()->FadeIn();
    } else {
      weapon.Sound->Player()->FadeOut();
    }
  }
  // Fades the hum at the shot without waiting for `Follow`. If the owner still has
  // `ChargeFullMarker` at the next frame event, `Follow` fades it in again.
  void FadeOutForShot(FireEvent&, WeaponNode& weapon) {
    if (weapon.Sound->Player()) weapon.Sound->Player()->FadeOut();
  }
};

/// Plays the sounds of a sight.
class QuartetSoundSystem : public EntityLookup {
 public:
  struct MountNode : Node {
    Has<QuartetSoundSettings> Settings;
    Has<SceneObjectComponent> Model;
  };
  // `Build` adds this component with its sources already filled in, so the handlers that play a
  // sound need no check for missing ones.
  struct SoundNode : Node {
    Has<QuartetSoundComponent> Sounds;
  };
  template <class State>
  struct SightNode : SoundNode {
    Has<State> Sight;
  };
  struct MountedNode : SoundNode {
    Has<SceneObjectComponent> Model;
  };
  QuartetSoundSystem() {
    On<&QuartetSoundSystem::Build>();
    On<&QuartetSoundSystem::PlayFirst>();
    On<&QuartetSoundSystem::PlaySecond>();
    On<&QuartetSoundSystem::PlayThird>();
    On<&QuartetSoundSystem::PlayFourth>();
    On<&QuartetSoundSystem::Release>();
  }

  void Build(ComponentAddedEvent&, MountNode& weapon) {
    // The setting is declared as a plain `Object`, so its real type is checked here. A null
    // reference ends in the same exception as a wrong type.
    auto* object = dynamic_cast<GameObject*>(weapon.Settings->Prefabs.Pointer());
    if (!object) throw InvalidCastError("the prefab with the sounds of a sight is not a game object");
    const QuartetSoundPrefabs& prefabs = *object->GetComponent<QuartetSoundPrefabs>();
    // The common parent keeps the four sounds together and is stored as `Root`, so they can be
    // handled as one object.
    Ref<GameObject> root = GameObject::Create("SightSounds");
    root->GetTransform()->SetParent(weapon.Model->GameObject->GetTransform());
    weapon.Entity->AddComponentOf<QuartetSoundComponent>([&](auto& sounds) {
      sounds.Root = root;
      sounds.Source1 = SpawnSource(prefabs.Sound1, root);
      sounds.Source2 = SpawnSource(prefabs.Sound2, root);
      sounds.Source3 = SpawnSource(prefabs.Sound3, root);
      sounds.Source4 = SpawnSource(prefabs.Sound4, root);
    });
  }

  void PlayFirst(ComponentAddedEvent&, SightNode<SightEnteringMarker>& weapon) { weapon.Sounds->Source1->Play(); }
  void PlaySecond(ComponentAddedEvent&, SightNode<SightHoldingMarker>& weapon) { weapon.Sounds->Source2->Play(); }
  void PlayThird(ComponentAddedEvent&, SightNode<SightLeavingMarker>& weapon) { weapon.Sounds->Source3->Play(); }
  // Requires `SightHoldingMarker`, so a shot fired while the sight is closed, opening or closing
  // does not play this sound.
  void PlayFourth(FireEvent&, SightNode<SightHoldingMarker>& weapon) { weapon.Sounds->Source4->Play(); }

  void Release(ComponentRemovedEvent&, MountedNode& weapon) {
    // Scheduled before the removal, while the weapon still has the component with the root and the
    // sources.
    ScheduleEventOfTypeOnNode<SoundsReleasedEvent>(weapon);
    // The removed component may be the sounds themselves or the model, so the sounds are not
    // certain to be present here.
    weapon.Entity->RemoveComponentIfPresent<QuartetSoundComponent>();
  }

 private:
  static Ref<AudioSource> SpawnSource(const Ref<GameObject>& prefab, const Ref<GameObject>& parent) {
    Ref<GameObject> sound = Object::Instantiate(prefab);
    sound->GetTransform()->SetParent(parent->GetTransform());
    return sound->GetComponent<AudioSource>();
  }
};

/// Plays the sounds of modules when they are activated.
class PooledSoundSystem : public EntityLookup {
 public:
  struct ModuleNode : Node {
    Has<PooledSoundSettings> Sound;
    Has<SceneObjectComponent> Model;
  };
  PooledSoundSystem() {
    On<&PooledSoundSystem::PlayPooled>();
    On<&PooledSoundSystem::PlayForSlot>();
  }

  void PlayPooled(ActivationSignal&, ModuleNode& module) { Play(module); }
  /// Plays the sound at the vehicle, because a slot has no model.
  void PlayForSlot(ChargeUsedEvent&, Node&, Joined<VehicleGroupComponent, NodeList<ModuleNode>> vehicle) {
    // Takes the first module with a sound, so one used charge gives one sound even if the vehicle
    // has several. Without such a module it stays silent.
    if (!vehicle.empty()) Play(vehicle[0]);
  }

 private:
  void Play(ModuleNode& module) {
    const Ref<AudioSource>& prefab = module.Sound->Prefab;
    Ref<GameObject> sound = EffectPlacement::Request(*this, prefab->GetGameObject(), prefab->Clip->Length);
    // The request can come back empty, and the activation then has no sound.
    if (!sound) return;
    // The parent is set before the position, because a local position is relative to the parent:
    // zero then means exactly at the model.
    sound->GetTransform()->SetParent(module.Model->GameObject->GetTransform());
    sound->GetTransform()->SetLocalPosition(Vector3::Zero);  // reset, because the pool does not change the position
    // The object has to be active before `Play`, since a source on an inactive object does not
    // sound.
    sound->SetActive(true);
    sound->GetComponent<AudioSource>()->Play();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, LoopSlotSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, SinglePlayerSoundSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, LoopPlayerSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, SoundPairSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, SoundComponentSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, MarkedFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, QuartetSoundSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PooledSoundSystem);

}  // namespace game
