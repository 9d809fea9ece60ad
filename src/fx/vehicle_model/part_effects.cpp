/*
 * Implements the effects of vehicle parts and the systems that start and stop them. A system sets
 * the effect's animator flag once the effect is set up, wanted and its vehicle shown; the clips
 * then call back into the effect, which runs the sounds, particles, fade and paint colour.
 * Clearing the flag therefore doesn't end an effect by itself: the closing work is done in
 * StopEffect. Setup must come before the first start, because it finds the materials and saves the
 * paint colour that is restored later.
 */
#include "fx/vehicle_model/part_effects.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/animator_param_names.h"
#include "model/vehicle/model_objects.h"
#include "render/materials/paint_shader.h"

namespace game {

REGISTER(MaterialFadeEffect);
REGISTER(AttachedPrefabFadeEffect);
REGISTER(AttachedBurstEffect);
REGISTER(ReparentList);
REGISTER(EffectSkipMarker);
REGISTER(HullEffectOn);
REGISTER(TurretEffectOn);
REGISTER(BurstEffectOn);

void AnimatorBoolSwitch::SetOn() {
  Animator->SetBool(ParamHash, true);
  // Advancing by zero seconds makes the animator evaluate the new flag now, without moving its
  // animation forward.
  Animator->Update(0);
}

// Only direct children count as places: four children give four particle systems, in the same
// order. The prefab needs its particle system on the root object, because the result is used
// without a test.
AnimatorBoolSwitch::Particles AnimatorBoolSwitch::AttachPrefabToEachChild(const Ref<GameObject>& prefab,
                                                                          const Ref<Transform>& parent) {
  Particles all;
  for (const Ref<Transform>& place : parent->Children()) {
    Ref<GameObject> effect = Object::Instantiate(prefab);
    effect->GetTransform()->SetParent(place, false);
    effect->GetTransform()->SetLocalPosition(Vector3::Zero);
    effect->GetTransform()->SetLocalRotation(Quaternion::Identity);
    all.push_back(effect->GetComponent<ParticleSystem>());
    // Stopped at once, so that a prefab set to play by itself stays quiet until the effect asks
    // for it.
    all.back()->Stop();
  }
  return all;
}

static void Play(const AnimatorBoolSwitch::Particles& all) {
  for (const Ref<ParticleSystem>& particles : all) particles->Play();
}
static void Stop(const AnimatorBoolSwitch::Particles& all) {
  for (const Ref<ParticleSystem>& particles : all) particles->Stop();
}

// The light group is used only by the light variant. Both are held as the base type, so the rest
// of the effect doesn't need to know which was chosen.
void PartFadeEffect::InitFade(const FadeSettings& settings, const Ref<Material>& material) {
  Ref<Behaviour> owner(this);
  Fade = settings.UseLightFade ? std::make_unique<MaterialLightFade>(DurationMs, material, owner, LightGroup)
                               : std::make_unique<MaterialFade>(DurationMs, material, owner);
}

// Must run once, before the effect is active. A second run in the middle of an effect would read
// the active colour as the saved one, and the paint could no longer be restored; Initialised lets
// the caller prevent that.
void MaterialFadeEffect::Init(const FadeSettings& settings) {
  Switch = AnimatorBoolSwitch(Animator, AnimatorParamNames[0]);
  PaintMaterial = VehiclePaintUtil::FindPaintMaterial(Renderer);
  FadeMaterial = VehiclePaintUtil::FindPartFadeMaterial(Renderer);
  Sounds->Init(GetTransform());
  SavedExtraColor = PaintMaterial->GetColor(PaintShaderIds::ExtraColor);
  InitFade(settings, FadeMaterial);
  Initialised = true;
}
void MaterialFadeEffect::StartEffect() {
  PartFadeEffect::StartEffect();
  PaintMaterial->SetColor(PaintShaderIds::ExtraColor, ActiveExtraColor);
}
// The fade-out only begins here and is carried on by Update, while the paint colour jumps back
// immediately.
void MaterialFadeEffect::StopEffect() {
  Fade->StartFadeOut();
  Sounds->PlaySecond();
  RestoreColor();
}
// Writes the saved colour whatever the current one is, so it can follow StopEffect or come before
// it. It needs Init to have run, since that finds the material.
void MaterialFadeEffect::RestoreColor() { PaintMaterial->SetColor(PaintShaderIds::ExtraColor, SavedExtraColor); }

void AttachedPrefabFadeEffect::Init(const FadeSettings& settings) {
  Switch = AnimatorBoolSwitch(Animator, AnimatorParamNames[2]);
  AttachedParticles = AnimatorBoolSwitch::AttachPrefabToEachChild(AttachedPrefab, MountRoot);
  Sounds->Init(GetTransform());
  InitFade(settings, VehiclePaintUtil::FindAttachedFadeMaterial(Renderer));
  Initialised = true;
}
// Particles start with the fade, not with the first sound that StartEffect plays.
void AttachedPrefabFadeEffect::FadeIn() {
  PartFadeEffect::FadeIn();
  Play(AttachedParticles);
}
void AttachedPrefabFadeEffect::StopEffect() {
  Fade->StartFadeOut();
  Stop(AttachedParticles);
  Sounds->PlaySecond();
}

// Called both from Start and from AnimatorOn, whichever is first. The animator in the switch tells
// that the work is done; without this test the second call would add another set of particles to
// each place and might save the active colour.
void AttachedBurstEffect::SetUp() {
  if (Switch.Animator) return;
  AttachedParticles = AnimatorBoolSwitch::AttachPrefabToEachChild(AttachedPrefab, MountRoot);
  Switch = AnimatorBoolSwitch(GetComponent<Animator>(), AnimatorParamNames[1]);
  Sounds->Init(GetTransform());
  // Without a colour swap the paint material stays unset, which is why StartEffect and StopEffect
  // test the same option before they use it.
  if (!SwapExtraColor) return;
  PaintMaterial = VehiclePaintUtil::FindPaintMaterial(Renderer);
  SavedExtraColor = PaintMaterial->GetColor(PaintShaderIds::ExtraColor);
}
void AttachedBurstEffect::StartEffect() {
  StartCoroutine(Burst());
  Sounds->PlayFirst();
  if (SwapExtraColor) PaintMaterial->SetColor(PaintShaderIds::ExtraColor, ActiveExtraColor);
}
// Leaves the particles to the coroutine. With a burst of 2 seconds and a stop after 1.5, they go
// on emitting for the last half second.
void AttachedBurstEffect::StopEffect() {
  Sounds->PlaySecond();
  if (SwapExtraColor) PaintMaterial->SetColor(PaintShaderIds::ExtraColor, SavedExtraColor);
}
Routine AttachedBurstEffect::Burst() {
  Play(AttachedParticles);
  co_await Seconds(BurstSeconds);
  Stop(AttachedParticles);
}

namespace {

// Animations of a part start only when its vehicle is visible, because inactive animators ignore triggers.

/// Switches the particle bursts of hulls.
class BurstSwitchSystem : public EntityLookup {
 public:
  struct HullNode : Node {
    Has<AttachedBurstEffect> Effect;
  };
  struct NewNode : HullNode {
    Lacks<EffectSkipMarker> IsWanted;
  };
  // The shown marker is part of the match, so hiding the vehicle during an effect switches it off,
  // and showing it again while the flag is still there switches it on.
  struct RunningNode : HullNode {
    Has<BurstEffectOn> IsOn;
    Has<PartEffectsReady> IsReady;
    Has<PartsShownMarker> IsShown;
    Lacks<EffectSkipMarker> IsWanted;
  };
  BurstSwitchSystem() {
    On<&BurstSwitchSystem::Mark>();
    On<&BurstSwitchSystem::SwitchOn>();
    On<&BurstSwitchSystem::SwitchOff>();
  }
  // Only marks the hull. The effect does its own setup when it starts or is first switched on.
  void Mark(ComponentAddedEvent&, NewNode& node) { node.Entity->AddComponentIfAbsent<PartEffectsReady>(); }
  void SwitchOn(ComponentAddedEvent&, RunningNode& node) { node.Effect->AnimatorOn(); }
  void SwitchOff(ComponentRemovedEvent&, RunningNode& node) { node.Effect->AnimatorOff(); }
};

struct SettingsNode : Node {
  Has<FadeSettings> Settings;
};

/// Sets up and switches the effects of turrets. The components are on the weapon.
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
  struct VehicleNode : Node {
    Has<VehicleGroupComponent> Vehicle;
    Has<SceneObjectComponent> Model;
    Has<AttachedPartComponent> Turret;
    Lacks<EffectSkipMarker> IsWanted;
  };
  // These three conditions are tested on the entity that carries the flag, not on the weapon with
  // the effect. The weapon is found through the group.
  struct RunningNode : Node {
    Has<TurretEffectOn> IsOn;
    Has<PartsShownMarker> IsShown;
    Lacks<EffectSkipMarker> IsWanted;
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

