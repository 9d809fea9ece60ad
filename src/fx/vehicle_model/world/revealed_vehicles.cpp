/*
 * Shows revealed vehicles in one colour and keeps their markers in view. When a hull gains
 * RevealedMarker, the first system sets up its override and gives the turret the same material
 * instance, so a colour or value set through the hull reaches both. OverridePairReady then marks a
 * part as set up: gaining it shows the override, and losing it hides it. The second system reacts
 * to the same marker by pinning the follower of an opponent and moving its health to the front or
 * back.
 */
#include "fx/vehicle_model/world/revealed_vehicles.h"

#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/followers.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_fade.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/paint_shader.h"

namespace game {

REGISTER(SingleMaterialOverride);
REGISTER(RevealColour);
REGISTER(RevealColours);
REGISTER(RevealedMarker);

// Must run before SetVisible and SetValue, which use the renderer and material stored here. The
// renderer stays off until SetVisible turns it on. A given material is shared, not copied, so
// later changes to it show on each object that uses it.
Ref<Material> SingleMaterialOverride::Setup(const Ref<Material>& material) {
  OverrideRenderer = TargetObject->GetComponent<Renderer>();
  OverrideRenderer->Enabled = false;
  OverrideMaterial = material ? material : Object::Instantiate(At(OverrideRenderer->SharedMaterials(), 0));
  // Keeps the number of slots, so that every submesh is still drawn, now with the same material.
  OverrideRenderer->SetMaterials(std::vector(OverrideRenderer->SharedMaterials().size(), OverrideMaterial));
  SetValue(1);
  SetEnabled(true);
  return OverrideMaterial;
}
void SingleMaterialOverride::SetValue(float value) { OverrideMaterial->SetFloat(PaintShaderIds::EffectFloat, value); }

namespace {

/// Shows revealed vehicles in one colour. While a part fades, its colour fades too.
class MaterialOverrideSystem : public EntityLookup {
 public:
  static inline const PropertyId ColourId = "_Color";

  struct OverrideNode : Node {
    Has<SingleMaterialOverride> Override;
  };
  // Hulls and turrets both carry an override; RevealedMarker tells them apart, as it sits on the
  // vehicle and not on the gun.
  struct HullNode : OverrideNode {
    Has<RevealedMarker> IsRevealed;
  };
  struct CoveredHullNode : HullNode {
    Has<OverridePairReady> IsReady;
  };
  // Used through WholeHull as a filter: a handler that takes it runs only while the revealed hull
  // is not destroyed.
  struct WholeHullNode : HullNode {
    Lacks<DestroyedComponent> IsWhole;
  };
  struct TurretNode : OverrideNode {
    Lacks<RevealedMarker> IsNoVehicle;
  };
  // Matches hulls and turrets alike, once their override has been set up.
  struct ReadyNode : OverrideNode {
    Has<OverridePairReady> IsReady;
  };
  struct LookNode : ReadyNode {
    Has<RendererComponent> Part;
  };
  struct FadingNode : ReadyNode {
    Has<RendererFadeComponent> Fade;
  };
  struct WreckNode : ReadyNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct ColourNode : Node {
    Has<RevealColour> Colour;
  };
  struct ColoursNode : Node {
    Has<RevealColours> Colours;
  };
  struct PersonNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using WholeHull = Joined<VehicleGroupComponent, WholeHullNode>;
  using Turrets = Joined<VehicleGroupComponent, NodeList<TurretNode>>;  // a gun may be missing for a moment

  MaterialOverrideSystem() {
    On<&MaterialOverrideSystem::ColourFromHolder>();
    On<&MaterialOverrideSystem::ColourByRelation>();
    On<&MaterialOverrideSystem::CoverNewTurret>();
    On<&MaterialOverrideSystem::ShowOverride>();
    On<&MaterialOverrideSystem::HideOverride>();
    On<&MaterialOverrideSystem::EndReveal>();
    On<&MaterialOverrideSystem::HideAndClear>();
    On<&MaterialOverrideSystem::ShowAgain>();
    On<&MaterialOverrideSystem::FullValueWhenVisible>();
    On<&MaterialOverrideSystem::HalfValue>();
    On<&MaterialOverrideSystem::ValueWhenFadeStarts>();
    On<&MaterialOverrideSystem::ValueOfFade>();
  }

