/*
 * Places two markers on a track by moving their anchors. Each setter first compares its share with
 * the current position of the other marker to choose which one is drawn on top, then passes a
 * clamped position to PlaceMarker.
 */
#include "battle/hud/score/objective_bars.h"

namespace game {

void ObjectiveProgressBars::SetSide2Progress(float share) {
  if (share > 0.5f && Side1Marker->AnchorMax().X > 0.5f) Side2Marker->SetAsLastSibling();
  PlaceMarker(Side2Marker, Mathf::Clamp01(share));
}

// Mirrored: a share of 0.7 gives x = 0.3, so this marker moves from right to left.
void ObjectiveProgressBars::SetSide1Progress(float share) {
  if (share > 0.5f && Side2Marker->AnchorMax().X < 0.5f) Side1Marker->SetAsLastSibling();
  PlaceMarker(Side1Marker, 1 - Mathf::Clamp01(share));
}

void ObjectiveProgressBars::PlaceMarker(const Ref<RectTransform>& marker, float x) {
  marker->SetAnchorMin({x, 0});
  marker->SetAnchorMax({x, 0});
  // The exact comparison works because clamping yields exactly 0 or 1 at the ends.
  bool isAtEnd = x == 0 || x == 1;
  marker->SetAnchoredPosition({0, isAtEnd ? 0 : -8.5f});  // between the two ends, a marker is below the track
}

}  // namespace game
