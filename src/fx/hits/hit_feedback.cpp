
/*
 * Lets vehicles and weapons respond to hits, explosions, a held trigger and changes of side. The
 * systems are separate and meet mainly in RendererHolder: TemporaryMaterialSystem attaches it and
 * sets its material, while HitFlashSystem animates the colour and intensity of whatever material
 * it finds there. Lasting states are expressed by components, so adding or removing FlashStart,
 * TriggerFiringState or GhostComponent is what starts and ends a reaction. Effect objects are
 * built once for an entity, kept inactive, and hidden again by a delayed event after a hit.
 */
#include "battle/camera/camera_component.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/world/effects/surface_effects.h"
#include "framework/system.h"
#include "fx/hits/effect_object_set.h"
#include "fx/hits/hit_flash.h"
#include "fx/hits/hit_sign.h"
#include "fx/hits/hit_sounds.h"
#include "fx/hits/surface_glow.h"
#include "fx/vehicle_model/materials/side_material.h"
#include "fx/weapons/trigger_sound.h"
#include "model/battle/team.h"
#include "model/vehicle/model_objects.h"
#include "services/loop/game_time.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(DistanceFade);
REGISTER(HitSpawnSettings);
REGISTER(HitSoundHolder);
REGISTER(SurfaceSoundHolder);
REGISTER(HeldTriggerSound);
REGISTER(TemporaryMaterialSettings);
REGISTER(EffectObjectSetSettings);
REGISTER(IndexedValueCopy);

// With a `Start` of 50 and a `Range` of 20, the opacity is 1 up to 50 m, 0.5 at 60 m and 0 from 70
// m on, where the renderer is switched off. A `Range` of 0 gives a hard edge: the quotient becomes
// infinite and is capped at 1.
float DistanceFade::Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const {
  const float distance = Vector3::Distance(object, viewer);
  const float alpha = distance > Start ? 1 - std::min(1.0f, (distance - Start) / Range) : 1;
  shown.Renderer->Enabled = alpha > 0;
  return alpha;
}

namespace {

/// What was hit; the event goes to the weapon as well.
struct HitNode : Node {
  Has<RigidbodyComponent> Body;
};

class HitFlashSystem : public EntityLookup {
 public:
  struct HolderNode : Node {
    Has<RendererHolder> Holder;
  };
  struct FlashingNode : HolderNode {
    Has<FlashStart> Start;
  };
  struct FadingNode : HolderNode {
    Has<DistanceFade> Fade;
    Has<SceneObjectComponent> Scene;
    // Evaluate writes the renderer's `Enabled` in each frame. Without this exclusion, it would
    // switch the renderer of a nearby entity with the marker on again.
    Lacks<PartsHiddenMarker> IsShown;
  };
  struct ViewerNode : Node {
    Has<CameraComponent> Camera;
  };

  HitFlashSystem() {
    On<&HitFlashSystem::StartFlash>();
    On<&HitFlashSystem::UpdateFlash>();
    On<&HitFlashSystem::ApplyDistanceAlpha>();
    On<&HitFlashSystem::ResetColor<ComponentAddedEvent, HolderNode>>();
    On<&HitFlashSystem::ResetColor<ComponentRemovedEvent, FlashingNode>>();
  }

  // The event reaches the weapon too, so HitNode asks for a body and Self for a holder on the same
  // entity.
  void StartFlash(ImpactEvent&, HitNode& node, Self<HolderNode>) {
    node.Entity->RemoveComponentIfPresent<FlashStart>();  // a further hit starts it anew
    node.Entity->AddComponentOf<FlashStart>([](FlashStart& flash) { flash.StartTime = GameTime::Now().Seconds; });
  }
  void UpdateFlash(FrameEvent&, FlashingNode& node) {
    const float elapsed = GameTime::Now().Seconds - node.Start->StartTime;
    // Counts in halves of the flash: the intensity rises during the first and falls during the
    // second. With a duration of 1 s, 0.25 s gives phase 0.5 and intensity 0.5, 0.5 s gives the
    // peak of 1, and 0.75 s gives phase 1.5 and again 0.5.
    const float phase = elapsed / (HitFlash::Duration * 0.5f);
    Ref<Material> material = node.Holder->Renderer->Material();
    material->SetColor(HitFlash::ColorProperty, HitFlash::FlashColor);
    material->SetFloat(HitFlash::IntensityProperty, phase <= 1 ? phase : std::max(0.0f, 2 - phase));
    // Removed only after the intensity was written. By then the phase is above 2, so the last
    // value written is 0 and the material does not stay lit.
    if (elapsed > HitFlash::Duration) node.Entity->RemoveComponentOf<FlashStart>();
  }
  void ApplyDistanceAlpha(FrameEvent&, FadingNode& node, All<ViewerNode> viewer) {
    Color color = HitFlash::FlashColor;
    // Only the alpha varies with the distance; the rest of the colour remains that of the flash.
    // The call also switches the renderer on or off.
    color.A = node.Fade->Evaluate(node.Scene->GameObject->GetTransform()->Position(), *node.Holder,
                                  viewer->Camera->Camera->GetTransform()->Position());
    node.Holder->Renderer->Material()->SetColor(HitFlash::ColorProperty, color);
  }
  // Runs when a holder appears and when a flash ends, and puts the full colour with an alpha of 1
  // back. It leaves the intensity alone.
  template <class Event, class N>
  void ResetColor(Event&, N& node) {
    node.Holder->Renderer->Material()->SetColor(HitFlash::ColorProperty, HitFlash::FlashColor);
  }
};

class HitSpawnSystem : public EntityLookup {
 public:
  struct VehicleNode : HitNode {
    Has<HitSpawnSettings> Settings;
    Has<SceneObjectComponent> Scene;
  };

