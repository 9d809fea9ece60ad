/*
 * Computes an alpha value for each object on each frame from its own position and the camera's,
 * and writes it to the object's material. The system keeps no state between frames.
 */
#include "battle/camera_input/camera_component.h"
#include "framework/system.h"
#include "fx/hit_feedback.h"
#include "fx/vehicle_model/model_objects.h"
#include "fx/vehicle_model/vehicle_paint.h"

namespace game {

namespace {

/// Fades objects with their distance from the camera.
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
    // Written on each frame without comparing it with the last value, as both the object and the
    // camera may have moved.
    VehiclePaintUtil::SetEffectFloat(object.Look->Renderer->Material(), alpha);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, HitFadeSystem);

}  // namespace game
