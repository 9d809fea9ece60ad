/*
 * Controls how the parts of a vehicle look as it is shown, hidden, painted, turned into a ghost or
 * restored from a wreck. A new part is switched on or off to match its vehicle, and its original
 * materials go into SavedMaterials; RendererSaved then tells other systems that this copy is
 * ready. Painting waits until the vehicle is shown and its hull and turret have a renderer and a
 * paint, and ends with PartPainted. Ghost and wreck handlers later put the saved materials back,
 * so the copy must hold the originals and not the materials of a wreck.
 */
#include "fx/vehicle_model/materials/vehicle_renderers.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"

namespace game {

namespace {

struct PartNode : Node {
  Has<PartRendererComponent> Part;
  // Needs a renderer that still exists. Handlers that can run after the model is gone, such as
  // SetShown and GiveBack, test Part->Renderer first.
  Renderer& Look() const { return *Part->Renderer; }
};
struct SavedPartNode : PartNode {
  Has<SavedMaterials> Saved;
};
using Parts = Joined<VehicleGroupComponent, NodeList<PartNode>>;
using SavedParts = Joined<VehicleGroupComponent, NodeList<SavedPartNode>>;

/// Restores the materials of a ghost when the vehicle becomes solid.
class MaterialSwapSystem : public EntityLookup {
 public:
  struct GhostNode : SavedPartNode {
    Has<GhostComponent> IsGhost;
  };
  struct TurretNode : SavedPartNode {
    // GhostComponent is on the entity with the hull, so an entity without it is a separate part
    // such as a turret.
    Lacks<GhostComponent> IsNoVehicle;
  };
  MaterialSwapSystem() { On<&MaterialSwapSystem::SwapBoth>(); }

  void SwapBoth(ComponentRemovedEvent&, GhostNode& hull, Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
    if (hull.Entity->HasComponentOf<DestroyedComponent>()) return;  // a wreck has other materials
    Swap(hull);
    for (TurretNode& turret : turrets) Swap(turret);
  }

 private:
  void Swap(SavedPartNode& node) {
    node.Look().SetMaterials(node.Saved->Materials);
    // Goes from half to full over 0.5 seconds, so the vehicle becomes solid gradually and not at
    // once when its materials return.
    MaterialTransitionEvent fade(SceneConstants::HalfValue, SceneConstants::FullValue, 0.5f);
    ScheduleEventOnNode(fade, node);
  }
};

/// Shows, hides and paints the parts of vehicles.
class VehicleRendererSystem : public EntityLookup {
 public:
  using ShownNode = NodeWith<PartsShownMarker>;
  using HiddenNode = NodeWith<PartsHiddenMarker>;
  struct GhostNode : Node {
    Has<GhostComponent> IsGhost;
    Has<PartsShownMarker> IsShown;
  };
  using WreckNode = NodeWith<DestroyedComponent>;
  struct PaintedNode : PartNode {
    Has<VehiclePaint> Paint;
  };
  struct HullNode : PaintedNode {
    Has<PartsShownMarker> IsShown;
  };
  struct TurretNode : PaintedNode {
    Lacks<PartsShownMarker> IsNoVehicle;
  };

  VehicleRendererSystem() {
    On<&VehicleRendererSystem::HideAndSave>();
    On<&VehicleRendererSystem::GiveBack>();
    On<&VehicleRendererSystem::Show>();
    On<&VehicleRendererSystem::Hide>();
    On<&VehicleRendererSystem::HideAndClearEffect>();
    On<&VehicleRendererSystem::ShadowsOff>();
    On<&VehicleRendererSystem::ShadowsOn>();
    On<&VehicleRendererSystem::Restore>();
    On<&VehicleRendererSystem::Paint>();
    On<&VehicleRendererSystem::PaintNewTurret>();
  }

  // Hides a new part until its vehicle is shown, and saves its materials.
  void HideAndSave(ComponentAddedEvent&, SavedPartNode& part, Joined<VehicleGroupComponent, Optional<ShownNode>> shown,
                   SavedParts parts) {
    // Without a shown vehicle the part is off, and ShowEffect receives null and sets the full
    // value.
    part.Look().Enabled = static_cast<bool>(shown);
    ShowEffect(part, shown ? shown->Entity : nullptr);
    part.Saved->Materials = part.Look().Materials();
    // Two guns share the visible turret, which may already have the materials of a wreck.
    for (SavedPartNode& other : parts) {
      // For example, gun A saved the original materials, and the wreck's were set later. Gun B
      // then reads the wreck's materials from the same renderer, but takes the originals from A. A
      // part that meets itself in the list copies its own materials, which changes nothing.
      if (&other.Look() == &part.Look() && !other.Saved->Materials.empty())
        part.Saved->Materials = other.Saved->Materials;
    }
    // Added last, because the swap to wreck materials requires this marker and could otherwise
    // replace the originals before they are saved.
    part.Entity->AddComponentIfAbsent<RendererSaved>();
  }
  /// Restores the materials, because the visible turret stays when its last gun is removed.
  void GiveBack(ComponentRemovedEvent&, SavedPartNode& part, SavedParts parts) {
    if (!part.Part->Renderer || part.Saved->Materials.empty()) return;
    for (SavedPartNode& other : parts) {
      if (other.Entity != part.Entity && other.Part->Renderer == part.Part->Renderer) return;
    }
    part.Look().SetMaterials(part.Saved->Materials);
  }
  void Show(ComponentAddedEvent&, ShownNode&, Parts parts) { SetShown(parts, true); }
  void Hide(ComponentAddedEvent&, HiddenNode&, Parts parts) { SetShown(parts, false); }
  void HideAndClearEffect(ComponentRemovedEvent&, ShownNode&, Parts parts) {
    SetShown(parts, false);
    for (PartNode& part : parts) {
      if (part.Part->Renderer) VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, 0);
    }
  }

