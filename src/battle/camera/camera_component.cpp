#include "battle/camera/camera_component.h"

#include "battle/camera/modes/camera_modes.h"
#include "framework/system.h"
#include "platform/machine/screen.h"

namespace game {

REGISTER(AspectFieldOfView);

/// Returns twice the vertical field of view. The field of view is 45 degrees up to an aspect ratio of 4:3, and up to 51
/// degrees on wider screens.
float AspectFieldOfView::FullAngleRadians(int width, int height) {
  auto w = static_cast<float>(width), h = static_cast<float>(height);
  float unit = h / 9, aspect = w / unit;
  if (aspect <= 12) return Mathf::Pi / 2;
  float reference = std::max(12.0f, aspect - 4) * unit;
  float distance = 0.5f * std::sqrt(h * h + reference * reference) / std::tan(Mathf::Pi / 4);
  return 2 * std::atan(0.5f * std::sqrt(w * w + h * h) / distance);
}

namespace {

/// Gives cameras the field of view that suits the shape of the screen.
class AspectFovSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<AspectFieldOfView> Aspect;
    Has<CameraComponent> Camera;
  };
  struct SightNode : CameraNode {
    Has<SightModeMarker> Mode;
  };

  AspectFovSystem() {
    On<&AspectFovSystem::ComputeAndApply>();
    On<&AspectFovSystem::Recompute>();
    On<&AspectFovSystem::Apply>();
  }

  void ComputeAndApply(ComponentAddedEvent&, CameraNode& camera) {
    Compute(camera);
    Show(camera);
  }
  void Recompute(FrameEvent&, CameraNode& camera) {  // the shape of the window can change
    float before = camera.Aspect->Fov;
    if (Compute(camera) != before && !camera.Entity->HasComponentOf<SightModeMarker>()) Show(camera);
  }
  void Apply(ComponentRemovedEvent&, SightNode& camera) { Show(camera); }

 private:
  static float Compute(CameraNode& camera) {
    float angle = AspectFieldOfView::FullAngleRadians(Screen::Width(), Screen::Height());
    return camera.Aspect->Fov = angle * Mathf::Rad2Deg * 0.5f;
  }
  static void Show(CameraNode& camera) { camera.Camera->SetFieldOfView(camera.Aspect->Fov); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, AspectFovSystem);

}  // namespace game
