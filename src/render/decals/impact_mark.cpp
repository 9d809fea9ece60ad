/*
 * Lets players put marks on walls and shows the marks of other players. A mark entity first gets
 * an object from its loaded prefab, which completes MarkNode. For the player's own vehicle, the
 * key leads through MarkRequestEvent and MarkEvent to PlaceOwn, which builds the decal and stores
 * its ray in ImpactMarkPlacement. For other vehicles the way is reversed: a placement goes through
 * Relay, which sends a throttled MarkEvent to PlaceMark. Both ways keep the current decal in
 * MarkRecord, which also tells whether one must still be built.
 */
#include "render/decals/impact_mark.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/world/effects/effect_placement.h"
#include "content/assets/optional_asset.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/shown_vehicle.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(ImpactMarkPlacement);
REGISTER(MarkLookComponent);
REGISTER(MarkMarker);
REGISTER(MarkOwnerSettings);
REGISTER(MarkSound);
REGISTER(RandomColorList);

void MarkMarker::HideFrames() {
  for (const Ref<GameObject>& frame : {Frame1, Frame2, Frame3}) {
    if (frame) frame->SetActive(false);
  }
}

// Type 2 shows Frame2; a type outside 1 to 3 shows none. The other frames are not hidden here, so
// HideFrames must have run since the last use.
void MarkMarker::ShowFrame(int type) {
  if (type >= 1 && type <= 3) std::array{Frame1, Frame2, Frame3}[type - 1]->SetActive(true);
}

namespace {

/// Puts the marks of all players on walls. Limits how often each player can put one.
class ImpactMarkSystem : public EntityLookup {
 public:
  static constexpr float Reach = 10;         // metres in front of the muzzle
  static constexpr float Cooldown = 5.1f;    // seconds between two of the player's own marks
  static constexpr float RelayInterval = 2;  // seconds between two marks of another player

  struct NamedNode : Node {
    Has<MarkLookComponent> Look;
    Has<AssetRequestComponent> Source;
    Lacks<AssetLoadOptions> IsNew;
  };
  struct LoadedNode : Node {
    Has<MarkLookComponent> Look;
    Has<LoadedAssetComponent> Source;
  };
  struct ObjectNode : LoadedNode {
    Has<MarkRecord> Record;
    Has<SceneObjectComponent> Scene;
  };
  struct MarkNode : Node {
    Has<MarkRecord> Record;
    Has<DecalSettings> Settings;
    Has<ImpactMarkState> State;
    Has<MarkSound> Sound;
    Has<MarkLookComponent> Look;
  };
  struct UnplacedNode : MarkNode {
    Lacks<ImpactMarkPlacement> IsNew;
  };
  struct PlacedNode : MarkNode {
    Has<ImpactMarkPlacement> Placement;
  };
  struct OwnerNode : Node {
    Has<DecalContext> Context;
    Has<MarkOwnerSettings> Settings;
    Has<CombinedPartsComponent> Parts;
  };
  struct OwnVehicleNode : OwnerNode {
    Has<DriveInputComponent> IsOwn;
  };
  // Own and other vehicles exclude each other, so a MarkEvent takes either the path through
  // PlaceOwn or the one through PlaceMark.
  struct OtherVehicleNode : OwnerNode {
    Lacks<DriveInputComponent> IsOther;
  };
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Turret;
  };

  ImpactMarkSystem() {
    On<&ImpactMarkSystem::CreateMarkAgeing>();
    On<&ImpactMarkSystem::LoadMarkPrefab>();
    On<&ImpactMarkSystem::CreateMarkObject>();
    On<&ImpactMarkSystem::DestroyMarkObject>();
    On<&ImpactMarkSystem::PollMarkAction>();
    On<&ImpactMarkSystem::AimMark>();
    On<&ImpactMarkSystem::RelayMark>();
    On<&ImpactMarkSystem::RelayWaitingMarks>();
    On<&ImpactMarkSystem::PlaceKeptMark>();
    On<&ImpactMarkSystem::PlaceKeptMarks>();
    On<&ImpactMarkSystem::PlaceMark>();
    On<&ImpactMarkSystem::AddMark>();
    On<&ImpactMarkSystem::ReplaceMark>();
    On<&ImpactMarkSystem::RemoveMarkDecal>();
  }

