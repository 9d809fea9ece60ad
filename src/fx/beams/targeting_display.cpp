/*
 * Once per late frame, finds what the weapons of the driven vehicle would hit, and shows it with
 * markers on the HUD canvas and beams from the muzzles. The marker pool has its own entity, tied
 * to the vehicle by the group key; the beams are stored on the weapon. Both need a driven vehicle,
 * a weapon with the matching settings and a canvas. These can appear in different orders, so the
 * arrival of each has its own creation handler. Update works with what those handlers have made.
 * The builders at the end supply the canvas and its prefabs.
 */
#include "fx/beams/targeting_display.h"

#include <algorithm>

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/hud/markers/target_markers.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "battle/world/effects/effect_instance.h"
#include "framework/system.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/camera_facing_quad.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "platform/physics/hull.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigidbody.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "render/decals/render_queue.h"
#include "services/math/game_layers.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(TargetMarkerSettings);
REGISTER(MultiTargetMarker);
REGISTER(BeamSightSettings);

namespace {

/// Shows what the player's weapon would hit now.
class TargetingDisplaySystem : public EntityLookup {
 public:
  using CanvasNode = NodeWith<TargetMarkerCanvas>;
  // A vehicle stops matching once AddVisualRoot has given it the component, so the handler does
  // its work once for a vehicle.
  struct HullNode : HudNodes::OtherVehicle {
    Has<SceneObjectComponent> Hull;
    Lacks<VisualRootComponent> IsNew;
  };
  struct DriverNode : HudNodes::DrivingVehicle {
    Has<TeamComponent> Team;
    Has<RigidbodyComponent> Body;
  };
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Turret;
    Has<VehicleGroupComponent> Vehicle;
  };
  struct MarkingNode : WeaponNode {
    Has<TargetMarkerSettings> Marks;
  };
  struct MultiMarkingNode : MarkingNode {
    Has<MultiTargetMarker> MarksAll;
  };
  // A weapon is a SightNode until MakeSight adds the made marker, and a BeamNode from then on. The
  // handlers that create beams ask for SightNode, so a weapon that has its beams doesn't get a
  // second set.
  struct SightNode : WeaponNode {
    Has<BeamSightSettings> Settings;
    Lacks<BeamSightMadeMarker> IsNew;
  };
  struct BeamNode : WeaponNode {
    Has<BeamSightSettings> Settings;
    Has<BeamSightComponent> Sight;
    Has<BeamSightMadeMarker> IsMade;
  };
  struct PoolNode : Node {
    Has<TargetMarkerPool> Pool;
    Has<VehicleGroupComponent> Vehicle;
  };

  // The parameters of a handler choose its event and the nodes that must exist for it to run. An
  // Optional node may be missing, and a NodeList may be empty, so those handlers check for it
  // themselves.
  TargetingDisplaySystem() {
    On<&TargetingDisplaySystem::AddVisualRoot>();
    On<&TargetingDisplaySystem::EnsureMarkerEntity>();
    On<&TargetingDisplaySystem::EnsureMarkersOfNew>();
    On<&TargetingDisplaySystem::CreateMarkerPool>();
    On<&TargetingDisplaySystem::MarkAllTargets>();
    On<&TargetingDisplaySystem::SetSideComparison>();
    On<&TargetingDisplaySystem::ResetMarkers>();
    On<&TargetingDisplaySystem::ClearMarkers>();
    On<&TargetingDisplaySystem::DestroyMarkers>();
    On<&TargetingDisplaySystem::CreateBeams>();
    On<&TargetingDisplaySystem::CreateBeamsOfNew>();
    On<&TargetingDisplaySystem::ReleaseBeams>();
    On<&TargetingDisplaySystem::ReleaseBeamsOfWeapon>();
    On<&TargetingDisplaySystem::ForgetCanvas>();
    On<&TargetingDisplaySystem::MarkOnNewCanvas>();
    On<&TargetingDisplaySystem::CreateBeamsOnNewCanvas>();
    OnLate<&TargetingDisplaySystem::Update>();
  }

  void AddVisualRoot(ComponentAddedEvent&, HullNode& vehicle) {
    vehicle.Entity->AddComponentOf<VisualRootComponent>(
        [&](auto& root) { root.GameObject = vehicle.Hull->GameObject; });
  }

