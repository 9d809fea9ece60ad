/*
 * Builds a switch inside a toggle and keeps it in step with the toggle's value. AddTo creates the
 * parts and stores them in the component, Start paints them once, and Update repaints only when
 * the value differs from `wasOn`.
 */
#include "ui/building/toggle_mark.h"

#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

// KnobWay is how far the knob moves from the middle of the track: 56 / 2 - 20 / 2 - 2 = 16, which
// leaves 2 units at the end.
constexpr float TrackWidth = 56, TrackHeight = 24, KnobSize = 20, KnobWay = TrackWidth / 2 - KnobSize / 2 - 2;

void ToggleMark::AddTo(platform::Toggle& toggle) {
  Ui::Child(*toggle.GetGameObject(), "Switch", [&](GameObject& object) {
    Ui::Place(object, {1, 0.5f}, {-Width / 2, 0}, {Width, TrackHeight});
    const auto mark = object.AddComponent<ToggleMark>();
    mark->Toggle = Ref(&toggle);
    mark->State = Ui::Label(object, "State");
    mark->Track = Ui::Picture(object, "Track");
    Ui::Place(*mark->Track->GetGameObject(), {1, 0.5f}, {-Gap::Inside - TrackWidth / 2, 0}, {TrackWidth, TrackHeight});
    mark->Knob = Ui::Picture(*mark->Track->GetGameObject(), "Knob");
    Ui::Place(*mark->Knob->GetGameObject(), {0.5f, 0.5f}, {}, {KnobSize, KnobSize});
  });
}

void ToggleMark::Update() {
  // The component sits on the child "Switch", so this hides the switch and not the toggle.
  if (Toggle->Group()) GetGameObject()->SetActive(false);
  if (Toggle->IsOn() != wasOn) Show();
}

void ToggleMark::Show() {
  wasOn = Toggle->IsOn();
  State->SetContent(LocalizedKey{wasOn ? "settingsOn" : "settingsOff"}.Text());
  State->SetColor(wasOn ? UiSurface::Text : UiSurface::QuietText);
  Track->SetColor(wasOn ? UiSurface::Main : UiSurface::Line);
  Knob->SetColor(wasOn ? UiSurface::TextOnMain : UiSurface::Text);
  Knob->GetRectTransform()->SetAnchoredPosition({wasOn ? KnobWay : -KnobWay, 0});
}

}  // namespace game