  void CreateMarkAgeing(ComponentAddedEvent&, OwnerNode& owner) {
    const MarkOwnerSettings& limits = *owner.Settings;
    // Marks have their own limits but are given the same Entries as the decals of shots. This must
    // happen before a mark of the owner is placed or removed, as value() throws while MarkAgeing
    // is empty.
    owner.Context->MarkAgeing.emplace(owner.Parts->Root, limits.MaxCount, static_cast<float>(limits.LifetimeScale),
                                      owner.Context->Entries);
  }
  void LoadMarkPrefab(ComponentAddedEvent&, NamedNode& mark) {
    const bool isKnown = OptionalAsset::IsKnown(mark.Source->Reference->Name, *mark.Entity);
    if (isKnown) mark.Entity->AddComponentOf<AssetLoadOptions>();
  }
  void CreateMarkObject(ComponentAddedEvent&, LoadedNode& mark) {
    if (auto* prefab = dynamic_cast<GameObject*>(mark.Source->Asset.Pointer())) {
      BindNewObject(*mark.Entity, prefab);
    } else {
      Logger->Warn(FormatText("The impact mark \"{0}\" is not a prefab", mark.Source->Key));
    }
  }
  void DestroyMarkObject(ComponentRemovedEvent&, ObjectNode& mark) {
    // Copied before the removals, because the component that holds this reference is removed
    // below.
    const Ref<GameObject> object = mark.Scene->GameObject;
    IEntity& entity = *mark.Entity;
    // Either component may be the one whose removal caused the event, so both calls must accept an
    // absent one.
    entity.RemoveComponentIfPresent<MarkRecord>();
    entity.RemoveComponentIfPresent<SceneObjectComponent>();
    if (!object) return;
    object->GetComponent<EntityBehaviour>()->DetachEntity();
    Object::Destroy(object);
  }

  void PollMarkAction(FrameEvent&, MarkNode& mark, Joined<VehicleGroupComponent, OwnVehicleNode>) {
    if (!Input->IsActionTriggered(ModuleActions::Mark)) return;
    // Only a successful placement starts the cooldown, so a press that finds no wall can be
    // repeated at once.
    if (mark.State->NextAllowedTime < Time::RealtimeSinceStartup()) ScheduleEventOfTypeOnNode<MarkRequestEvent>(mark);
  }

  void AimMark(MarkRequestEvent&, MarkNode& mark, Joined<VehicleGroupComponent, NodeList<WeaponNode>> guns) {
    if (guns.empty()) return;
    const BarrelPose pose(*guns[0].Muzzles, *guns[0].Turret);
    const Vector3 axis = pose.AxisPoint(), barrel = pose.MuzzlePosition() - axis;
    RaycastHit hit;
    // The ray starts at the axis point instead of the muzzle, so a wall that the barrel reaches
    // into can still be found. If the muzzle is 2 metres from that point, the ray is 12 metres
    // long, 10 of them beyond the muzzle. The hit only decides whether an event is sent; the decal
    // is projected later from the same ray.
    if (!PhysicsUtil::RaycastIgnoring(axis, barrel, hit, barrel.Magnitude() + Reach, LayerMasks::Surfaces, nullptr))
      return;
    MarkEvent event(axis, barrel, pose.Up());
    ScheduleEventOnNode(event, mark);
  }

  void RelayMark(ComponentAddedEvent&, PlacedNode& mark, Joined<VehicleGroupComponent, OtherVehicleNode>) {
    Relay(mark);
  }
  /// A vehicle takes a while to be built, so its marks can arrive before it.
  void RelayWaitingMarks(ComponentAddedEvent&, OtherVehicleNode&,
                         Each<Joined<VehicleGroupComponent, PlacedNode>> mark) {
    if (!mark->Record->DecalObject) Relay(*mark);
  }

  // Restore the marks of the player's own vehicle when it is created again.
  void PlaceKeptMark(ComponentAddedEvent&, PlacedNode& mark, Joined<VehicleGroupComponent, OwnVehicleNode> owner) {
    PlaceAgain(mark, *owner);
  }
  void PlaceKeptMarks(ComponentAddedEvent&, OwnVehicleNode& owner,
                      Each<Joined<VehicleGroupComponent, PlacedNode>> mark) {
    PlaceAgain(*mark, owner);
  }

