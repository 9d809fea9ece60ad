/*
 * Each frame places the marker at parent width times Fraction, and shows it strictly between Min
 * and Max.
 */
#include "extras/ui/gauges/bar_marker.h"

#include "platform/ui/rect_transform.h"

namespace game {

void BarMarker::Update() {
  const float x = GetTransform()->Parent()->GetComponent<RectTransform>()->Rect().Width * Model->Fraction;
  Marker->SetActive(Min < x && x < Max);
  GetComponent<RectTransform>()->SetAnchoredPosition({x, 0});
}

}  // namespace game
