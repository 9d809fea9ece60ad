/*
 * Places surfaces on the ground, spawns and colours them, and shows ripples where shots land. The
 * client that drives the owner computes the pose. Pose and team together then trigger the spawn,
 * and the stored root makes the surface visible to the colour and impact handlers. Removing the
 * team or the pose hides the surface but keeps its object, so that a later arrival can show it
 * again. Ripples run as coroutines in a fixed set of slots, which write to the material that the
 * renderer currently uses, so each material swap has to be followed by ResetSlots.
 */
#include "battle/world/objects/ground_object.h"

#include "battle/teams/hostility.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/keyed_spawning.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "services/math/game_layers.h"

namespace game {

// Builds a shader property name for one slot, for example "_RippleCentre2" for slot 2.
static PropertyId SlotProperty(const char* prefix, int slot) { return PropertyId(prefix + std::to_string(slot)); }
PropertyId ImpactRipple::RippleProperty(int slot) { return SlotProperty("_Ripple", slot); }
PropertyId ImpactRipple::CentreProperty(int slot) { return SlotProperty("_RippleCentre", slot); }
PropertyId ImpactRipple::StrengthProperty(int slot) { return SlotProperty("_RippleStrength", slot); }

// Uses the slots in turn. When all are busy, the next one holds the oldest ripple, which is
// stopped first, because two coroutines in one slot would overwrite each other's values.
void ImpactRipple::AddImpact(const Vector3& position) {
  Coroutine& slot = Slots[NextSlot];
  if (!slot.IsDone()) StopCoroutine(slot);
  slot = StartCoroutine(Ripple(NextSlot, position));
  NextSlot = (NextSlot + 1) % SlotCount;
}

// Takes the position by value, because the coroutine continues after the caller's reference may
// have ended. It advances one step per frame: an extent of 1 with 4 steps writes 0, 0.25, 0.5,
// 0.75 and 1.
Routine ImpactRipple::Ripple(int slot, Vector3 position) {
  for (float total = 0; total <= RippleExtent; total += RippleExtent / RippleSteps) {
    // The member is read again in each frame, so a ripple that is running during a material swap
    // goes on in the new material.
    RippleMaterial->SetFloat(RippleProperty(slot), total);
    RippleMaterial->SetVector(CentreProperty(slot), position);
    co_await NextFrame();
  }
  // Frees the slot, so that AddImpact finds nothing to stop here.
  Slots[slot] = {};
}

// Has to run after each change of the renderer's material. Otherwise the ripples would be written
// to the old one, and the new one would lack its strengths.
void ImpactRipple::ResetSlots() {
  RippleMaterial = Renderer->Material();
  for (int slot = 0; slot < SlotCount; ++slot) RippleMaterial->SetFloat(StrengthProperty(slot), 0.3f);
  NextSlot = 0;
}

void GroundObject::Awake() {
  Animator = GetComponent<platform::Animator>();
  Ripple->ResetSlots();
  // Remembered before a swap can happen, because SwapToOwnMaterial has no other way back.
  OwnMaterial = SurfaceRenderer->Material();
}

// Used for the first showing and for each later one, so it resets the material value and switches
// the colliders on again.
void GroundObject::Activate() {
  Ref<Material> material = SurfaceRenderer->Material();
  material->SetFloat(ValueProperty(), 0);
  if (Ref<Camera> camera = MainCamera()) {
    // The limit belongs to the shader, not to this material, so it affects other users of the same
    // shader. It is 300 when the camera produces a depth texture and 150 otherwise. Without a main
    // camera it stays as it was.
    material->Shader()->MaximumLod = camera->DepthTextureMode != DepthTexture::None ? 300 : 150;
  }
  Animator->SetTrigger(ShowTrigger);
  ColliderA->Enabled = ColliderB->Enabled = true;
}
void GroundObject::Deactivate() {
  Animator->SetTrigger(HideTrigger);
  // The colliders go off at once, while the hiding animation has only been triggered. Shots pass
  // through a surface that is still fading.
  ColliderA->Enabled = ColliderB->Enabled = false;
}

void GroundObject::PlayEffectAt(const Vector3& position, bool playSound) {
  Ripple->AddImpact(position);
  if (playSound) PlaySoundAt(position);
}
void GroundObject::PlaySoundAt(const Vector3& position) {
  if (HitClips.empty()) return;
  constexpr float afterglow = 0.3f;  // seconds
  // The sound gets its own object, so it plays to its end even if the surface is hidden or
  // destroyed. A clip of 1.2 seconds is removed after 1.5 seconds.
  Ref<AudioSource> source = Object::Instantiate(SoundPrefab);
  source->Clip = At(HitClips, Random::Range(0, static_cast<int>(HitClips.size())));
  source->GetTransform()->SetPose(position, Quaternion::Identity);
  source->Play();
  Object::Destroy(source->GetGameObject(), source->Clip->Length + afterglow);
}

void GroundObject::SwapToAlternateMaterial() {
  SurfaceRenderer->SetMaterial(AlternateMaterial);
  Ripple->ResetSlots();
}
void GroundObject::SwapToOwnMaterial() {
  SurfaceRenderer->SetMaterial(OwnMaterial);
  Ripple->ResetSlots();
}
void GroundObject::ApplyMaterialValue() { SurfaceRenderer->Material()->SetFloat(ValueProperty(), MaterialValue); }
void GroundObject::SetLayer(int layer) {
  // Rays are filtered by the layer of the object that holds the collider, so both collider objects
  // need the layer as well as the root.
  GetGameObject()->Layer = ColliderA->GetGameObject()->Layer = ColliderB->GetGameObject()->Layer = layer;
}
void GroundObject::DestroySelf() { Object::Destroy(GetGameObject()); }
Ref<Camera> GroundObject::MainCamera() {
  // Looks the camera up again once the kept reference is empty, for example after the camera was
  // destroyed.
  if (!CachedCamera) CachedCamera = Camera::Main();
  return CachedCamera;
}
PropertyId GroundObject::ValueProperty() { return "_Value"; }

namespace {

/// Places surfaces on the battlefield, and shows ripples where shots hit them.
class GroundObjectSystem : public EntityLookup {
 public:
  // The pose is excluded, so adding it in PlaceAhead ends the search for this object.
  struct NewNode : Node {
    Has<DeployedObjectComponent> IsDeployed;
    Lacks<PlacementPoseComponent> HasNoPlace;
    Lacks<SpawnedRootComponent> IsNothingElse;
  };
  struct OwnerNode : Node {
    Has<SceneObjectComponent> Model;
    Has<PartsShownMarker> IsThere;