  // If there are several devices, the colour of the first one is used.
  void ColourFromHolder(ComponentAddedEvent&, HullNode& hull, Turrets turrets, All<NodeList<ColourNode>> devices) {
    if (!devices.empty()) SetColour(hull, turrets, devices[0].Colour->Color);
  }
  void ColourByRelation(ComponentAddedEvent&, HullNode& hull, Turrets turrets, All<Optional<PersonNode>> person,
                        All<NodeList<ColoursNode>> devices) {
    if (devices.empty()) return;
    const RevealColours& colours = *devices[0].Colours;
    // Without a driver entity, every vehicle gets the colour for others.
    SetColour(hull, turrets, person && *hull.Entity == *person->Entity ? colours.Own : colours.Other);
  }
  /// Covers the turret of a gun that is replaced while the vehicle is revealed.
  void CoverNewTurret(ComponentAddedEvent&, TurretNode& turret, Joined<VehicleGroupComponent, CoveredHullNode> hull) {
    // Setup resets the shared material to 1, so the value is read before pairing and written back
    // afterwards. Otherwise a new gun on a half-visible vehicle would make the hull jump to the
    // full value too.
    const float value = hull->Override->OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat);
    PairOverrides(*hull, turret);
    hull->Override->SetValue(value);
    // The turret of a wreck stays hidden, as in HideAndClear.
    turret.Override->SetVisible(!hull->Entity->HasComponentOf<DestroyedComponent>());
  }
  void ShowOverride(ComponentAddedEvent&, ReadyNode& part) { part.Override->SetVisible(true); }
  void HideOverride(ComponentRemovedEvent&, ReadyNode& part) {
    // The renderer is empty until Setup has run, and SetVisible would dereference it.
    if (part.Override->OverrideRenderer) part.Override->SetVisible(false);
  }
  void EndReveal(ComponentRemovedEvent&, HullNode& hull, Turrets turrets) {
    // Removing the component is enough, because HideOverride reacts to it and turns the renderers
    // off. The override's material is kept.
    hull.Entity->RemoveComponentIfPresent<OverridePairReady>();
    for (TurretNode& turret : turrets) turret.Entity->RemoveComponentIfPresent<OverridePairReady>();
  }
  void HideAndClear(ComponentAddedEvent&, WreckNode& hull, Turrets turrets) {
    SetVisible(turrets, false);
    // The hull's renderer stays on, but a value of 0 removes the effect. As the material is
    // shared, this applies to the turrets as well.
    hull.Override->SetValue(0);
  }
  void ShowAgain(ComponentRemovedEvent&, WreckNode& hull, Turrets turrets) {
    SetVisible(turrets, true);
    // A vehicle may come back as a ghost, and then its colour must be as faint as the rest of it.
    const bool isGhost = hull.Entity->HasComponentOf<GhostComponent>();
    hull.Override->SetValue(isGhost ? SceneConstants::HalfValue : SceneConstants::FullValue);
  }

  void FullValueWhenVisible(RendererFullEvent&, LookNode& part) {
    // A part whose own renderer is off keeps its value.
    if (part.Part->Renderer->Enabled) part.Override->SetValue(SceneConstants::FullValue);
  }
  void HalfValue(EffectMaterialStartedEvent&, ReadyNode& part) { part.Override->SetValue(SceneConstants::HalfValue); }
  // Skips wrecks, because their colour was removed and must not reappear while they fade.
  void ValueWhenFadeStarts(RendererFadeStartedEvent&, FadingNode& part, WholeHull) {
    part.Override->SetValue(part.Fade->Value);
  }
  // Follows the fade in each frame, so the colour and the part change together. The hull and
  // turret may both write, since they share the material.
  void ValueOfFade(FrameEvent&, FadingNode& part, WholeHull) { part.Override->SetValue(part.Fade->Value); }

