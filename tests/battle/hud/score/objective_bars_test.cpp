/*
 * Checks the two markers that move along one track from opposite ends, by setting shares and
 * reading the anchors, the offset and the drawing order of the markers.
 */
#include "battle/hud/score/objective_bars.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using ObjectiveBarsTest = HudTest;

TEST_F(ObjectiveBarsTest, MarkersMoveFromTheirOwnEndToTheOther) {
  auto track = GameObject::Create("Track", [](GameObject& object) {
                 auto bars = object.AddComponent<ObjectiveProgressBars>();
                 bars->Side2Marker = object.Child("2")->AddComponent<RectTransform>();
                 bars->Side1Marker = object.Child("1")->AddComponent<RectTransform>();
               })->GetComponent<ObjectiveProgressBars>();
  struct Case {
    float Share, Left, Right, Height;
  };
  // Shares are limited to 0 to 1, and side 1 is mirrored: 0.3 puts one marker at 0.3 and the other
  // at 0.7. The height differs from zero only in the case between the ends.
  for (auto [share, left, right, height] :
       {Case{0, 0, 1, 0}, Case{0.3f, 0.3f, 0.7f, -8.5f}, Case{1.5f, 1, 0, 0}, Case{-1, 0, 1, 0}}) {
    track->SetSide2Progress(share);
    track->SetSide1Progress(share);
    EXPECT_EQ(track->Side2Marker->AnchorMin(), Vector2(left, 0)) << share;
    EXPECT_EQ(track->Side1Marker->AnchorMax(), Vector2(right, 0)) << share;
    EXPECT_EQ(track->Side2Marker->AnchoredPosition(), Vector2(0, height)) << share;
  }
  track->SetSide1Progress(0.2f);
  track->SetSide2Progress(0.6f);
  EXPECT_EQ(track->Side2Marker->GetSiblingIndex(), 1);  // in front
  // Side 1 now has the larger share, 0.7 against 0.6, yet the order of the markers stays.
  track->SetSide1Progress(0.7f);
  EXPECT_EQ(track->Side2Marker->GetSiblingIndex(), 1);
}

}  // namespace
}  // namespace game
