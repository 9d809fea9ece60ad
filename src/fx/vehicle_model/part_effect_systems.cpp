/*
 * Drives sounds and visual effects of vehicle models from components on their entities. Setup
 * handlers prepare an effect and add a ready marker; a running node then needs both that marker
 * and the flag of the effect, so the order in which they arrive doesn't matter. Switching only
 * sets or clears an animator flag through the effect object. Hull effects are on the same entity
 * as their flag, while turret effects are reached through the vehicle group they share with it.
 */
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "fx/quality_effects.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/part_sounds.h"
#include "model/groups.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(MaterialFadeEffect);
REGISTER(AttachedPrefabFadeEffect);
REGISTER(AttachedBurstEffect);
REGISTER(PartSoundPoints);
REGISTER(SoundPointList);
REGISTER(SoundIndex);
REGISTER(ReparentList);
REGISTER(EffectSkipMarker);
REGISTER(HullEffectOn);
REGISTER(TurretEffectOn);
REGISTER(BurstEffectOn);

void QualityObjectSwitch::Start() {
  const auto& options = GameSettings::Instance.Get();
  // Indexes start at zero: 1 still hides the objects and 2 shows them. Missing options count as
  // hidden.
  bool isShown = options && options->QualityLevelIndex > 1;
  for (const Ref<GameObject>& object : Objects) object->SetActive(isShown);
}

namespace {

/// Makes the sounds of a model's places, and restarts them.
class SoundPointSystem : public EntityLookup {
 public:
  struct ModelNode : Node {
    Has<PartSoundPoints> Sounds;
    Has<SoundPointList> Places;
    Has<SceneObjectComponent> Model;
  };
  struct IndexedNode : Node {
    Has<PartSoundPoints> Sounds;
    Has<SoundIndex> Next;
  };
  SoundPointSystem() {
    On<&SoundPointSystem::CreateSoundPoints>();
    On<&SoundPointSystem::RestartSound>();
  }

  // Sources are appended in the order of the points, so position 2 in one list belongs to position
  // 2 in the other. The ready marker is added even if there are no points.
  void CreateSoundPoints(ComponentAddedEvent&, ModelNode& node) {
    for (const Ref<Transform>& point : node.Places->Points) {
      Ref<GameObject> sound = Object::Instantiate(node.Sounds->Prefab);
      node.Sounds->Sources.push_back(sound->GetComponent<AudioSource>());
      sound->GetTransform()->SetParent(node.Model->GameObject->GetTransform());
      // The copy hangs on the model's root, not on the point, so it is moved to the point's world
      // position after the parent is set. From then on it follows the model only.
      PhysicsUtil::SetPositionSafe(*sound->GetTransform(), point->Position());
    }
    node.Entity->AddComponentIfAbsent<PartSoundsReady>();
  }
  void RestartSound(BarrelDirectionEvent&, IndexedNode& node) {
    const Ref<AudioSource>& source = At(node.Sounds->Sources, node.Next->Index);
    // Stopping first makes a sound that is still playing begin again from its start.
    source->Stop();
    source->Play();
  }
};

/// Switches the bursts of hulls.
class BurstSwitchSystem : public EntityLookup {
 public:
  struct HullNode : Node {
    Has<AttachedBurstEffect> Effect;
  };
  struct NewNode : HullNode {
    Lacks<EffectSkipMarker> IsWanted;
  };
  // Losing either component ends the match, so removing the ready marker switches the burst off
  // just as removing the flag does.
  struct RunningNode : HullNode {
    Has<BurstEffectOn> IsOn;
    Has<PartEffectsReady> IsReady;
  };
  BurstSwitchSystem() {
    On<&BurstSwitchSystem::Mark>();
    On<&BurstSwitchSystem::SwitchOn>();
    On<&BurstSwitchSystem::SwitchOff>();
  }
  // A hull with the skip marker doesn't match here, gets no ready marker from this handler and so
  // isn't switched on by it.
  void Mark(ComponentAddedEvent&, NewNode& node) { node.Entity->AddComponentIfAbsent<PartEffectsReady>(); }
  void SwitchOn(ComponentAddedEvent&, RunningNode& node) { node.Effect->AnimatorOn(); }
  void SwitchOff(ComponentRemovedEvent&, RunningNode& node) { node.Effect->AnimatorOff(); }
};

struct SettingsNode : Node {
  Has<FadeSettings> Settings;
};

/// Sets up and switches the effects of turrets. They belong to the weapon.
class PartFadeSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
  struct TurretNode : Node {
    Has<MaterialFadeEffect> Effect;
  };
  struct NewNode : TurretNode {
    Lacks<PartFadeReady> IsNew;
  };
  struct ReadyNode : TurretNode {
    Has<PartFadeReady> IsReady;
  };
  // A turret is set up only for a vehicle that has its model and its attached part, because the
  // effect works on objects of that part.
  struct VehicleNode : Node {
    Has<VehicleGroupComponent> Vehicle;
    Has<SceneObjectComponent> Model;
    Has<AttachedPartComponent> Turret;
    Lacks<EffectSkipMarker> IsWanted;
  };
  struct RunningNode : Node {
    Has<TurretEffectOn> IsOn;
  };
  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  using Turrets = Joined<VehicleGroupComponent, NodeList<ReadyNode>>;