  /// Creates one set of markers for all guns of a vehicle.
  void EnsureMarkerEntity(ComponentAddedEvent&, DriverNode&, OfSameVehicle<Optional<PoolNode>> markers,
                          OfSameVehicle<NodeList<MarkingNode>> weapons, All<CanvasNode>) {
    if (weapons.empty()) return;
    // The pool outlives the driving: ClearMarkers empties it but keeps its entity. A player who
    // drives the vehicle again therefore gets the old pool back, reset, and not a second one.
    if (markers) return markers->Pool->ResetAll();
    CreateMarkerEntity(weapons[0]);
  }
  // Covers a weapon that gets its settings while the vehicle is already driven. The second gun of
  // a vehicle finds the pool of the first and creates nothing.
  void EnsureMarkersOfNew(ComponentAddedEvent&, MarkingNode& weapon, OfSameVehicle<DriverNode>,
                          OfSameVehicle<Optional<PoolNode>> markers, All<CanvasNode>) {
    if (!markers) CreateMarkerEntity(weapon);
  }
  // Runs when CreateMarkerEntity has completed a PoolNode. The pool gets its prefab and parent
  // here, from the canvas that exists at that moment, so it can't be kept when the canvas goes;
  // see ForgetCanvas.
  void CreateMarkerPool(ComponentAddedEvent&, PoolNode& markers, OfSameVehicle<NodeList<MarkingNode>> weapons,
                        All<CanvasNode> canvas) {
    if (weapons.empty()) return;
    markers.Pool->MultiTarget = weapons[0].Entity->HasComponentOf<MultiTargetMarker>();
    markers.Pool->Init(canvas->Its->MarkerPrefab, canvas->Its->GetTransform());
  }
  // Covers a weapon that becomes multi-target when its pool exists already, because
  // CreateMarkerPool reads the component just once.
  void MarkAllTargets(ComponentAddedEvent&, MultiMarkingNode&, OfSameVehicle<PoolNode> markers) {
    markers->Pool->MultiTarget = true;
  }
  void SetSideComparison(ComponentAddedEvent&, PoolNode& markers, All<HudNodes::LocalPlayer> player) {
    markers.Pool->CompareGroups = true;
    markers.Pool->GroupKey = player->Side->Key;
  }
  void ResetMarkers(MovementSnappedEvent&, DriverNode&, OfSameVehicle<PoolNode> markers) { markers->Pool->ResetAll(); }
  void ClearMarkers(ComponentRemovedEvent&, DriverNode&, OfSameVehicle<PoolNode> markers, All<CanvasNode>) {
    markers->Pool->ClearAll();
  }
  void DestroyMarkers(ComponentRemovedEvent&, MarkingNode&, OfSameVehicle<NodeList<MarkingNode>> weapons,
                      OfSameVehicle<PoolNode> markers) {
    // The list still includes the weapon that is being removed. With two guns, the first removal
    // sees 2 and keeps the markers; the second sees 1 and destroys them.
    if (weapons.size() > 1) return;  // another weapon still needs the markers
    // The pool destroys its markers first, while its component can still be reached through the
    // entity.
    markers->Pool->DestroyAll();
    DeleteEntityWithEvent(*markers->Entity);
  }

  void CreateBeams(ComponentAddedEvent&, DriverNode& vehicle, Each<OfSameVehicle<SightNode>> weapon,
                   All<CanvasNode> canvas) {
    // Team 0 gets no beams. The team is checked here at creation and again in Update, because it
    // can change while the player drives.
    if (vehicle.Team->Team != 0) MakeSight(*weapon, *canvas->Its);
  }
  void CreateBeamsOfNew(ComponentAddedEvent&, SightNode& weapon, OfSameVehicle<DriverNode> vehicle,
                        All<CanvasNode> canvas) {
    if (vehicle->Team->Team != 0) MakeSight(weapon, *canvas->Its);
  }
  // Removing the made marker is enough: the weapon is then no longer a BeamNode, which triggers
  // ReleaseBeamsOfWeapon, and that releases the beams. ForgetCanvas uses the same path.
  void ReleaseBeams(ComponentRemovedEvent&, DriverNode&, Each<OfSameVehicle<BeamNode>> weapon) {
    weapon->Entity->RemoveComponentOf<BeamSightMadeMarker>();
  }
  void ReleaseBeamsOfWeapon(ComponentRemovedEvent&, BeamNode& weapon) {
    // The exchange empties the stored list before the first release, so no released beam stays in
    // it. MakeSight counts this list, and an old entry would keep it from creating a new beam.
    for (const Ref<BeamEffect>& beam : std::exchange(weapon.Sight->Beams, {})) {
      if (beam) beam->Release();
    }
    // The node can also break because the settings or another component left. The made marker is
    // then still there and must go, or the weapon would count as having beams.
    weapon.Entity->RemoveComponentIfPresent<BeamSightMadeMarker>();
  }

