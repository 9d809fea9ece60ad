/*
 * Moves four parts of the battle display between two layouts and remembers the player's choice.
 * Changes go through Apply, which sets all the parts anew, so it works from either layout. While
 * Locked is set, the corner layout shows and Toggle does nothing.
 */
#include "battle/hud/layout_switch.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "platform/machine/preferences.h"

namespace game {

void HudLayoutSwitch::Apply(int layout, bool save) {
  if (save) PlayerPrefs::SetInt(LayoutKey, layout);
  bool inCorners = layout == CornerLayout;
  auto place = [&](const Ref<RectTransform>& part, const HudPlaces& places) {
    part->SetAnchoredPosition(inCorners ? places.Corners : places.Centre);
  };
  // Positions count from the anchor: in the corner layout PartB hangs on the right edge, so its x
  // of -230 lies to the left of that edge.
  auto anchor = [&](const Ref<RectTransform>& part, float corner) {
    Vector2 point(inCorners ? corner : 0.5f, 0);
    part->SetAnchorMax(point);
    part->SetAnchorMin(point);
  };
  anchor(PartA, 0);
  place(PartA, PlacesA);
  anchor(PartB, 1);
  place(PartB, PlacesB);
  place(PartC, PlacesC);
  place(PartD, PlacesD);
  for (auto& object : CornerObjects) object->SetActive(inCorners);
  for (auto& object : CentreObjects) object->SetActive(layout == CentreLayout);
  PartC->SetRotation(inCorners ? Quaternion::Euler(0, -20, 0) : Quaternion::Identity);
  CornerFrame->SetActive(inCorners);
  CentreFrame->SetActive(!inCorners);
}

int HudLayoutSwitch::SavedLayout() const {
  if (!PlayerPrefs::HasKey(LayoutKey)) PlayerPrefs::SetInt(LayoutKey, CentreLayout);
  return PlayerPrefs::GetInt(LayoutKey);
}

// Has an effect only before the first call of SavedLayout, which stores the centre layout itself
// when nothing is saved. Id 6 gives the corners, id 7 the centre.
void HudLayoutSwitch::ChooseInitialLayout(std::int64_t id) const {
  if (!PlayerPrefs::HasKey(LayoutKey)) PlayerPrefs::SetInt(LayoutKey, id % 2 == 0 ? CornerLayout : CentreLayout);
}

void HudLayoutSwitch::Toggle() {
  if (!Locked) Apply(SavedLayout() == CornerLayout ? CentreLayout : CornerLayout, true);
}

void HudLayoutSwitch::Lock() {
  Locked = true;
  Apply(CornerLayout, false);
}
void HudLayoutSwitch::Unlock() {
  Locked = false;
  Apply(SavedLayout(), true);
}

void HudLayoutSwitch::Start() { Apply(Locked ? CornerLayout : SavedLayout(), !Locked); }

void HudLayoutSwitch::Update() {
  if (Input->IsActionTriggered(InputActionNames::HudLayout) && !Blocker->ActiveSelf()) Toggle();
}

}  // namespace game
