/*
 * Fades vehicle parts linearly between the two values of a transition event. The event adds a fade
 * component to a resting part or restarts the one it has, and Step then writes the current value
 * in each frame. A fade that ends at full visibility schedules RendererFullEvent, and ShowFull
 * removes the component and notifies the vehicle. A fade that ends at zero switches the renderer
 * off but keeps its component.
 */
#include "fx/vehicle_model/materials/renderer_fade.h"

#include "battle/vehicle/body/combined_parts.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"

namespace game {

namespace {

void Restart(RendererFadeComponent& fade, const MaterialTransitionEvent& order) {
  fade.From = fade.Value = order.From;
  fade.To = order.To;
  fade.Duration = order.Duration;
  // From 0 to 1 in 2 s gives a slope of 0.5, so the value is 0.25 after 0.5 s. With a duration of
  // 0 the slope is unusable, but Step then counts the fade as over at once and takes To.
  fade.Slope = (fade.To - fade.From) / fade.Duration;
  fade.Elapsed = 0;
}

/// Fades the parts of vehicles.
class RendererFadeSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<RendererComponent> Part;
  };
  struct RestingNode : PartNode {
    Lacks<RendererFadeComponent> IsResting;
  };
  struct FadingNode : PartNode {
    Has<RendererFadeComponent> Fade;
  };
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsShown;
  };

  RendererFadeSystem() {
    On<&RendererFadeSystem::RestartFade>();
    On<&RendererFadeSystem::Step>();
    On<&RendererFadeSystem::ShowFull>();
    On<&RendererFadeSystem::EndFadeOfChangedMaterials>();
    On<&RendererFadeSystem::EndFadeOfGhost>();
    OnLate<&RendererFadeSystem::BeginFade>();  // late, so that `RestartFade` ignores the new fade
  }

  void BeginFade(MaterialTransitionEvent& event, RestingNode& node) {
    // An earlier fade-out or other code may have left the renderer off.
    node.Part->Renderer->Enabled = true;
    node.Entity->AddComponentOf<RendererFadeComponent>([&](auto& fade) { Restart(fade, event); });
    ScheduleEventOfType<RendererFadeStartedEvent>(*node.Entity);
  }
  void RestartFade(MaterialTransitionEvent& event, FadingNode& node) {
    Restart(*node.Fade, event);
    // A part that has faded out still has its component, so the order to show it again arrives
    // here, with the renderer switched off.
    node.Part->Renderer->Enabled = true;
    ScheduleEventOfType<RendererFadeStartedEvent>(*node.Entity);
  }

  void Step(FrameEvent& event, FadingNode& node) {
    RendererFadeComponent& fade = *node.Fade;
    const Ref<Renderer>& renderer = node.Part->Renderer;
    // Counts before the renderer check, so time goes on for a part that has no renderer at the
    // moment.
    fade.Elapsed += event.DeltaTime;
    if (!renderer) return;
    bool isOver = fade.Elapsed >= fade.Duration;
    // Takes To itself at the end, since the last frame usually overshoots the duration.
    fade.Value = isOver ? fade.To : fade.Slope * fade.Elapsed + fade.From;
    VehiclePaintUtil::SetEffectFloatOnRenderer(renderer, fade.Value);
    if (!isOver) return;
    // A target between zero and full triggers neither branch: the renderer stays on and the
    // component stays.
    if (fade.To >= SceneConstants::FullValue) {
      ScheduleEventOfType<RendererFullEvent>(*node.Entity);
    } else if (fade.To <= SceneConstants::ZeroValue) {
      renderer->Enabled = false;
    }
  }

  void ShowFull(RendererFullEvent&, PartNode& part, Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    // Removal also keeps Step from scheduling the full event again in later frames. The node
    // doesn't require a fade, so the component may be absent.
    part.Entity->RemoveComponentIfPresent<RendererFadeComponent>();
    VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, SceneConstants::FullValue);
    KeyedFlagEventVariant isOver(SceneConstants::EffectKeys[0]);
    ScheduleEventOnNode(isOver, *vehicle);
  }

  // A finished fade continues to write its last value. So it is removed when other code changes the part's materials.
  void EndFadeOfChangedMaterials(MaterialArrayChangedEvent&, FadingNode& part) { EndFade(part); }
  void EndFadeOfGhost(EffectMaterialStartedEvent&, FadingNode& part) { EndFade(part); }

 private:
  /// Writes the final value, so that nothing stays half faded.
  static void EndFade(FadingNode& part) {
    if (part.Part->Renderer) VehiclePaintUtil::SetEffectFloatOnRenderer(part.Part->Renderer, part.Fade->To);
    part.Entity->RemoveComponentOf<RendererFadeComponent>();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, RendererFadeSystem);

}  // namespace game