  HitSpawnSystem() { On<&HitSpawnSystem::SpawnAtObject>(); }

  void SpawnAtObject(ImpactEvent&, VehicleNode& vehicle) {
    const Vector3 place = vehicle.Scene->GameObject->GetTransform()->Position();
    const HitSpawnSettings& settings = *vehicle.Settings;
    // The object gets no parent, so it stays where the vehicle was hit. Its removal is scheduled
    // at once with the lifetime as delay, and nothing has to keep track of it.
    Object::Destroy(Object::Instantiate(settings.Prefab, place + settings.Offset, Quaternion::Identity),
                    settings.Lifetime);
  }
};

class HitSoundSystem : public EntityLookup {
 public:
  struct VehicleNode : HitNode {
    Has<HitSoundHolder> Sounds;
  };
  struct WeaponNode : Node {
    Has<SurfaceSoundHolder> Sounds;
  };
  struct TableNode : Node {
    Has<SurfaceEffectTable> Table;
  };

  HitSoundSystem() {
    On<&HitSoundSystem::PlaySound>();
    On<&HitSoundSystem::PlayOptionalSound>();
    On<&HitSoundSystem::PlaySurfaceSound>();
  }

  void PlaySound(ImpactEvent&, VehicleNode& vehicle) { vehicle.Sounds->Hit->Play(); }
  void PlayOptionalSound(VehicleExplodedEvent&, VehicleNode& vehicle) {
    // `Explosion` is optional, unlike `Hit`, which PlaySound uses without a check.
    if (vehicle.Sounds->Explosion) vehicle.Sounds->Explosion->Play();
  }
  void PlaySurfaceSound(HitListEvent& shot, WeaponNode& weapon, All<TableNode> surfaces) {
    RaycastHit hit;
    // A shot that ended in the air has no surface, and the short ray may also miss. Both cases
    // stay silent.
    if (!shot.Surface || !FindSurface(*shot.Surface, hit)) return;
    Ref<SurfaceEffectVariant> surface = surfaces->Table->Select(hit.Transform(), PhysicsUtil::HitTextureCoord(hit));
    if (!surface) return;
    // Kinds outside 1 to 5 make no sound.
    if (surface->Kind >= 1 && surface->Kind <= 3) weapon.Sounds->First->Play();
    if (surface->Kind == 4 || surface->Kind == 5) weapon.Sounds->Second->Play();
  }

 private:
  /// Shots tell where they end, not what they met there.
  static bool FindSurface(const StaticHit& place, RaycastHit& hit) {
    constexpr float reach = 0.1f;  // metres, on both sides
    // The ray starts outside the surface, since one that starts right on it could miss it. For a
    // point at height 0 with an upward normal, it runs from 0.1 m down to -0.1 m. The collider it
    // meets supplies the transform and texture coordinate that Select needs.
    return Physics::Raycast(place.Point + place.Normal * reach, -place.Normal, hit, 2 * reach, GameLayerMasks[9]);
  }
};

class HolderSoundSystem : public EntityLookup {
 public:
  // Matches only while TriggerFiringState is present, so the sound starts when that component
  // arrives and stops when it goes.
  struct FiringNode : Node {
    Has<HeldTriggerSound> Sound;
    Has<TriggerFiringState> Fires;
  };

