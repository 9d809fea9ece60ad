#include "battle/vehicle/vehicle_state.h"
#include "battle/world/combined_parts.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/renderer_state.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"

namespace game {

REGISTER(VehiclePaint);
REGISTER(AlternateMaterials);
REGISTER(EntityObjectHolder);

namespace {

struct PartNode : Node {
  Has<PartRendererComponent> Part;
  Renderer& Look() const { return *Part->Renderer; }
};
struct SavedPartNode : PartNode {
  Has<SavedMaterials> Saved;
};
using Parts = Joined<VehicleGroupComponent, NodeList<PartNode>>;
using SavedParts = Joined<VehicleGroupComponent, NodeList<SavedPartNode>>;

/// A ghost that becomes solid again.
class MaterialSwapSystem : public EntityLookup {
 public:
  struct GhostNode : SavedPartNode {
    Has<GhostComponent> IsGhost;
  };
  struct TurretNode : SavedPartNode {
    Lacks<GhostComponent> IsNoVehicle;
  };
  MaterialSwapSystem() { On<&MaterialSwapSystem::SwapBoth>(); }

  void SwapBoth(ComponentRemovedEvent&, GhostNode& hull, Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
    Swap(hull);
    for (TurretNode& turret : turrets) Swap(turret);
  }

 private:
  void Swap(SavedPartNode& node) {
    node.Look().SetMaterials(node.Saved->Materials);
    MaterialTransitionEvent fade(SceneConstants::HalfValue, SceneConstants::FullValue, 0.5f);
    ScheduleEventOnNode(fade, node);
  }
};

/// Shows, hides and paints the parts of vehicles.
class VehicleRendererSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<PartsShownMarker> IsShown;
  };
  struct HiddenNode : Node {
    Has<PartsHiddenMarker> IsHidden;
  };
  struct GhostNode : Node {
    Has<GhostComponent> IsGhost;
    Has<PartsShownMarker> IsShown;
  };
  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct PaintedNode : PartNode {
    Has<VehiclePaint> Paint;
  };
  struct HullNode : PaintedNode {
    Has<PartsShownMarker> IsShown;
  };
  struct TurretNode : PaintedNode {
    Lacks<PartsShownMarker> IsNoVehicle;
  };
  struct HullEffectNode : Node {
    Has<AttachedBurstEffect> Effect;
  };
  struct TurretEffectNode : Node {
    Has<MaterialFadeEffect> Effect;
  };

  VehicleRendererSystem() {
    On<&VehicleRendererSystem::HideAndSave>();
    On<&VehicleRendererSystem::Show>();
    On<&VehicleRendererSystem::Hide>();
    On<&VehicleRendererSystem::HideAndClearEffect>();
    On<&VehicleRendererSystem::ShadowsOff>();
    On<&VehicleRendererSystem::ShadowsOn>();
    On<&VehicleRendererSystem::Restore>();
    On<&VehicleRendererSystem::Paint>();
  }

  // A part stays unseen until its vehicle is there.
  void HideAndSave(ComponentAddedEvent&, SavedPartNode& part) {
    part.Look().Enabled = false;
    VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, SceneConstants::FullValue);
    part.Saved->Materials = part.Look().Materials();
    part.Entity->AddComponentIfAbsent<RendererSaved>();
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

  void Restore(ComponentRemovedEvent&, WreckNode&, SavedParts parts) {
    for (SavedPartNode& part : parts) {
      part.Look().SetMaterials(part.Saved->Materials);
      ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(part);
      VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, SceneConstants::FullValue);
      part.Look().Enabled = true;
    }
  }

  void Paint(ComponentAddedEvent&, HullNode& hull, Each<Joined<VehicleGroupComponent, TurretNode>> turret,
             Self<Optional<TurretEffectNode>> turretEffect) {
    VehiclePaint& hullPaint = *hull.Paint;
    VehiclePaint& turretPaint = *turret->Paint;
    VehiclePaintUtil::ApplyPaintToParts(hull.Part->Renderer, turret->Part->Renderer, hullPaint, turretPaint);
    for (PaintedNode* part : {static_cast<PaintedNode*>(&hull), static_cast<PaintedNode*>(&*turret)}) {
      part->Entity->AddComponentIfAbsent<PartPainted>();
      part->Paint->GetTransform()->SetLocalPosition(Vector3::Zero);
    }
    // What these effects restore later is the new paint.
    auto* hullEffect = hull.Entity->TryGetComponentOf<AttachedBurstEffect>();
    if (hullEffect && hullPaint.HasExtra) hullEffect->SavedExtraColor = hullPaint.ExtraColor;
    if (turretEffect && turretPaint.HasExtra) turretEffect->Effect->SavedExtraColor = turretPaint.ExtraColor;
  }

 private:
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

/// Wrecks change their colour, and fade out before they go.
class TimedColourFadeSystem : public EntityLookup {
 public:
  static constexpr float WreckTime = 5, FadeTime = 0.5f;  // seconds

  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct FadeNode : Node {
    Has<TimedColourFade> Fade;
  };
  struct TimedNode : Node {
    Has<FadeDeadline> Deadline;
  };
  struct FadingNode : TimedNode {
    Has<TimedColourFade> Fade;
  };
  struct FullPartNode : PartNode {
    Lacks<FadingOutMarker> IsFull;
  };
  struct WreckPartNode : PartNode {
    Has<AlternateMaterials> Wreck;
  };