    bool IsDrivenHere() const { return BotBrain::IsDrivenHere(*Entity); }
  };
  struct PlacedNode : Node {
    Has<TeamComponent> Side;
    Has<PlacementPoseComponent> Placement;
    Lacks<PrefabMissingMarker> CanStand;
  };
  struct LibraryNode : Node {
    Has<PrefabLibraryComponent> Library;
  };
  struct SurfaceNode : Node {
    Has<PlacementPoseComponent> Placement;
    Has<SpawnedRootComponent> Spawned;

    // Needs a root that still exists and has a GroundObject, because the pointer is dereferenced
    // without a test.
    GroundObject& Surface() const { return *Spawned->Root->GetComponent<GroundObject>(); }
  };
  struct SidedNode : SurfaceNode {
    Has<TeamGroupComponent> Side;
  };
  // Surfaces without a side belong to a single player. Excluding the team group keeps a surface
  // from being coloured by both the team and the player rule.
  struct OwnedNode : SurfaceNode {
    Has<PlayerGroupComponent> Player;
    Lacks<TeamGroupComponent> HasNoSide;
  };
  struct SideMarkedNode : SurfaceNode {
    Has<DeployedSideComponent> Look;
  };
  struct PersonNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct SidedPersonNode : PersonNode {
    Has<TeamGroupComponent> Side;
  };
  struct SidedPlayerNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamGroupComponent> Side;
  };
  struct KnownPersonNode : PersonNode {
    Has<PlayerGroupComponent> Player;
  };
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  struct AimingNode : WeaponNode {
    Has<CurrentTarget> Target;
  };
  using Surfaces = All<NodeList<SurfaceNode>>;

  GroundObjectSystem() {
    On<&GroundObjectSystem::PlaceAhead>();
    On<&GroundObjectSystem::SpawnGroundObject>();
    On<&GroundObjectSystem::SwapUnlessSameGroup>();
    On<&GroundObjectSystem::SwapUnlessSameTeam>();
    On<&GroundObjectSystem::SwapForNewSide>();
    On<&GroundObjectSystem::SwapForNewPerson>();
    On<&GroundObjectSystem::SwapForSideOne>();
    On<&GroundObjectSystem::Deactivate>();
    On<&GroundObjectSystem::ImpactFromHitEvent>();
    On<&GroundObjectSystem::ImpactFromEvent>();
    On<&GroundObjectSystem::QuietImpactFromNode>();
  }

  /// Waits for the owner's vehicle, which can arrive later, and places the surface in front of it.
  void PlaceAhead(FrameEvent&, NewNode& object, Joined<VehicleGroupComponent, OwnerNode> owner) {
    // The pose is computed on one client only. Others leave the object alone until it has a pose.
    if (!owner->IsDrivenHere()) return;
    object.Entity->AddComponent(DeployPlacement::ComputePose(*owner->Model->GameObject->GetTransform()));
  }

