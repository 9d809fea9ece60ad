#pragma once

#include "devtools/studio/studio_camera.h"
#include "devtools/studio/studio_vehicle.h"
#include "platform/ui/text.h"

namespace game {

struct StudioLabels {
  Ref<Text> BaseLabel, MountedLabel, PoseLabel;
  RECORD(BaseLabel, MountedLabel, PoseLabel)
};

/// Handles the keys of the studio, and switches between the vehicle and three other objects.
class StudioController : public Behaviour {
 public:
  static constexpr int ScreenshotScale = 4;
  static constexpr std::string_view ScreenshotFolder = "studio/screenshots";

  Ref<VehicleSelector> Selector;
  StudioLabels Labels;
  Ref<StudioCameraRig> Rig;       // can be null
  Ref<Behaviour> InputBehaviour;  // enabled and disabled together with the keys
  Ref<GameObject> ModelView, ViewObject1, ViewObject2, ViewObject3;
  FIELDS(Behaviour, Selector, Labels, Rig, InputBehaviour, ModelView, ViewObject1, ViewObject2, ViewObject3)

  bool InputDisabled = false;

  void Start() override;
  void Update() override;
  void DisableInput() { SetInputEnabled(false); }
  void EnableInput() { SetInputEnabled(true); }
  void SelectView(int view);  // 0 is the vehicle; throws ArgumentRangeError above 3

 private:
  void SetInputEnabled(bool enabled);
  void HandleCameraKeys();
  void HandleVehicleKeys();
  void ShowNames();
  static void TakeScreenshot();
};

}  // namespace game