  TimedColourFadeSystem() {
    On<&TimedColourFadeSystem::BeginWreck>();
    On<&TimedColourFadeSystem::EndWreck>();
    On<&TimedColourFadeSystem::Start>();
    On<&TimedColourFadeSystem::Update>();
    On<&TimedColourFadeSystem::FadeNearEnd>();
    On<&TimedColourFadeSystem::ClearMarkers>();
    On<&TimedColourFadeSystem::SwapToAlternate>();
  }

  void BeginWreck(ComponentAddedEvent&, WreckNode& vehicle) {
    vehicle.Entity->AddComponentOf<FadeDeadline>([](auto& fade) { fade.EndTime = GameTime::Now() + WreckTime; });
    vehicle.Entity->AddComponentOf<TimedColourFade>();
  }
  void EndWreck(ComponentRemovedEvent&, WreckNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<FadeDeadline>();
    vehicle.Entity->RemoveComponentIfPresent<TimedColourFade>();
  }

  void Start(ComponentAddedEvent&, FadeNode& node) { node.Fade->StartTime = GameTime::Now(); }

  void Update(FrameEvent&, FadingNode& vehicle, Parts parts) {
    TimedColourFade& fade = *vehicle.Fade;
    GameTime end = vehicle.Deadline->EndTime;
    float left = GameTime::Difference(end, GameTime::Now()) / GameTime::Difference(end, fade.StartTime);
    if (left == fade.LastFraction) return;
    fade.LastFraction = left;
    Color color(fade.CurveA.Evaluate(left), 0, fade.CurveB.Evaluate(left), fade.CurveC.Evaluate(left));
    for (PartNode& part : parts) {
      MaterialHelpers::SetColorOnAll(part.Part->Renderer, SceneConstants::ColorPropertyName, color);
    }
  }

  // Once for each part.
  void FadeNearEnd(FrameEvent&, TimedNode& vehicle, Joined<VehicleGroupComponent, NodeList<FullPartNode>> parts) {
    if (GameTime::Now() + FadeTime < vehicle.Deadline->EndTime) return;
    for (FullPartNode& part : parts) {
      part.Entity->AddComponentOf<FadingOutMarker>();
      MaterialTransitionEvent fade(SceneConstants::FullValue, SceneConstants::ZeroValue, FadeTime);
      ScheduleEventOnNode(fade, part);
    }
  }
  void ClearMarkers(ComponentRemovedEvent&, TimedNode&, Parts parts) {
    for (PartNode& part : parts) part.Entity->RemoveComponentIfPresent<FadingOutMarker>();
  }

  void SwapToAlternate(ComponentAddedEvent&, WreckNode&, Joined<VehicleGroupComponent, NodeList<WreckPartNode>> parts) {
    for (WreckPartNode& part : parts) {
      ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(part);
      part.Look().SetMaterials(part.Wreck->Materials);
    }
  }
};

/// Counts the effects that replace a shader, so that it comes back after the last one.
class ShaderOverrideCountSystem : public EntityLookup {
 public:
  struct SetNode : Node {
    Has<ShaderOverrideSet> Overrides;
  };
  struct BaseNode : PartNode {
    Has<BaseShader> Base;
    Has<ShaderOverrideSet> Overrides;
  };
  struct OtherPartNode : PartNode {
    Lacks<ShaderOverrideSet> IsOther;
  };
  ShaderOverrideCountSystem() {
    On<&ShaderOverrideCountSystem::Add>();
    On<&ShaderOverrideCountSystem::Release>();
    On<&ShaderOverrideCountSystem::Clear>();
  }

  void Add(KeyedFlagEvent& event, SetNode& node) {
    const std::string key(event.Key);
    if (!node.Overrides->Keys.insert(key).second && event.Flag) throw DuplicateShaderOverrideException(key);
  }
  void Release(KeyedFlagEventVariant& event, BaseNode& node,
               Joined<VehicleGroupComponent, NodeList<OtherPartNode>> others) {
    const std::string key(event.Key);
    if (!node.Overrides->Keys.erase(key) && event.Flag) throw MissingShaderOverrideException(key);
    if (!node.Overrides->Keys.empty()) return;
    MaterialHelpers::SetShaderOnAll(node.Part->Renderer, node.Base->Shader);
    for (OtherPartNode& other : others) MaterialHelpers::SetShaderOnAll(other.Part->Renderer, node.Base->Shader);
  }
  void Clear(MaterialArrayChangedEvent&, SetNode& node) { node.Overrides->Keys.clear(); }
};

/// Binds objects to the entities that name them.
class EntityObjectSystem : public EntityLookup {
 public:
  struct HolderNode : Node {
    Has<EntityObjectHolder> Holder;
  };
  EntityObjectSystem() { On<&EntityObjectSystem::AttachEntityToObject>(); }
  void AttachEntityToObject(ComponentAddedEvent&, HolderNode& node) {
    node.Holder->GameObject->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, MaterialSwapSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, VehicleRendererSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, EffectMaterialSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, TimedColourFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, ShaderOverrideCountSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, EntityObjectSystem);

DuplicateShaderOverrideException::DuplicateShaderOverrideException(const std::string& key)
    : ArgumentError("the shader override " + key + " has begun already") {}
MissingShaderOverrideException::MissingShaderOverrideException(const std::string& key)
    : ArgumentError("the shader override " + key + " has not begun") {}

}  // namespace game