  void SpawnGroundObject(ComponentAddedEvent&, PlacedNode& object, Self<Optional<SurfaceNode>> known,
                         All<LibraryNode> map) {
    // A surface that already has a root is shown again instead of being copied a second time.
    if (known) return Reactivate(*known, object.Side->Team);
    Ref<GameObject> clone = PrefabKeys::Copy(*map->Library, PrefabKeys::GroundObject, *object.Entity);
    if (!clone) return;
    PhysicsUtil::SetPositionSafe(*clone->GetTransform(), object.Placement->Pose.Position);
    PhysicsUtil::SetRotationSafe(*clone->GetTransform(), object.Placement->Pose.Orientation);
    clone->GetComponent<EntityBehaviour>()->AttachEntity(*object.Entity);
    // Has to precede Activate, which uses the Animator that Awake fetches when the object becomes
    // active.
    clone->SetActive(true);
    Ref<GroundObject> surface = clone->GetComponent<GroundObject>();
    surface->Activate();
    surface->SetLayer(ObjectLayers::Surfaces);
    // Completes the nodes of the colour handlers, which swap materials through GroundObject. Awake
    // has to have stored the own material by then.
    object.Entity->AddComponent(std::make_shared<SpawnedRootComponent>(clone));
    // Kinematic, so forces and impacts do not move the surface. The link goes on the same object,
    // where hits look for it.
    clone->AddComponent<Rigidbody>()->IsKinematic = true;
    Ref<EntityLink> link = clone->AddComponent<EntityLink>();
    link->Team = object.Side->Team;
    link->Bind(*object.Entity);
  }

  // Players of other sides see the surface in another colour.
  void SwapUnlessSameTeam(ComponentAddedEvent&, SidedNode& object) {
    if (!TeamRelations::IsFriend(*object.Entity)) object.Surface().SwapToAlternateMaterial();
  }
  void SwapUnlessSameGroup(ComponentAddedEvent&, OwnedNode& object, All<KnownPersonNode> person) {
    SwapUnlessSame(object, *person);
  }
  /// Updates the colours when the player joins a side. Until then, the player watched the battle.
  void SwapForNewSide(ComponentAddedEvent&, AnyOf<SidedPersonNode, SidedPlayerNode>, All<NodeList<SidedNode>> objects) {
    // Each surface is decided again in both directions, because its present colour was chosen
    // while the player had no side.
    for (SidedNode& object : objects) {
      if (TeamRelations::IsFriend(*object.Entity)) {
        object.Surface().SwapToOwnMaterial();
      } else {
        object.Surface().SwapToAlternateMaterial();
      }
    }
  }
  void SwapForNewPerson(ComponentAddedEvent&, KnownPersonNode& person, All<NodeList<OwnedNode>> objects) {
    for (OwnedNode& object : objects) SwapUnlessSame(object, person);
  }
  // Depends on the side in the component alone, and does not ask who is watching.
  void SwapForSideOne(ComponentAddedEvent&, SideMarkedNode& object) {
    if (object.Look->Side == 1) object.Surface().SwapToAlternateMaterial();
  }
  void Deactivate(ComponentRemovedEvent&, PlacedNode& object, Self<SurfaceNode> surface) {
    // The root may already have been destroyed, and then there is nothing left to hide.
    if (surface->Spawned->Root) surface->Surface().Deactivate();
  }

  void ImpactFromHitEvent(HitListEvent& event, WeaponNode&, Surfaces surfaces) {
    // Shots that met no surface carry none, and are skipped.
    if (event.Surface) ImpactNearby(surfaces, event.Surface->Point, true);
  }
  void ImpactFromEvent(AnyOf<ProjectileSurfaceEvent, ProjectileBounceEvent> impact, Node&, Surfaces surfaces) {
    impact.Visit([&](const auto& event) { ImpactNearby(surfaces, event.Point, true); });
  }
  // Shows the ripple without a sound, unlike the two handlers above.
  void QuietImpactFromNode(FireSustainEvent&, AimingNode& weapon, Surfaces surfaces) {
    if (weapon.Target->Surface) ImpactNearby(surfaces, weapon.Target->Surface->Point, false);
  }

 private:
  /// Shows the surface again after the server has sent its side again.
  static void Reactivate(const SurfaceNode& object, std::uint8_t team) {
    if (!object.Spawned->Root) return;
    object.Surface().Activate();
    // The side may differ from the one before, and hits read it from the link, so it is renewed
    // along with the visible part.
    object.Spawned->Root->GetComponent<EntityLink>()->Team = team;
  }
  static void SwapUnlessSame(OwnedNode& object, const KnownPersonNode& person) {
    if (!TeamUtil::InSameGroup<PlayerGroupComponent>(*person.Entity, *object.Entity))
      object.Surface().SwapToAlternateMaterial();
  }
  static void ImpactNearby(const Surfaces& surfaces, const Vector3& position, bool playSound) {
    for (SurfaceNode& node : surfaces) {
      if (!node.Spawned->Root) continue;
      GroundObject& surface = node.Surface();
      // Measures to the bounds of the first collider. A point inside them is its own nearest
      // point, with distance 0. A point 0.05 outside still counts, and one 0.2 outside does not.
      // Overlapping surfaces can each show the same impact.
      Vector3 nearest = surface.ColliderA->ClosestPointOnBounds(position);
      if (Vector3::Distance(position, nearest) < 0.1f) surface.PlayEffectAt(position, playSound);
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, GroundObjectSystem);

REGISTER(TeamComponent);
REGISTER(DeployedObjectComponent);
REGISTER(PlacementPoseComponent);
REGISTER(DeployedSideComponent);

}  // namespace game
