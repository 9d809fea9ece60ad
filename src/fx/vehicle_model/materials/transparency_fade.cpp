/*
 * Fades the renderers of a vehicle group out and in through an alpha value in their materials.
 * FadeOutProgress on an object starts it: BeginFade saves the render queues and the start alpha,
 * and FadeOutStep sets the alpha from the progress. When that component goes, TurnRound either
 * restores everything at once or adds FadingInMarker, with which FadeInStep raises the alpha until
 * the object is complete. VanishingComponent marks the object meanwhile and carries the value that
 * is seen. RendererHiddenMarker keeps the renderers off at any alpha.
 */
#include "fx/vehicle_model/materials/transparency_fade.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(FadeRenderQueue);
REGISTER(FadeShaderSetting);
REGISTER(FadeInSpeed);
REGISTER(FadeOutProgress);
REGISTER(FadeRange);
REGISTER(RendererHiddenMarker);

namespace {

/// Fades out all renderers of an object by its progress, and fades them in again at a fixed speed.
class TransparencyFadeSystem : public EntityLookup {
 public:
  struct ObjectNode : Node {
    Has<RendererComponent> Part;
    Has<FadeRenderQueue> Queue;
  };
  struct FadeNode : ObjectNode {
    Has<FadeOutProgress> Progress;
  };
  struct FadingOutNode : FadeNode {
    Has<FadeStartAlpha> Start;
    Has<FadeRange> Range;
  };
  struct FadingInNode : Node {
    Has<RendererComponent> Part;
    Has<FadingInMarker> Way;
  };
  struct WreckNode : Node {
    Has<VanishingComponent> WasInvisible;
    Has<DestroyedComponent> IsDestroyed;
  };
  /// An object whose fade ended while its renderers were kept off.
  struct HiddenNode : Node {
    Has<VanishingComponent> IsInvisible;
    Lacks<RendererHiddenMarker> CanBeSeen;
    Lacks<FadeOutProgress> IsNotLeaving;
    Lacks<FadingInMarker> IsNotComing;
  };
  struct SavedNode : Node {
    Has<SavedRenderQueues> Saved;
    Has<FadingInMarker> IsComing;
  };
  struct LookNode : Node {
    Has<RendererComponent> Part;
  };
  using Looks = Joined<VehicleGroupComponent, NodeList<LookNode>>;

  TransparencyFadeSystem() {
    On<&TransparencyFadeSystem::BeginFade>();
    On<&TransparencyFadeSystem::FadeOutStep>();
    On<&TransparencyFadeSystem::TurnRound>();
    On<&TransparencyFadeSystem::FadeInStep>();
    On<&TransparencyFadeSystem::EndFade>();
    On<&TransparencyFadeSystem::ShowWreck>();
    On<&TransparencyFadeSystem::ShowHidden>();
  }

  void BeginFade(ComponentAddedEvent&, FadeNode& node, Looks looks) {
    MendNumber("the render queue of a fading object", node.Queue->Queue, 0, 5000, 3000);
    KeyedFlagEvent begins(SceneConstants::EffectKeys[1]);
    ScheduleEventOnNode(begins, node);
    if (auto* shader = node.Entity->TryGetComponentOf<FadeShaderSetting>()) {
      ApplyFadeToRenderers(looks, node, shader->FadeShader, -1);
    }
    // This must precede the additions below: the removal leads to EndFade, which restores the
    // queues and drops the data of the old fade. Later it would undo the new one.
    node.Entity->RemoveComponentIfPresent<FadingInMarker>();  // the object could still be fading in
    node.Entity->AddComponentIfAbsent<VanishingComponent>();
    // Read from the material, so a fade out that interrupts a fade in starts where that one was,
    // say at 0.4, without a jump.
    float alpha = VehiclePaintUtil::GetEffectFloat(node.Part->Renderer);
    node.Entity->AddComponentOf<FadeStartAlpha>([&](auto& start) { start.Alpha = alpha; });
    node.Entity->AddComponentOf<SavedRenderQueues>([&](auto& saved) {
      for (LookNode& look : looks) {
        for (const Ref<Material>& material : look.Part->Renderer->Materials()) {
          if (saved.Queues.Contains(material->GetInstanceID())) continue;  // two guns share the visible turret
          // The queue must be saved before the next line changes it; a second visit would save the
          // fading queue as the original.
          saved.Queues.Add(material->GetInstanceID(), {material, material->RenderQueue()});
          material->SetRenderQueue(node.Queue->Queue);
        }
      }
    });
  }

