/*
 * Switches the objects of the settings views on and off as the systems of the graphics page tell
 * them; apart from QualityChanged, which SettingsScreenSystem::Apply reads back, the results are
 * purely visual.
 */
#include "menus/settings/settings_views.h"

#include "menus/settings/settings_screen.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/selectable.h"
#include "ui/tooltips/tooltip.h"

namespace game {

void GraphicsPanelFooter::ShowChanged(bool qualityChanged, bool anyChanged) {
  ChangedObjectA->SetActive(anyChanged);
  ChangedObjectB->SetActive(anyChanged);
  SetQualityChanged(qualityChanged);
}

// Shows at most one of the two hints, and neither if the level is not above the detected one.
void GraphicsPanelFooter::ShowAboveDetected(bool above, bool isCurrent) {
  AboveDetectedObject->SetActive(above && !isCurrent);
  AboveDetectedActiveObject->SetActive(above && isCurrent);
}

// Keeps the flag and the visible object in step, so change the flag through this method.
void GraphicsPanelFooter::SetQualityChanged(bool value) {
  QualityChanged = value;
  QualityChangedObject->SetActive(value);
}

// The tooltip is on exactly while the row is blocked.
void CustomGraphicsRow::SetAvailable(bool available) {
  GetComponent<TooltipSource>()->IsOn = !available;
  GetComponent<CanvasGroup>()->Interactable = available;
  SettingsScreen::SetCaptionFaint(*this, !available);
}

void FrameRateRowView::SetInteractable(bool interactable) {
  First->SetInteractable(interactable);
  Second->SetInteractable(interactable);
  SettingsScreen::SetCaptionFaint(*this, !interactable);
}

// Tests the panel alone; if it is already closed, Extra is left untouched.
bool ClosablePanel::Close() {
  if (!Panel->ActiveSelf()) return false;
  Panel->SetActive(false);
  Extra->SetActive(false);
  return true;
}

}  // namespace game