  // The markers disappear with the map. If the player drives, they are created again on the next map.
  void ForgetCanvas(ComponentRemovedEvent&, CanvasNode&, All<NodeList<PoolNode>> markers,
                    All<NodeList<BeamNode>> weapons) {
    for (PoolNode& node : markers) {
      node.Pool->DestroyAll();
      DeleteEntityWithEvent(*node.Entity);
    }
    for (BeamNode& weapon : weapons) weapon.Entity->RemoveComponentIfPresent<BeamSightMadeMarker>();
  }
  // Doesn't look for an existing pool, as EnsureMarkerEntity does: pools are created only while
  // there is a canvas, and ForgetCanvas deletes them with it.
  void MarkOnNewCanvas(ComponentAddedEvent&, CanvasNode&, All<DriverNode>,
                       OfSameVehicle<NodeList<MarkingNode>> weapons) {
    if (!weapons.empty()) CreateMarkerEntity(weapons[0]);
  }
  void CreateBeamsOnNewCanvas(ComponentAddedEvent&, CanvasNode& canvas, All<DriverNode> vehicle,
                              Each<OfSameVehicle<SightNode>> weapon) {
    if (vehicle->Team->Team != 0) MakeSight(*weapon, *canvas.Its);
  }

  void Update(LateFrameEvent&, DriverNode& vehicle, OfSameVehicle<Optional<PoolNode>> markers,
              OfSameVehicle<NodeList<WeaponNode>> weapons, All<CanvasNode>) {
    // The weapons share one pool, so the first one with an acceptable hit sets the markers for
    // this frame. If gun 1 hits nothing and gun 2 hits a target, gun 2 sets them and HideAll is
    // not called. Later guns still aim, for their aim points and beams.
    bool isMarked = false;
    for (WeaponNode& weapon : weapons) {
      bool hasBeams = weapon.Entity->HasComponentOf<BeamSightMadeMarker>();
      if (hasBeams && vehicle.Team->Team == 0) {  // the side has changed since the beams were created
        HideBeams(NodeOfEntity<BeamNode>(*weapon.Entity));
        hasBeams = false;
      }
      // Nothing would show the result, so the cast is saved. The weapon's AimPointComponent then
      // keeps its old values too.
      if (!markers && !hasBeams) continue;
      // Being a ghost matters just for weapons without beams: a ghost's beams still follow its
      // aim, and such a weapon can set markers as well.
      const bool isGhost = !hasBeams && vehicle.Entity->HasComponentOf<GhostComponent>();
      // A skipped weapon leaves isMarked as it was. If all weapons are skipped, the markers are
      // hidden after the loop, for example while the sight is opening.
      if (markers && (IsSightMoving(*weapon.Entity) || isGhost)) continue;

      // The data comes from a pool and can hold an earlier result, so it is reset before Aim fills
      // it.
      TargetingData& pass = Pools->TakeData().Reset();
      const RayTargetingResult* best = Aim(weapon, pass);
      // A target hit is not enough for a marker, as the pool must accept at least one of the hits.
      // The beams don't use this test and end at the first target hit either way.
      const bool marks = best && std::ranges::any_of(best->TargetHits, [](const TargetHit* hit) {
                           return TargetMarkerPool::Accepts(*hit);
                         });
      if (markers && marks && !isMarked) markers->Pool->Update(best->TargetHits);
      isMarked |= marks;
      if (hasBeams) UpdateBeams(best, NodeOfEntity<BeamNode>(*weapon.Entity), vehicle.Body->Rigidbody);
    }
    if (markers && !isMarked) markers->Pool->HideAll();
  }

 private:
  static constexpr int ObstacleMask = LayerMasks::SurfacesAndShapes;

  void CreateMarkerEntity(const MarkingNode& weapon) {
    IEntity& entity = CreateEntity("TargetMarkers");
    // The group is joined before the pool is added. When the pool completes the PoolNode,
    // CreateMarkerPool can therefore find the weapons of the same vehicle.
    entity.JoinGroup<VehicleGroupComponent>(weapon.Vehicle->Key);
    entity.AddComponentOf<TargetMarkerPool>();
  }

