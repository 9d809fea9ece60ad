/*
 * Handles what surrounds the descent of a box: its assets, pose, growth, remaining time and
 * effect, and the template with its configured settings. The asset of the box's kind is loaded
 * first, and its behaviours become components that let the descent code add a canopy and an
 * effect. When the fall is done, the effect moves to a separate entity, shrinks there and is
 * released. The remaining time is published every frame together with BoxPoseSignal, which moves
 * only boxes that skipped their descent.
 */
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/effects/effect_instance.h"
#include "battle/world/objects/prefab_instance.h"
#include "battle/world/trigger_contacts.h"
#include "content/assets/optional_asset.h"
#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/system.h"
#include "framework/template.h"
#include "model/battle/value_components.h"
#include "services/boot/engine_state.h"
#include "services/math/mend_number.h"

namespace game {

namespace {

/// The asset that boxes of the same kind share.
struct BoxKindAsset : LoadedPrefabComponent {};

/// Loads the assets of boxes.
class BoxAssetLoaderSystem : public EntityLookup {
 public:
  BoxAssetLoaderSystem() {
    On<&BoxAssetLoaderSystem::CreateLoader>();
    On<&BoxAssetLoaderSystem::AdoptLoadedAsset>();
  }
  // Stores the asset under a class of its own, because the same box can also hold the
  // PrefabAssetComponent of its visible model.
  void CreateLoader(ComponentAddedEvent&, NodeWith<BoxKindKeyComponent>& box) {
    OptionalAsset::Request(*box.Entity, box.Its->Key, ClassOf<BoxKindAsset>());
  }
  // Attaching the behaviours can complete HangingNode and EffectSourceNode in BoxDropSystem, so
  // the canopy and the effect depend on this step.
  void AdoptLoadedAsset(ComponentAddedEvent&, NodeWith<BoxKindAsset>& box) {
    EngineState::AttachComponentsInChildren(AsGameObject(box.Its->Asset), *box.Entity);
  }
};

// Ends the match with DetachedNode, so the effect is released once and no longer scaled after it
// has gone back.
struct DetachedReleasedMarker : PlainComponent {};
// The start time is taken when the component is created, so adding it starts the shrinking.
struct DetachedStartComponent : PlainComponent {
  GameTime StartTime = GameTime::Now();
};

/// Moves the effect of a landed box to an entity of its own. There the effect shrinks and is removed.
class DetachedEffectSystem : public EntityLookup {
 public:
  static constexpr float ShrinkTime = 1;  // seconds

  struct FallenNode : Node {
    Has<BoxEffectComponent> Own;
    Has<FallDoneMarker> HasFallen;
  };
  struct DetachedNode : Node {
    Has<BoxEffectComponent> Own;
    Has<DetachedStartComponent> Start;
    Has<DetachedEffectMarker> IsDetached;
    Lacks<DetachedReleasedMarker> Shrinks;
  };
  struct ReleasedNode : Node {
    Has<DetachedReleasedMarker> IsReleased;
  };

  DetachedEffectSystem() {
    On<&DetachedEffectSystem::Detach>();
    On<&DetachedEffectSystem::Shrink>();
    OnLate<&DetachedEffectSystem::Release>();
    On<&DetachedEffectSystem::DeleteReleased>();
  }