 private:
  static void SetVisible(const Turrets& turrets, bool on) {
    for (TurretNode& turret : turrets) {
      // Skips turrets that have not been through PairOverrides and so have no renderer yet.
      if (turret.Override->OverrideRenderer) turret.Override->SetVisible(on);
    }
  }
  static void SetColour(HullNode& hull, const Turrets& turrets, const Color& colour) {
    // Setup runs just once per reveal. A second run would give the hull a new copy of the
    // material, while turrets that are already paired would keep the old one and miss the new
    // colour.
    if (!hull.Entity->HasComponentOf<OverridePairReady>()) {
      hull.Override->Setup();
      hull.Entity->AddComponentOf<OverridePairReady>();
    }
    // Also runs when the hull was ready before, so that a turret that has joined since is covered.
    for (TurretNode& turret : turrets) PairOverrides(hull, turret);
    hull.Override->OverrideMaterial->SetColor(ColourId, colour);
    // Setup leaves the value at 1, which would make a wreck glow if it is revealed after its
    // destruction.
    if (hull.Entity->HasComponentOf<DestroyedComponent>()) hull.Override->SetValue(0);
  }
  static void PairOverrides(HullNode& hull, TurretNode& turret) {
    // Already covered, because devices of both kinds reveal the vehicle.
    if (turret.Entity->HasComponentOf<OverridePairReady>()) return;
    // Passing the hull's material is what links the two parts; without it the turret would get a
    // copy of its own.
    turret.Override->Setup(hull.Override->OverrideMaterial);
    turret.Entity->AddComponentOf<OverridePairReady>();
  }
};

/// Shows the markers of revealed opponents from any distance, together with their health.
class RevealedFollowerSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<SingleMaterialOverride> Override;
    Has<TeamGroupComponent> Team;
    // Guns have an override too, so this keeps them from counting as vehicles.
    Lacks<WeaponPartsComponent> IsNoWeapon;
  };
  struct RevealedNode : VehicleNode {
    Has<RevealedMarker> IsRevealed;
  };
  struct MarkerNode : Node {
    Has<ScreenFollower> Follower;
    Has<FollowerContent> Content;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using ShowsAll = All<Optional<NodeWith<RevealColours>>>;  // on such a map, the health of all vehicles is visible
  using Marker = Joined<VehicleGroupComponent, MarkerNode>;

  RevealedFollowerSystem() {
    On<&RevealedFollowerSystem::SetUpMarker>();
    On<&RevealedFollowerSystem::MarkerToFront>();
    On<&RevealedFollowerSystem::MarkerToBack>();
    On<&RevealedFollowerSystem::ResetMarker>();
  }

  void SetUpMarker(ComponentAddedEvent&, MarkerNode& marker, Joined<VehicleGroupComponent, VehicleNode> vehicle,
                   All<OwnNode> own, ShowsAll showsAll) {
    // A marker can be created after its vehicle was revealed, so the component is checked here as
    // well as the events below.
    if (!showsAll && !vehicle->Entity->HasComponentOf<RevealedMarker>() && IsOpponent(*vehicle, *own)) {
      marker.Content->Health->SendToBack();
    }
  }
  void MarkerToFront(ComponentAddedEvent&, RevealedNode& vehicle, Marker marker, All<OwnNode> own) {
    if (!IsOpponent(vehicle, *own)) return;
    // The marker is pinned at full alpha, and its health comes to the front, even on maps that
    // show the health of all vehicles.
    Pin(*marker);
    marker->Content->Health->BringToFront();
  }
  void MarkerToBack(ComponentRemovedEvent&, RevealedNode& vehicle, Marker marker, All<OwnNode> own, ShowsAll showsAll) {
    if (!IsOpponent(vehicle, *own)) return;
    marker->Follower->Pinned = false;
    // The pin ends with the reveal in any case, but the health stays in front where the map shows
    // it for everyone.
    if (!showsAll) marker->Content->Health->SendToBack();
  }
  void ResetMarker(FollowerFocusEvent&, VehicleNode& vehicle, Marker marker, ShowsAll showsAll) {
    // The health goes to the back only if nothing keeps it in front: neither the map, nor a
    // reveal, nor a StandoutMarker.
    if (!showsAll && !vehicle.Entity->HasComponentOf<RevealedMarker>() &&
        !vehicle.Entity->HasComponentOf<StandoutMarker>()) {
      marker->Content->Health->SendToBack();
    }
    Pin(*marker);
  }

 private:
  // Decided by team group alone, so the player's own vehicle and those of the same team are not
  // opponents, and their markers are left as they are.
  static bool IsOpponent(const VehicleNode& vehicle, const OwnNode& own) {
    return !vehicle.Entity->IsInSameGroup<TeamGroupComponent>(*own.Entity);
  }
  static void Pin(MarkerNode& marker) {
    marker.Follower->SetAlpha(1);
    marker.Follower->Pinned = true;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, MaterialOverrideSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, RevealedFollowerSystem);

}  // namespace game