  void PlaceMark(MarkEvent& event, PlacedNode& mark, Joined<VehicleGroupComponent, OtherVehicleNode> owner) {
    Ref<GameObject> decal = BuildMarkDecal(*owner->Context, *mark.Settings, event);
    if (!decal) return;
    // Must be set before Announce, which takes the renderer from this object.
    mark.Record->DecalObject = decal;
    Announce(mark, *owner, event.Origin);
  }
  void AddMark(MarkEvent& event, UnplacedNode& mark, Joined<VehicleGroupComponent, OwnVehicleNode> owner) {
    PlaceOwn(*mark.Entity, *owner, event);
  }
  void ReplaceMark(MarkEvent& event, PlacedNode& mark, Joined<VehicleGroupComponent, OwnVehicleNode> owner) {
    PlaceOwn(*mark.Entity, *owner, event);
  }

  // Also runs in the middle of PlaceOwn, when the old placement is removed. The renderer is taken
  // out of the registry before its decal is removed, so that the registry does not keep a
  // reference to a destroyed object.
  void RemoveMarkDecal(ComponentRemovedEvent&, PlacedNode& mark, Joined<VehicleGroupComponent, OwnerNode> owner) {
    if (Ref<RendererRegistry> registry = RegistryFor(mark, *owner))
      std::erase(registry->Renderers, mark.Record->DecalRenderer);
    owner->Context->MarkAgeing.value().Remove(mark.Record->DecalObject);
    *mark.Record = {};  // otherwise a new placement in the same frame would keep the destroyed decal
  }

  static inline Injected<IInputService> Input;

 private:
  /// Merges marks that arrive within the interval into one event at its end, with the latest position.
  void Relay(PlacedNode& mark) {
    const float now = Time::RealtimeSinceStartup();
    const MarkEvent latest(mark.Placement->Origin, mark.Placement->Direction, mark.Placement->Up);
    auto [place, isNew] = mark.State->Throttle.try_emplace(mark.Look->IconKey);
    MarkThrottleEntry& window = place->second;
    // The window's time is when its event was or will be sent. For placements at 10, 10.5 and 11
    // seconds, the first is sent at once, the second schedules an event for 12, and the third only
    // replaces the contents of that event. One at 12.5 finds it already sent and schedules the
    // next for 14.
    const float wait = window.Time + RelayInterval - now;
    // A new entry has time 0, so without isNew a first mark within two seconds of real time 0
    // would be delayed.
    if (isNew || wait <= 0) {
      window = {std::make_shared<MarkEvent>(latest), now};
      NewEvent(window.Pending).AttachNode(mark).Schedule();
    } else if (now < window.Time) {
      *window.Pending = latest;
    } else {
      // A new event object leaves the one already sent untouched. The window and the scheduled
      // event share it, so later placements can still change its position.
      window = {std::make_shared<MarkEvent>(latest), window.Time + RelayInterval};
      NewEvent(window.Pending).AttachNode(mark).ScheduleDelayed(wait);
    }
  }

  // Gives no sound, effect or cooldown, since the mark is not new. It is also reached when
  // PlaceOwn adds a placement; the decal is already recorded then, and the first check prevents a
  // second one.
  static void PlaceAgain(PlacedNode& mark, OwnerNode& owner) {
    if (mark.Record->DecalObject) return;
    const MarkEvent place(mark.Placement->Origin, mark.Placement->Direction, mark.Placement->Up);
    mark.Record->DecalObject = BuildMarkDecal(*owner.Context, *mark.Settings, place);
    if (mark.Record->DecalObject) RegisterMarkRenderer(mark, owner);
  }

  /// Returns the colour of a mark, which is the same for all players.
  static const Color& ColorOf(const IEntity& mark, const std::vector<Color>& colors) {
    // With 4 colours, ids 1, 2 and 3 give 40503, 81006 and 121510 after the shift, and so the
    // indices 3, 2 and 2. The list must not be empty, as the remainder would divide by zero.
    const std::uint64_t mixed = static_cast<std::uint64_t>(mark.Id()) * 2654435761u;  // neighbouring ids differ
    return colors[(mixed >> 16) % colors.size()];
  }
  static void BindNewObject(IEntity& entity, const Ref<GameObject>& prefab) {
    Ref<GameObject> object = Object::Instantiate(prefab);
    Ref<EntityBehaviour> binding = object->AddComponent<EntityBehaviour>();
    // MarkNode needs this state. It is added, and the tint is set, before AttachEntity, so that
    // the object is complete when it is bound.
    object->AddComponent<ImpactMarkState>();
    const Ref<RandomColorList> sprays = object->GetComponent<RandomColorList>();
    if (sprays && !sprays->Colors.empty())
      object->GetComponent<DecalSettings>()->Tint = ColorOf(entity, sprays->Colors);
    binding->AttachEntity(entity);
    entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
    // Added last because it completes MarkNode: a mark that already has a placement can then get
    // its decal with its object in place.
    entity.AddComponentOf<MarkRecord>();
  }