  // Hands the effect over without releasing it, so that it can outlast the box. A skipped box also
  // has FallDoneMarker and takes the same way.
  void Detach(ComponentAddedEvent&, FallenNode& box) {
    if (box.Own->Detached) return;  // already detached, because the box falls a second time
    IEntity& effect = CreateEntity("Box effect");
    // The marker comes before the effect component. Otherwise the new entity would match
    // EffectNode for a moment, and ReleaseBoxEffect could release the effect.
    effect.AddComponentOf<DetachedEffectMarker>();
    effect.AddComponentOf<BoxEffectComponent>([&](BoxEffectComponent& own) { own.Effect = box.Own->Effect; });
    // Takes the effect out of the box's model, so it no longer moves with the model or disappears
    // with it.
    if (box.Own->Effect) box.Own->Effect->GetTransform()->SetParent({});
    box.Own->Detached = true;
    effect.AddComponent(std::make_shared<FloatValueComponent>(1.0f));
    // Added last, because it completes DetachedNode: by now the effect is set and the box has
    // given it up.
    effect.AddComponentOf<DetachedStartComponent>();
  }
  void Shrink(FrameEvent&, DetachedNode& effect) {
    if (!effect.Own->Effect) return;
    // The scale falls evenly from 1 to 0: after 0.25 s it is 0.75.
    float scale = 1 - GameTime::Now().ProgressOver(effect.Start->StartTime, ShrinkTime);
    effect.Own->Effect->GetTransform()->SetLocalScale(Vector3::One * scale);
  }
  // Gives the effect back after ShrinkTime. The marker then leads to DeleteReleased, which removes
  // the entity.
  void Release(FrameEvent&, DetachedNode& effect) {
    if (GameTime::Now() - effect.Start->StartTime < ShrinkTime) return;
    EffectInstances::Release(effect.Own->Effect);
    effect.Entity->AddComponentIfAbsent<DetachedReleasedMarker>();
  }
  void DeleteReleased(ComponentAddedEvent&, ReleasedNode& effect) { DeleteEntityWithEvent(*effect.Entity); }
};

/// Updates the position, the size and the remaining time of boxes.
class BoxAppearanceSystem : public EntityLookup {
 public:
  struct PoseNode : Node {
    Has<PrefabInstanceComponent> Box;
    Has<BoxPositionComponent> Place;
    Has<BoxRotationComponent> Heading;
  };
  struct SkippedNode : PoseNode {
    Has<DescentSkippedMarker> StandsStill;
  };
  struct GrowingNode : Node {
    Has<PrefabInstanceComponent> Box;
    Has<BoxAppearTimeComponent> Appearance;
    Lacks<ScaleInDoneMarker> Grows;
  };
  struct LivingNode : Node {
    Has<BoxDropTimeComponent> Drop;
    Has<BoxLifetimeComponent> Life;
  };
  struct WaitingNode : Node {
    Has<BoxWaitingMarker> Waits;
  };

  BoxAppearanceSystem() {
    On<&BoxAppearanceSystem::PlaceNew>();
    On<&BoxAppearanceSystem::ApplyPose>();
    On<&BoxAppearanceSystem::ScaleIn>();
    On<&BoxAppearanceSystem::PublishRemainingTime>();
    On<&BoxAppearanceSystem::MarkTouched>();
  }

  // The values come from the server, so they are mended in the components before any pose is made
  // from them.
  void PlaceNew(ComponentAddedEvent&, PoseNode& box) {
    MendVector("the position of a box", box.Place->Position, 100000);
    MendVector("the rotation of a box", box.Heading->Angles, 1000);
    Place(box);
  }
  // Restricted to skipped boxes, because PublishRemainingTime sends the signal every frame. A
  // falling box would be thrown back to its drop position each time.
  void ApplyPose(BoxPoseSignal&, SkippedNode& box) { Place(box); }

  void ScaleIn(FrameEvent&, GrowingNode& box) {
    if (!box.Box->Instance) return;
    MendNumber("the time in which a box grows", box.Appearance->Duration, 0, 100, 0);
    float progress = GameTime::Now().ProgressOver(box.Appearance->StartTime, box.Appearance->Duration);
    // A box appears at half its size and grows to full size. With a duration of 2 s, its scale
    // after 1 s is 0.75.
    box.Box->Instance->GetTransform()->SetLocalScale(Vector3::One * (progress * 0.5f + 0.5f));
    if (progress == 1) EndScaleIn(box);
  }

