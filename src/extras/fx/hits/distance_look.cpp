/*
 * Fades rendered objects as the camera moves away from them. On each frame event, two systems ask
 * DistanceFade::Evaluate for an opacity, which also switches the renderer on or off, and write the
 * result to the material: one as an effect value, the other as the alpha of the hit flash colour.
 * The third system waits for the start of a renderer fade and then swaps the shader of the part.
 */
#include "extras/fx/hits/distance_look.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/body/combined_parts.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_fade.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"

namespace game {

REGISTER(DistanceFade);
REGISTER(FadeShaderComponent);

float DistanceFade::Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const {
  const float distance = Vector3::Distance(object, viewer);
  // With Start 10 and Range 5, a distance of 12 gives 1 - 2 / 5 = 0.6, and 15 or more gives 0. A
  // Range of 0 makes a hard cut, since the quotient is then infinite and the minimum limits it to
  // 1.
  const float alpha = distance > Start ? 1 - std::min(1.0f, (distance - Start) / Range) : 1;
  // Set in both directions on each call, so the renderer comes back when the viewer returns.
  shown.Renderer->Enabled = alpha > 0;
  return alpha;
}

namespace {

/// Fades objects by their distance from the camera.
class HitFadeSystem : public EntityLookup {
 public:
  struct ObjectNode : Node {
    Has<DistanceFade> Fade;
    Has<SceneObjectComponent> Scene;
    Has<RendererHolder> Look;
  };
  struct CameraNode : Node {
    Has<CameraComponent> View;
  };
  HitFadeSystem() { On<&HitFadeSystem::Apply>(); }

  void Apply(FrameEvent&, ObjectNode& object, All<CameraNode> camera) {
    float alpha = object.Fade->Evaluate(object.Scene->GameObject->GetTransform()->Position(), *object.Look,
                                        camera->View->Camera->GetTransform()->Position());
    VehiclePaintUtil::SetEffectFloat(object.Look->Renderer->Material(), alpha);
  }
};

/// Fades the hit flash of vehicles by their distance from the camera.
class FlashFadeSystem : public EntityLookup {
 public:
  struct FadingNode : Node {
    Has<RendererHolder> Holder;
    Has<DistanceFade> Fade;
    Has<SceneObjectComponent> Scene;
    // Entities with the marker do not match, so Evaluate cannot switch their renderer on again.
    Lacks<PartsHiddenMarker> IsShown;
  };
  struct ViewerNode : Node {
    Has<CameraComponent> Camera;
  };
  FlashFadeSystem() { On<&FlashFadeSystem::ApplyDistanceAlpha>(); }

  void ApplyDistanceAlpha(FrameEvent&, FadingNode& node, All<ViewerNode> viewer) {
    Color color = HitFlash::FlashColor;
    // Only the alpha of the local copy changes; the shared flash colour stays as it is.
    color.A = node.Fade->Evaluate(node.Scene->GameObject->GetTransform()->Position(), *node.Holder,
                                  viewer->Camera->Camera->GetTransform()->Position());
    node.Holder->Renderer->Material()->SetColor(HitFlash::ColorProperty, color);
  }
};

/// Gives a vehicle part the shader of its FadeShaderComponent when the part starts to fade.
class FadeShaderSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<RendererComponent> Part;
    Has<FadeShaderComponent> Fade;
  };
  FadeShaderSystem() { On<&FadeShaderSystem::ApplyFadeShader>(); }

  void ApplyFadeShader(RendererFadeStartedEvent&, PartNode& part) {
    MaterialHelpers::SetShaderOnAll(part.Part->Renderer, part.Fade->Shader);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, HitFadeSystem);
INSTALL("EffectsInstaller.Install", 500, FlashFadeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, FadeShaderSystem);

}  // namespace game