  void MakeSight(const SightNode& weapon, const TargetMarkerCanvas& canvas) {
    // The component stays on the weapon when the beams are released, so it may be here from an
    // earlier drive. Its values are copied again from the settings and the present canvas.
    weapon.Entity->AddComponentIfAbsent<BeamSightComponent>();
    auto& sight = weapon.Entity->GetComponentOf<BeamSightComponent>();
    sight.Range = weapon.Settings->Range;
    sight.Margin = weapon.Settings->Margin;
    sight.BeamPrefab = canvas.BeamPrefab;
    // Fills the list up to one beam for each muzzle, in the same order, because UpdateBeams pairs
    // them by index. After a release the list is empty, so a weapon with two muzzles gets two new
    // beams.
    while (sight.Beams.size() < weapon.Muzzles->Points.size())
      sight.Beams.push_back(CreateBeam(weapon, sight.BeamPrefab));
    // Comes last: it turns the weapon into a BeamNode, and Update may use the beams from then on.
    weapon.Entity->AddComponentIfAbsent<BeamSightMadeMarker>();
  }

  /// Returns the best hit on a target, or null.
  const RayTargetingResult* Aim(const WeaponNode& weapon, TargetingData& pass) {
    TargetingRequestEvent request(pass);
    // The event holds the pass by reference, and its handlers must fill it before this call
    // returns, because the result is read in the next statement.
    ScheduleEventOnNode(request, weapon);
    // A result that isn't null has at least one target hit. Callers rely on this when they take
    // the front of TargetHits without a check.
    const bool hasTarget = pass.AnyTargetHit() && pass.Best && pass.Best->HasTargetHits();
    if (auto* aim = weapon.Entity->TryGetComponentOf<AimPointComponent>()) {
      // Without a target, Point keeps its last value, so readers must look at HasNoTarget first.
      aim->HasNoTarget = !hasTarget;
      if (hasTarget) aim->Point = pass.Best->TargetHits.front()->Point;
    }
    return hasTarget ? pass.Best : nullptr;
  }
  static bool IsSightMoving(const IEntity& weapon) {
    return weapon.HasComponentOf<SightEnteringMarker>() || weapon.HasComponentOf<SightLeavingMarker>();
  }

  Ref<BeamEffect> CreateBeam(const WeaponNode& weapon, const Ref<GameObject>& prefab) {
    EffectInstanceRequest request;
    request.Prefab = prefab;
    ScheduleEventOnNode(request, weapon);
    auto beam = request.Instance->GetComponent<BeamEffect>();
    RenderQueue::SetInChildren(beam->GetGameObject(), RenderQueue::Effects, true);
    const Transform& turret = *weapon.Turret->GameObject->GetTransform();
    // The beam is placed before it is activated, so it doesn't appear for a moment where the
    // prefab was.
    request.Instance->SetPose(turret.Position(), turret.Rotation());
    beam->GetGameObject()->SetActive(true);
    beam->Awake();
    beam->SetColor({1, 0, 0, 1});
    beam->Show();
    return beam;
  }

  // Returns the first hit, in the order of RaycastAll, that isn't part of the vehicle's own body,
  // or nothing if there is none in range. The ray starts behind the muzzle, so it can meet the own
  // hull. If ownBody is null, no hit is skipped.
  static std::optional<Vector3> FirstObstacle(const Ray& ray, float range, const Ref<Rigidbody>& ownBody) {
    for (const RaycastHit& hit : Physics::RaycastAll(ray, range, ObstacleMask)) {
      if (!ownBody || !TeamRelations::BelongsToBody(ownBody, hit.Collider)) return hit.Point;
    }
    return {};
  }

  // The beams are switched off but kept. The next UpdateBeams can show them again without creating
  // anything.
  static void HideBeams(const BeamNode& weapon) {
    for (const Ref<BeamEffect>& beam : weapon.Sight->Beams) beam->SetEndpoints({}, Vector3::Forward, false, false);
  }
  static void UpdateBeams(const RayTargetingResult* best, const BeamNode& weapon, const Ref<Rigidbody>& ownBody) {
    BeamSightComponent& sight = *weapon.Sight;
    const Vector3 forward = weapon.Turret->GameObject->GetTransform()->Forward();
    for (int i = 0; const Ref<Transform>& muzzle : weapon.Muzzles->Points) {
      BeamEffect& beam = *At(sight.Beams, i++);
      // The muzzle's distance from its parent's origin serves as the barrel length. The ray starts
      // that far behind the muzzle, so an obstacle that the barrel already reaches into is still
      // found.
      const float barrel = muzzle->LocalPosition().Magnitude();
      const Vector3 start = muzzle->Position() - forward * barrel;
      // With a target, the beams of all muzzles meet at its first hit point. Without one, each
      // beam ends at its own obstacle.
      const auto end = best ? best->TargetHits.front()->Point : FirstObstacle({start, forward}, sight.Range, ownBody);
      if (end) {
        const float length = Vector3::Distance(start, *end);
        // With a barrel of 3 m and a margin of 0.5 m, an end 3.6 m away sets both flags, one at
        // 3.2 m only the second, and one at 2.8 m neither.
        beam.SetEndpoints(start, *end, barrel + sight.Margin <= length, barrel < length);
      } else {
        // Nothing is in range, so the beam is drawn at full length, and the second flag is off
        // because there is no end point on a surface.
        beam.SetEndpoints(start, start + forward * sight.Range, true, false);
      }
    }
    // Changes just in frames without a target, so it holds the last direction in which the weapon
    // aimed at none.
    if (!best) sight.LastDirection = forward;
  }