  void ShadowsOff(ComponentAddedEvent&, GhostNode&, Parts parts) { SetShadows(parts, false); }
  void ShadowsOn(ComponentRemovedEvent&, GhostNode&, Parts parts) { SetShadows(parts, true); }

  void Restore(ComponentRemovedEvent&, WreckNode& vehicle, SavedParts parts) {
    for (SavedPartNode& part : parts) {
      part.Look().SetMaterials(part.Saved->Materials);
      ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(part);
      // The effect value is written to the materials that the renderer has now, so this must
      // follow SetMaterials.
      ShowEffect(part, vehicle.Entity);
      part.Look().Enabled = true;
    }
  }

  void Paint(ComponentAddedEvent&, HullNode& hull, Each<Joined<VehicleGroupComponent, TurretNode>> turret) {
    PaintParts(hull, *turret);
  }
  // Together with Paint this covers either order: the part that is completed last, hull or turret,
  // starts the painting.
  void PaintNewTurret(ComponentAddedEvent&, TurretNode& turret, Joined<VehicleGroupComponent, HullNode> hull) {
    PaintParts(*hull, turret);
  }

 private:
  /// Makes a part half transparent while its vehicle is a ghost.
  static void ShowEffect(PartNode& part, const IEntity* vehicle) {
    const bool isGhost = vehicle && vehicle->HasComponentOf<GhostComponent>();
    VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer,
                                               isGhost ? SceneConstants::HalfValue : SceneConstants::FullValue);
  }
  static void PaintParts(HullNode& hull, TurretNode& turret) {
    VehiclePaint& hullPaint = *hull.Paint;
    // ApplyPaintToParts makes the same choice, but the branch for a single turret and the effect
    // colour below also need the paint that is really used.
    VehiclePaint& turretPaint = turret.Paint->GetComponent<SharedPaintMarker>() ? hullPaint : *turret.Paint;
    const bool isWreck = hull.Entity->HasComponentOf<DestroyedComponent>();
    // A vehicle that is no wreck is painted each time. On a wreck, an unpainted hull means that
    // both parts are painted, a painted hull with a new turret means that only the turret is, and
    // two painted parts are left alone.
    if (!isWreck || !hull.Entity->HasComponentOf<PartPainted>()) {
      VehiclePaintUtil::ApplyPaintToParts(hull.Part->Renderer, turret.Part->Renderer, hullPaint, turretPaint);
    } else if (!turret.Entity->HasComponentOf<PartPainted>()) {
      // The hull of a wreck keeps its paint until the vehicle returns.
      VehiclePaintUtil::ApplyPaint(turret.Part->Renderer, turretPaint);
    }
    for (PaintedNode* part : {static_cast<PaintedNode*>(&hull), static_cast<PaintedNode*>(&turret)}) {
      // Comes after the painting, because PartPainted lets a wreck's part receive its alternate
      // materials. Paint applied after that swap would go to the wreck's materials.
      part->Entity->AddComponentIfAbsent<PartPainted>();
      part->Paint->GetTransform()->SetLocalPosition(Vector3::Zero);
    }
    // These effects restore the colour of the paint when they end, so they need the new colour.
    auto* hullEffect = hull.Entity->TryGetComponentOf<AttachedBurstEffect>();
    // Without HasExtra, ApplyPaint leaves the extra colour of the material alone, so the saved
    // colour stays too.
    if (hullEffect && hullPaint.HasExtra) hullEffect->SavedExtraColor = hullPaint.ExtraColor;
    auto* turretEffect = turret.Entity->TryGetComponentOf<MaterialFadeEffect>();
    if (turretEffect && turretPaint.HasExtra) turretEffect->SavedExtraColor = turretPaint.ExtraColor;
  }
  static void SetShown(const Parts& parts, bool on) {
    for (PartNode& part : parts) {
      if (part.Part->Renderer) part.Look().Enabled = on;
    }
  }
  static void SetShadows(const Parts& parts, bool on) {
    for (PartNode& part : parts) {
      part.Look().ShadowCastingMode = on ? ShadowCasting::On : ShadowCasting::Off;
      part.Look().ReceiveShadows = on;
    }
  }
};

/// Makes the parts of ghosts half transparent.
class EffectMaterialSystem : public EntityLookup {
 public:
  struct GhostNode : Node {
    Has<GhostComponent> IsGhost;
    Has<PartsShownMarker> IsShown;
  };
  struct PaintedNode : PartNode {
    Has<PartPainted> IsPainted;
  };
  EffectMaterialSystem() {
    On<&EffectMaterialSystem::HalfEffect>();
    On<&EffectMaterialSystem::Notify>();
  }

  // Covers the parts that exist when the ghost begins. A part added to a ghost later gets its half
  // value from HideAndSave.
  void HalfEffect(ComponentAddedEvent&, GhostNode& ghost, Parts parts) {
    for (PartNode& part : parts) {
      KeyedFlagEvent begins(SceneConstants::EffectKeys[0]);
      ScheduleEventOnNode(begins, ghost);
      ScheduleEventOfTypeOnNode<EffectMaterialStartedEvent>(part);
      VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, SceneConstants::HalfValue);
    }
  }
  void Notify(ComponentAddedEvent&, PaintedNode& part) { ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(part); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, MaterialSwapSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, VehicleRendererSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, EffectMaterialSystem);

}  // namespace game
