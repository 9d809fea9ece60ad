/*
 * Turns the keys of the studio into calls on the vehicle selector, the camera rig and the
 * screenshot code. Update handles them in each frame unless input is disabled or text is being
 * edited. The name labels are refreshed after each change of selection, and SelectView swaps the
 * vehicle for one of three other objects by activating and deactivating them.
 */
#include "devtools/studio/studio_controller.h"

#include "devtools/studio/studio_screenshot.h"
#include "platform/machine/files.h"
#include "platform/machine/input.h"
#include "services/application/app_platform.h"
#include "ui/text_input/text_focus.h"

namespace game {

void StudioController::Start() {
  // Spawns the parts, which the Q key and SelectView need.
  Selector->Apply();
  ShowNames();
}

void StudioController::Update() {
  if (InputDisabled || TextFocus::IsEditingText()) return;  // `IsEditingText` is also true while the console is open
  if (Rig) HandleCameraKeys();
  if (Input::GetKeyUp(KeyCode::P)) TakeScreenshot();
  HandleVehicleKeys();
}

void StudioController::HandleCameraKeys() {
  if (Input::GetKeyUp(KeyCode::Space)) Rig->NextViewMode();
  if (Input::GetKeyUp(KeyCode::R)) Rig->Orbit->ResetView();
  if (Input::GetKeyUp(KeyCode::F4)) Rig->Orbit->SetAutoRotate(!Rig->Orbit->AutoRotate);
  if (Input::GetKeyUp(KeyCode::T)) {
    const Transform& pose = *Rig->GetTransform();
    Labels.PoseLabel->SetContent(FormatText("position {0}, rotation {1}", pose.Position(), pose.EulerAngles()));
  }
  if (Input::GetKeyUp(KeyCode::G)) Rig->ToggleCameraControl();
}

void StudioController::HandleVehicleKeys() {
  static constexpr std::pair<KeyCode, void (VehicleSelector::*)()> choices[] = {
      {KeyCode::Home, &VehicleSelector::NextBase},      {KeyCode::End, &VehicleSelector::PreviousBase},
      {KeyCode::PageUp, &VehicleSelector::NextMounted}, {KeyCode::PageDown, &VehicleSelector::PreviousMounted},
      {KeyCode::Insert, &VehicleSelector::NextPaint},   {KeyCode::Delete, &VehicleSelector::PreviousPaint}};
  // There is no break, so two keys released in the same frame both act: Home and End together lead
  // back to the same base part.
  for (const auto& [key, choose] : choices) {
    if (!Input::GetKeyUp(key)) continue;
    ((*Selector).*choose)();
    ShowNames();
  }
  if (!Input::GetKeyUp(KeyCode::Q)) return;
  Selector->CyclePartVisibility();
  // The label of a hidden part is hidden with it.
  Labels.BaseLabel->GetGameObject()->SetActive(Selector->BaseVisible());
  Labels.MountedLabel->GetGameObject()->SetActive(Selector->MountedVisible());
}

void StudioController::ShowNames() {
  Labels.BaseLabel->SetContent(Selector->BaseName());
  Labels.MountedLabel->SetContent(Selector->MountedName());
}

void StudioController::TakeScreenshot() {
  const std::filesystem::path folder = AppPlatform::InstallDirectory() / ScreenshotFolder;
  // The milliseconds give two screenshots within one second different names.
  const std::string name = FormatText("screenshot_{0}.png", FormatDate(WallClock::Local(), "yyyy-MM-dd_HH-mm-ss.fff"));
  try {
    Directory::Create(folder);
    // With a scale of 4, a view of 1920 x 1080 pixels gives a picture of 7680 x 4320.
    StudioScreenshot::SaveScreenshotAndOpen(*Camera::Main(), folder / name, ScreenshotScale);
  } catch (const platform::Error& error) {  // usually a disk error
    Debug::LogWarning("Cannot save the screenshot: " + error.Message());
  }
}

void StudioController::SetInputEnabled(bool enabled) {
  // Update keeps running, but returns at its first check.
  InputDisabled = !enabled;
  InputBehaviour->SetEnabled(enabled);
}

void StudioController::SelectView(int view) {
  // Checked before anything is switched, so a throw leaves the current view as it was. A negative
  // number passes and hides all the views, as it equals none of the numbers below.
  if (view > 3) throw ArgumentRangeError("the studio has no view " + std::to_string(view));
  ModelView->SetActive(view == 0);
  // View 0 shows both parts again, even if the Q key had hidden one.
  Selector->SetPartsVisible(view == 0);
  ViewObject1->SetActive(view == 1);
  ViewObject2->SetActive(view == 2);
  ViewObject3->SetActive(view == 3);
}

}  // namespace game