  void FadeOutStep(FrameEvent&, FadingOutNode& node, Looks looks) {
    // With Amount 1 and Full 4 the share is 0.25, so a start alpha of 0.8 becomes 0.6. A range of
    // zero or less counts as complete, which also avoids the division.
    float share = node.Range->Full > 0 ? Mathf::Clamp01(node.Progress->Amount / node.Range->Full) : 1;
    // The driver would otherwise see no vehicle.
    const float least = node.Entity->HasComponentOf<DriveInputComponent>() ? SceneConstants::HalfValue : 0;
    ApplyFadeToRenderers(looks, node, {}, std::max(least, Mathf::Lerp(node.Start->Alpha, 0, share)));
  }
  void TurnRound(ComponentRemovedEvent&, FadeNode& node, Looks looks) {
    if (auto* way = node.Entity->TryGetComponentOf<FadeInSpeed>()) {
      MendNumber("the speed of a fading object", way->Speed, 0.01f, 1000, 2);
      // The changed queues stay during the fade in; EndFade restores them when this marker goes.
      node.Entity->AddComponentOf<FadingInMarker>([&](auto& fade) { fade.Speed = way->Speed; });
    } else {
      FinishFade(node, looks);
      RestoreQueues(*node.Entity);
    }
  }
  void FadeInStep(FrameEvent& event, FadingInNode& node, Looks looks) {
    // Progress is kept in the material itself: 0.5 at speed 2 and a frame of 0.02 s becomes 0.54.
    float value = VehiclePaintUtil::GetEffectFloat(node.Part->Renderer) + node.Way->Speed * event.DeltaTime;
    if (value < SceneConstants::FullValue) return ApplyFadeToRenderers(looks, node, {}, value);
    // Comes before the removal, because EndFade can take away VanishingComponent, whose Seen is
    // set here.
    FinishFade(node, looks);
    node.Entity->RemoveComponentOf<FadingInMarker>();
  }
  void EndFade(ComponentRemovedEvent&, SavedNode& node) { RestoreQueues(*node.Entity); }

  /// Shows a wreck completely, even if the vehicle was invisible. A hull that breaks into pieces is hidden later.
  void ShowWreck(ComponentAddedEvent&, WreckNode&, Looks looks) {
    for (LookNode& look : looks) {
      VehiclePaintUtil::SetEffectFloatOnRenderer(look.Part->Renderer, SceneConstants::FullValue);
      // A fade out to 0 switches the renderer off, so the full value alone would show nothing.
      look.Part->Renderer->Enabled = true;
    }
  }
  void ShowHidden(FrameEvent&, HiddenNode& object, Looks looks) {
    ApplyFadeToRenderers(looks, object, {}, SceneConstants::FullValue);
    // Takes the object out of HiddenNode, so this does not run again in the next frame.
    object.Entity->RemoveComponentOf<VanishingComponent>();
  }

 private:
  void FinishFade(Node& node, const Looks& looks) {
    ApplyFadeToRenderers(looks, node, {}, SceneConstants::FullValue);
    // Has the same key as the start in BeginFade, so that the shader replaced there can come back.
    KeyedFlagEventVariant isOver(SceneConstants::EffectKeys[1]);
    ScheduleEventOnNode(isOver, node);
  }

  /// A negative value changes only the shader.
  static void ApplyFadeToRenderers(const Looks& looks, const Node& object, const Ref<Shader>& shader, float value) {
    bool isHidden = object.Entity->HasComponentOf<RendererHiddenMarker>();
    if (value >= 0) {
      const float seen = isHidden ? 0 : value;
      // Done before the check for a wreck, so attached objects and Seen still follow the value
      // there.
      FadeAttached(*object.Entity, seen);
      if (auto* vanishing = object.Entity->TryGetComponentOf<VanishingComponent>()) vanishing->Seen = seen;
    }
    if (object.Entity->HasComponentOf<DestroyedComponent>()) return;  // a wreck has other renderers
    for (LookNode& look : looks) {
      const Ref<Renderer>& renderer = look.Part->Renderer;
      if (shader) MaterialHelpers::SetShaderOnAll(renderer, shader);
      // The material keeps its last positive value when the renderer goes off, and FadeInStep
      // continues from it. A hidden object is switched off even by a call that is meant for the
      // shader alone.
      if (value == 0 || isHidden) {
        renderer->Enabled = false;
      } else if (value > 0) {
        VehiclePaintUtil::SetEffectFloatOnRenderer(renderer, value);
        renderer->Enabled = true;
      }
    }
  }
  /// Fades the objects on the vehicle together with it.
  static void FadeAttached(IEntity& vehicle, float value) {
    if (const auto* attached = vehicle.TryGetComponentOf<AttachedObjectComponent>(); attached && attached->Instance)
      FadeAll(*attached->Instance->GetGameObject(), value);
    for (auto& part : GroupNodesOfType<VehicleGroupComponent, NodeWith<PartInstanceComponent>>(vehicle)) {
      if (part.Its->Instance) FadeAll(*part.Its->Instance, value);
    }
  }
  static void FadeAll(const GameObject& object, float value) {
    for (const Ref<Renderer>& renderer : object.GetComponentsInChildren<Renderer>(true)) {
      VehiclePaintUtil::SetEffectFloatOnRenderer(renderer, value);
      renderer->Enabled = value > 0;
    }
  }
  static void RestoreQueues(IEntity& entity) {
    if (auto* saved = entity.TryGetComponentOf<SavedRenderQueues>()) {
      for (auto& [id, entry] : saved->Queues) {
        // The saved reference can be empty by now, if the material was destroyed during the fade.
        if (entry.Material) entry.Material->SetRenderQueue(entry.Queue);
      }
    }
    entity.RemoveComponentIfPresent<SavedRenderQueues>();
    entity.RemoveComponentIfPresent<FadeStartAlpha>();
    // While the object is kept hidden its renderers are off, so the component stays until
    // ShowHidden turns them on.
    if (!entity.HasComponentOf<RendererHiddenMarker>()) entity.RemoveComponentIfPresent<VanishingComponent>();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, TransparencyFadeSystem);

}  // namespace game
