#pragma once

#include "devtools/studio/studio_camera.h"
#include "devtools/studio/studio_vehicle.h"
#include "platform/ui/text.h"

namespace game {

struct StudioLabels {
  Ref<Text> BaseLabel, MountedLabel, PoseLabel;
  RECORD(BaseLabel, MountedLabel, PoseLabel)
};

/// The keys of the studio, and the choice between the vehicle and three other things to look at.
class StudioController : public Behaviour {
 public:
  static constexpr int ScreenshotScale = 4;
  static constexpr std::string_view ScreenshotFolder = "studio/screenshots";

  Ref<VehicleSelector> Selector;
  StudioLabels Labels;
  Ref<StudioCameraRig> Rig;       // may be none
  Ref<Behaviour> InputBehaviour;  // goes off and on with the keys
  Ref<GameObject> ModelView, ViewObject1, ViewObject2, ViewObject3;
  FIELDS(Behaviour, Selector, Labels, Rig, InputBehaviour, ModelView, ViewObject1, ViewObject2, ViewObject3)

  bool InputDisabled = false;

  void Start() override;
  void Update() override;
  void DisableInput() { SetInputEnabled(false); }
  void EnableInput() { SetInputEnabled(true); }
  void SelectView(int view);  // 0 is the vehicle; ArgumentRangeError above 3

 private:
  void SetInputEnabled(bool enabled);
  void HandleCameraKeys();
  void HandleVehicleKeys();
  void ShowNames();
  static void TakeScreenshot();
};

}  // namespace game