  PartFadeSystem() {
    On<&PartFadeSystem::AddSettings>();
    On<&PartFadeSystem::Initialise>();
    On<&PartFadeSystem::SwitchOn>();
    On<&PartFadeSystem::SwitchOnLateTurret>();
    On<&PartFadeSystem::SwitchOff>();
    On<&PartFadeSystem::RestoreColor>();
  }

  // Settings that exist already win, whichever entity holds them. The default is added only when
  // there are none, which keeps a single set for the handlers that ask for one.
  void AddSettings(ComponentAddedEvent&, MapNode& map, All<NodeList<SettingsNode>> settings) {
    if (settings.empty()) map.Entity->AddComponentOf<FadeSettings>([](auto& fade) { fade.UseLightFade = true; });
  }
  // The unnamed vehicle parameter is a condition: without a matching vehicle in the turret's group
  // the handler has nothing to join and the turret stays new.
  void Initialise(ComponentAddedEvent&, NewNode& turret, Joined<VehicleGroupComponent, VehicleNode>,
                  All<SettingsNode> settings) {
    if (!turret.Effect->Initialised) turret.Effect->Init(*settings->Settings);  // two guns share the one they see
    // The marker is added even when the other gun has done the initialisation. It moves this
    // entity from the new nodes to the ready ones, which the switching handlers use.
    turret.Entity->AddComponentOf<PartFadeReady>();
  }
  // Reaches the turrets that are ready when the flag arrives. One that becomes ready afterwards is
  // caught by SwitchOnLateTurret, so between them both orders are covered.
  void SwitchOn(ComponentAddedEvent&, RunningNode&, Turrets turrets) {
    for (ReadyNode& turret : turrets) turret.Effect->AnimatorOn();
  }
  void SwitchOnLateTurret(ComponentAddedEvent&, ReadyNode& turret, Joined<VehicleGroupComponent, RunningNode>) {
    turret.Effect->AnimatorOn();
  }
  void SwitchOff(ComponentRemovedEvent&, RunningNode&, Turrets turrets) {
    for (ReadyNode& turret : turrets) turret.Effect->AnimatorOff();
  }
  // A wreck gets its paint colour back at once, without waiting for the animation to reach its
  // end. The animator flag isn't touched.
  void RestoreColor(ComponentAddedEvent&, WreckNode&, Turrets turrets) {
    for (ReadyNode& turret : turrets) turret.Effect->RestoreColor();
  }
};

/// Sets up and switches the effects of hulls.
class AttachedFadeSystem : public EntityLookup {
 public:
  struct ListNode : Node {
    Has<ReparentList> Objects;
    Has<SceneObjectComponent> Model;
  };
  struct HullNode : Node {
    Has<AttachedPrefabFadeEffect> Effect;
  };
  struct NewNode : HullNode {
    Lacks<AttachedFadeReady> IsNew;
    Lacks<EffectSkipMarker> IsWanted;
  };
  struct RunningNode : HullNode {
    Has<HullEffectOn> IsOn;
    Has<AttachedFadeReady> IsReady;
  };
  AttachedFadeSystem() {
    On<&AttachedFadeSystem::Reparent>();
    On<&AttachedFadeSystem::Initialise>();
    On<&AttachedFadeSystem::SwitchOn>();
    On<&AttachedFadeSystem::SwitchOff>();
  }

  // Needs the model as well as the list, since the model's transform becomes the new parent.
  void Reparent(ComponentAddedEvent&, ListNode& node) {
    for (const Ref<Transform>& object : node.Objects->Transforms) {
      object->SetParent(node.Model->GameObject->GetTransform());
    }
  }
  void Initialise(ComponentAddedEvent&, NewNode& hull, All<SettingsNode> settings) {
    hull.Effect->Init(*settings->Settings);
    // Added after Init, because this marker can complete a running node, and switching on uses the
    // animator that Init puts into the switch.
    hull.Entity->AddComponentOf<AttachedFadeReady>();
  }
  void SwitchOn(ComponentAddedEvent&, RunningNode& hull) { hull.Effect->AnimatorOn(); }
  void SwitchOff(ComponentRemovedEvent&, RunningNode& hull) { hull.Effect->AnimatorOff(); }
};

/// Marks vehicles with a running effect.
class PartMarkerSystem : public EntityLookup {
 public:
  struct RunningNode : Node {
    Has<HullEffectOn> IsOn;
  };
  PartMarkerSystem() {
    On<&PartMarkerSystem::Mark>();
    On<&PartMarkerSystem::Unmark>();
  }
  // Only the hull flag leads to this marker; turret and burst effects leave it alone. Adding if
  // absent and removing if present make repeated calls harmless to the entity's state.
  void Mark(ComponentAddedEvent&, RunningNode& part) { part.Entity->AddComponentIfAbsent<PartEffectRunning>(); }
  void Unmark(ComponentRemovedEvent&, RunningNode& part) { part.Entity->RemoveComponentIfPresent<PartEffectRunning>(); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SoundPointSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, BurstSwitchSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, AttachedFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartMarkerSystem);

}  // namespace game