  static inline Injected<TargetingPools> Pools;
};
INSTALL("HudInstaller.RegisterSystems", 500, TargetingDisplaySystem);

const std::string BeamShader = Shader::Define(
    {.Name = "SightBeam", .Queue = 3000, .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1)}}});

// Makes a new material at each call, so the spot and the four lines of the prefab each have their
// own.
Ref<Material> BeamMaterial() {
  auto material = New<Material>(Shader::Find(BeamShader));
  material->SetMainTexture(Texture2D::White());
  return material;
}

// Both children get the same name, so Marker is what tells start lines from body lines. The two
// positions are the ends of the line.
template <class Marker>
void AddLinePair(GameObject& beam, const std::string& name) {
  for (int i = 0; i < 2; ++i) {
    beam.Child(name, [](GameObject& object) {
      object.AddComponent<Marker>();
      auto line = object.AddComponent<LineRenderer>();
      line->SetPositionCount(2);
      line->SetSharedMaterial(BeamMaterial());
    });
  }
}

Ref<GameObject> SightBeamPrefab() {
  return GameObject::Prefab("SightBeam", [](GameObject& object) {
    object.AddComponent<BeamEffect>()->FadeInTime = 0.3f;
    object.Child("Spot", [](GameObject& spot) {
      auto quad = spot.AddComponent<CameraFacingQuad>();
      quad->DrawMaterial = BeamMaterial();
      quad->UseInstance = true;
      quad->Size = 0.003f;
      quad->MaxCameraPull = 0.5f;  // drawn in front of the surface
    });
    AddLinePair<StartLineMarker>(object, "Start");
    AddLinePair<BodyLineMarker>(object, "Body");
  });
}

Ref<GameObject> TargetMarkerPrefab() {
  return GameObject::Prefab("TargetMarker", [](GameObject& object) {
    // Each hiding clip starts at the alpha where its showing clip ends: 1 for primary, 0.5 for
    // secondary. Change them in pairs, or the marker jumps in brightness when it begins to fade.
    Controller clips;
    clips.State(TargetMarkerView::IdleState).Write(&CanvasGroup::Alpha, 0, 0);
    clips.State(ToText(TargetMarkerState::Primary), 0.15f).Write(&CanvasGroup::Alpha, 0, 1);
    clips.State(ToText(TargetMarkerState::Secondary), 0.15f).Write(&CanvasGroup::Alpha, 0, 0.5f);
    clips.State(TargetMarkerView::HidePrimaryState, 0.3f).Write(&CanvasGroup::Alpha, 1, 0);
    clips.State(TargetMarkerView::HideSecondaryState, 0.3f).Write(&CanvasGroup::Alpha, 0.5f, 0);
    object.AddComponent<RectTransform>();
    // Lets the pointer reach controls that lie under a marker.
    object.AddComponent<CanvasGroup>()->BlocksRaycasts = false;
    object.AddComponent<Animator>()->Controller = clips;
    object.AddComponent<DelayedAction>();
    Ui::Child(object, "Frame", [](GameObject& frame) {
      Ui::Place(frame, {0.5f, 0.5f}, {0, 0}, {64, 64});
      UiSurface::Frame(frame, UiSurface::Text);
    });
  });
}

void BuildTargetMarkers(GameObject& screen) {
  Ui::Add<TargetMarkerCanvas>(screen, "Targets", [](TargetMarkerCanvas& canvas) {
    // Both prefabs are set before the canvas gets its entity, because the handlers of a new
    // CanvasNode read them at once.
    canvas.MarkerPrefab = TargetMarkerPrefab();
    canvas.BeamPrefab = SightBeamPrefab();
    Ui::OwnEntity(*canvas.GetGameObject());
  });
}
// Its initializer runs at program start and hands the builder to the HUD.
const bool isPart = HudCanvases::OnScreen(&BuildTargetMarkers, 40);

}  // namespace
}  // namespace game