  HolderSoundSystem() {
    On<&HolderSoundSystem::PlaySound>();
    On<&HolderSoundSystem::StopSound>();
  }
  void PlaySound(ComponentAddedEvent&, FiringNode& weapon) { weapon.Sound->Source->Play(); }
  void StopSound(ComponentRemovedEvent&, FiringNode& weapon) { weapon.Sound->Source->Stop(); }
};

class TemporaryMaterialSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<TemporaryMaterialSettings> Settings;
    Has<SceneObjectComponent> Scene;
    // An entity that already has a RendererHolder keeps it. Attaching one completes SideNode, and
    // that in turn applies the first material.
    Lacks<RendererHolder> IsNew;
  };
  struct HolderNode : Node {
    Has<TemporaryMaterialSettings> Settings;
    Has<RendererHolder> Holder;
  };
  struct SideNode : HolderNode {
    Has<TeamComponent> Side;
  };
  struct GhostNode : HolderNode {
    Has<GhostComponent> IsGhost;
  };
  struct StateNode : Node {
    Has<TeamComponent> Side;
  };

  TemporaryMaterialSystem() {
    On<&TemporaryMaterialSystem::AttachRendererHolder>();
    On<&TemporaryMaterialSystem::ApplyMaterialFromState>();
    On<&TemporaryMaterialSystem::ApplyMaterialFromEvent<ComponentAddedEvent, false>>();
    On<&TemporaryMaterialSystem::ApplyMaterialFromEvent<ComponentRemovedEvent, true>>();
  }

  void AttachRendererHolder(ComponentAddedEvent&, NewNode& node) {
    node.Entity->AddComponentOf<RendererHolder>(
        [&](RendererHolder& holder) { holder.Renderer = node.Scene->GameObject->GetComponentInChildren<Renderer>(); });
  }
  void ApplyMaterialFromState(ComponentAddedEvent&, SideNode& node) {
    // The entity may already be a ghost when its side becomes known, so this is looked up here
    // instead of assumed.
    ApplyMaterial(node, node.Side->Team, !node.Entity->HasComponentOf<GhostComponent>());
  }
  // `IsSolid` is fixed by the event: false when the ghost component arrives, true when it goes. At
  // removal, asking the entity as ApplyMaterialFromState does could depend on whether the
  // component is already gone.
  template <class Event, bool IsSolid>
  void ApplyMaterialFromEvent(Event&, GhostNode& node, Self<StateNode> state) {
    ApplyMaterial(node, state->Side->Team, IsSolid);
  }

 private:
  static void ApplyMaterial(HolderNode& node, int state, bool isSolid) {
    const TemporaryMaterialSettings& settings = *node.Settings;
    // Other team values leave the present material in place. Team 1 gets `MaterialA` even as a
    // ghost; team 2 gets `MaterialB` when solid and `MaterialC` as a ghost.
    if (state != 1 && state != 2) return;
    const Ref<Material>& source = state == 1 ? settings.MaterialA : isSolid ? settings.MaterialB : settings.MaterialC;
    // The renderer gets a new material made from the source, so that colours set on it later do
    // not end up in the shared settings.
    node.Holder->Renderer->SetMaterial(New<Material>(source));
  }
};

struct HideEffectObjectsEvent : EcsEvent {};

class EffectObjectSetSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<EffectObjectSetSettings> Settings;
    Has<SceneObjectComponent> Scene;
    // Keeps the objects from being built twice for one entity.
    Lacks<EffectObjectSet> IsNew;
  };
  struct SetNode : Node {
    Has<EffectObjectSet> Objects;
  };

  EffectObjectSetSystem() {
    On<&EffectObjectSetSystem::BuildEffectObjects>();
    On<&EffectObjectSetSystem::HideEffectObjects>();
    On<&EffectObjectSetSystem::ScheduleFollowUp>();
  }

  void BuildEffectObjects(ComponentAddedEvent&, NewNode& node) {
    Ref<Transform> container = GameObject::Create("Effect objects")->GetTransform();
    container->SetParent(node.Scene->GameObject->GetTransform());
    // Set after the parent, because the position is relative to it: the container then sits at the
    // model's origin.
    container->SetLocalPosition({});
    auto make = [&](const Ref<GameObject>& prefab) {
      Ref<GameObject> object = Object::Instantiate(prefab, container);
      // Starts inactive, so that nothing is visible until other code shows it.
      object->SetActive(false);
      return object;
    };
    node.Entity->AddComponentOf<EffectObjectSet>([&](EffectObjectSet& set) {
      set.First = make(node.Settings->First);
      set.Second = make(node.Settings->Second);
      set.Third = make(node.Settings->Third);
      set.Fourth = make(node.Settings->Fourth);
    });
  }
  void HideEffectObjects(HideEffectObjectsEvent&, SetNode& node) {
    const EffectObjectSet& set = *node.Objects;
    for (const Ref<GameObject>& object : {set.First, set.Second, set.Third, set.Fourth}) object->SetActive(false);
  }
  void ScheduleFollowUp(ImpactEvent&, HitNode& node, Self<SetNode>) {
    // Each hit schedules its own event and cancels none. Hits at 0 s and 0.2 s therefore hide the
    // objects at 0.3 s and at 0.5 s.
    NewEventOfType<HideEffectObjectsEvent>().AttachNode(node).ScheduleDelayed(0.3f);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HitFlashSystem);
INSTALL("EffectsInstaller.Install", 500, HitSpawnSystem);
INSTALL("EffectsInstaller.Install", 500, HitSoundSystem);
INSTALL("EffectsInstaller.Install", 500, HolderSoundSystem);
INSTALL("EffectsInstaller.Install", 500, TemporaryMaterialSystem);
INSTALL("EffectsInstaller.Install", 500, EffectObjectSetSystem);

}  // namespace game