  static Ref<GameObject> BuildMarkDecal(DecalContext& context, const DecalSettings& settings, const MarkEvent& event) {
    DecalRequest request = settings.RequestFor(event.Origin, event.Direction, event.Up);
    Ref<Mesh> mesh;
    if (!context.Generator.TryBuild(request, mesh)) return nullptr;
    return context.MarkAgeing.value().Add(mesh, settings.Material, settings.Tint, settings.Lifetime);
  }

  void PlaceOwn(IEntity& entity, OwnerNode& owner, const MarkEvent& event) {
    // MarkNode does not depend on the placement, so it still matches while the placement is
    // removed and added again below.
    MarkNode& mark = NodeOfEntity<MarkNode>(entity);
    Ref<GameObject> decal = BuildMarkDecal(*owner.Context, *mark.Settings, event);
    // Leaving here keeps the old decal and its placement, and starts no cooldown.
    if (!decal) return;
    entity.RemoveComponentIfPresent<ImpactMarkPlacement>();  // removing it also removes the old decal
    // Must stand between the two steps. The removal runs RemoveMarkDecal, which clears the record;
    // the addition runs PlaceKeptMark, which would build a second decal if none were recorded.
    mark.Record->DecalObject = decal;
    entity.AddComponentOf<ImpactMarkPlacement>([&](auto& placement) {
      placement.Origin = event.Origin;
      placement.Direction = event.Direction;
      placement.Up = event.Up;
    });
    StartCooldown(*mark.State);
    Announce(mark, owner, event.Origin);
  }

  static void StartCooldown(ImpactMarkState& state) { state.NextAllowedTime = Time::RealtimeSinceStartup() + Cooldown; }

  void Announce(MarkNode& mark, OwnerNode& owner, const Vector3& origin) {
    PlayMarkSound(*mark.Sound, origin);
    RegisterMarkRenderer(mark, owner);
    if (owner.Entity->HasComponentOf<ControlEnabledComponent>()) ShowMarkEffect(*owner.Settings, *mark.Look);
  }

  void PlayMarkSound(const MarkSound& sound, const Vector3& point) {
    Ref<GameObject> instance =
        EffectPlacement::Request(*this, sound.Source->GetGameObject(), sound.Source->Clip->Length);
    if (!instance) return;
    // Moved before it is activated and played, so that the sound does not start at another place.
    instance->GetTransform()->SetPosition(point);
    instance->SetActive(true);
    instance->GetComponent<AudioSource>()->Play();
  }

  void ShowMarkEffect(const MarkOwnerSettings& effect, const MarkLookComponent& look) {
    Ref<GameObject> instance =
        EffectPlacement::Request(*this, effect.EffectPrefab->GetGameObject(), effect.EffectLifetime);
    if (!instance) return;
    SceneObjectUtil::AttachAndReset(instance->GetTransform(), effect.EffectParent->GetTransform());
    Ref<MarkMarker> marker = instance->GetComponent<MarkMarker>();
    marker->Icon->SetKey(look.IconKey);
    marker->ShowFrame(look.Type);
    marker->GetGameObject()->SetActive(true);
  }

  /// Returns null if the mark is not to be registered.
  static Ref<RendererRegistry> RegistryFor(MarkNode& mark, OwnerNode& owner) {
    // The argument true includes inactive children. Adding and removing a renderer both find the
    // registry here, so RegisterRenderer must keep its value while a decal is registered.
    return mark.Settings->RegisterRenderer ? owner.Settings->GetComponentInChildren<RendererRegistry>(true) : nullptr;
  }

  static void RegisterMarkRenderer(MarkNode& mark, OwnerNode& owner) {
    Ref<RendererRegistry> registry = RegistryFor(mark, owner);
    if (!registry) return;
    mark.Record->DecalRenderer = mark.Record->DecalObject->GetComponent<Renderer>();
    registry->Renderers.push_back(mark.Record->DecalRenderer);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ImpactMarkSystem);

}  // namespace game