  // Light fading is the default for a map that arrives while no settings exist.
  void AddSettings(ComponentAddedEvent&, MapNode& map, All<NodeList<SettingsNode>> settings) {
    if (settings.empty()) map.Entity->AddComponentOf<FadeSettings>([](auto& fade) { fade.UseLightFade = true; });
  }
  void Initialise(ComponentAddedEvent&, NewNode& turret, Joined<VehicleGroupComponent, VehicleNode>,
                  All<SettingsNode> settings) {
    if (!turret.Effect->Initialised) turret.Effect->Init(*settings->Settings);  // a second gun shares this effect
    // Each gun needs its own marker, although the effect was set up only once: the switching
    // handlers look at the marker on the entity.
    turret.Entity->AddComponentOf<PartFadeReady>();
  }
  void SwitchOn(ComponentAddedEvent&, RunningNode&, Turrets turrets) {
    for (ReadyNode& turret : turrets) turret.Effect->AnimatorOn();
  }
  // For a turret set up while its vehicle already shows the effect, as SwitchOn ran before this
  // turret was in its list.
  void SwitchOnLateTurret(ComponentAddedEvent&, ReadyNode& turret, Joined<VehicleGroupComponent, RunningNode>) {
    turret.Effect->AnimatorOn();
  }
  // A turret that isn't ready yet is passed over. If it becomes ready later, the running vehicle
  // no longer matches, so it stays off.
  void SwitchOff(ComponentRemovedEvent&, RunningNode&, Turrets turrets) {
    for (ReadyNode& turret : turrets) turret.Effect->AnimatorOff();
  }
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
  // The flag, the finished setup and the visible vehicle can come in any order; the last of them
  // starts the effect.
  struct RunningNode : HullNode {
    Has<HullEffectOn> IsOn;
    Has<AttachedFadeReady> IsReady;
    Has<PartsShownMarker> IsShown;
    Lacks<EffectSkipMarker> IsWanted;
  };
  AttachedFadeSystem() {
    On<&AttachedFadeSystem::Reparent>();
    On<&AttachedFadeSystem::Initialise>();
    On<&AttachedFadeSystem::SwitchOn>();
    On<&AttachedFadeSystem::SwitchOff>();
  }

  // Changes only the parent and sets no local position, unlike the particle copies, which are
  // centred on their places.
  void Reparent(ComponentAddedEvent&, ListNode& node) {
    for (const Ref<Transform>& object : node.Objects->Transforms) {
      object->SetParent(node.Model->GameObject->GetTransform());
    }
  }
  void Initialise(ComponentAddedEvent&, NewNode& hull, All<SettingsNode> settings) {
    // There is no test of Initialised as for turrets: the ready marker on the hull itself keeps
    // this from running again.
    hull.Effect->Init(*settings->Settings);
    hull.Entity->AddComponentOf<AttachedFadeReady>();
  }
  void SwitchOn(ComponentAddedEvent&, RunningNode& hull) { hull.Effect->AnimatorOn(); }
  void SwitchOff(ComponentRemovedEvent&, RunningNode& hull) { hull.Effect->AnimatorOff(); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, BurstSwitchSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, AttachedFadeSystem);

}  // namespace game