  void PublishRemainingTime(FrameEvent&, LivingNode& box) {
    float& lifetime = box.Life->Lifetime;
    MendNumber("the lifetime of a box", lifetime, 0, 100000, 0);
    // With a lifetime of 60 s, 45 s after the drop the progress is 0.75 and 15 s remain.
    float remaining = (1 - GameTime::Now().ProgressOver(box.Drop->StartTime, lifetime)) * lifetime;
    // The component is created in the first frame and then updated in place, so its readers keep
    // the same object.
    if (auto* shown = box.Entity->TryGetComponentOf<FloatValueComponent>()) {
      shown->Value = remaining;
    } else {
      box.Entity->AddComponent(std::make_shared<FloatValueComponent>(remaining));
    }
    ScheduleEventOfTypeOnNode<BoxPoseSignal>(box);
  }

  // The first contact removes the marker, so later contacts no longer match WaitingNode.
  void MarkTouched(BoxContactEvent&, WaitingNode& box) { box.Entity->RemoveComponentIfPresent<BoxWaitingMarker>(); }

 private:
  static void Place(PoseNode& box) {
    if (!box.Box->Instance) return;
    box.Box->Instance->GetTransform()->SetPose(box.Place->Position, Quaternion::Euler(box.Heading->Angles));
  }
  // ScaleInDoneMarker takes the box out of GrowingNode, and its scale is no longer written every
  // frame.
  static void EndScaleIn(GrowingNode& box) {
    box.Box->Instance->GetTransform()->SetLocalScale(Vector3::One);
    box.Entity->AddComponentIfAbsent<ScaleInDoneMarker>();
  }
};

/// Boxes that the server creates from this template get their settings from the configuration.
struct DroppedBoxTemplate : IEntityTemplate {
  TemplateId Id{0x0B0C5};
  Declares<BoxDropSettings> Settings{"settings", DeclareOptions::OptionalAutoAdd};
  Declares<BoxLifetimeComponent> Life{"life", DeclareOptions::OptionalAutoAdd};
};

void RegisterBoxTemplate(IEngineService& engine) { engine.Templates().Register<DroppedBoxTemplate>(); }

// Keeps an entity made from the box template for as long as the battle's entity has
// BoxesAnnouncedComponent.
class BoxTemplateSystem : public EntityLookup {
 public:
  static constexpr std::string_view ConfigPath = "battle/dropped_box";

  struct BattleNode : Node {
    Has<BoxesAnnouncedComponent> Boxes;
  };
  // Identifies the template's entity, since no reference to it is kept. DeleteTemplateEntity finds
  // it by this marker.
  struct TemplateMarker : PlainComponent {};

  BoxTemplateSystem() {
    On<&BoxTemplateSystem::CreateTemplateEntity>();
    On<&BoxTemplateSystem::DeleteTemplateEntity>();
  }
  void CreateTemplateEntity(ComponentAddedEvent&, BattleNode&) {
    CreateEntityWithTemplateType<DroppedBoxTemplate>(ConfigPath).AddComponentOf<TemplateMarker>();
  }
  void DeleteTemplateEntity(ComponentRemovedEvent&, BattleNode&, Each<All<NodeWith<TemplateMarker>>> entity) {
    DeleteEntityWithEvent(*entity->Entity);
  }
};

}  // namespace

INSTALL("TemplateRegistrationModule", 500, RegisterBoxTemplate);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxTemplateSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxAssetLoaderSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, DetachedEffectSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxAppearanceSystem);

// BoxKindAsset is listed because its class is passed to OptionalAsset::Request. The others are the
// components that the server shares. The plan and the progress markers are not among them, because
// each client works them out for itself.
REGISTER(BoxKindAsset);
REGISTER(BoxDropSettings);
REGISTER(BoxDropTimeComponent);
REGISTER(BoxPositionComponent);
REGISTER(BoxRotationComponent);
REGISTER(BoxLifetimeComponent);
REGISTER(BoxAppearTimeComponent);
REGISTER(BoxKindKeyComponent);
REGISTER(BoxesAnnouncedComponent);

}  // namespace game
