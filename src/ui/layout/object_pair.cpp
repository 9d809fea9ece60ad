/*
 * Switches paired objects: ObjectPair leaves one active and the other inactive, PairHider turns
 * both off, and DualMarkerView sets its markers separately or together.
 */
#include "ui/layout/object_pair.h"

#include <algorithm>

#include "ui/building/ui_ext.h"

namespace game {

void ObjectPair::Set(bool showSecond) {
  Second->SetActive(showSecond);
  First->SetActive(!showSecond);
}

void PairHider::HideBoth() {
  First->SetActive(false);
  Second->SetActive(false);
}

void DualMarkerView::SetFirstVisible(bool visible) { UiExt::SetActive(FirstMarker, visible); }
void DualMarkerView::SetSecondVisible(bool visible) { UiExt::SetActive(SecondMarker, visible); }

void DualMarkerView::SetBothVisible(bool visible) {
  SetFirstVisible(visible);
  SetSecondVisible(visible);
}

}  // namespace game
