/*
 * Checks how HitScatter limits its settings and where it puts its pieces. The placing tests build
 * a tilted box, cast a ray straight down on it and hand the resulting hit to the scatter, so the
 * ground must exist before HitFromAbove is called. Stones are then found by parent or by name.
 */
#include "fx/hits/hit_scatter.h"

#include <gtest/gtest.h>

#include "fx/hits/scatter_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

namespace {

// A miss is recorded as a failure but does not stop the test; the caller then goes on with a hit
// that has no surface.
RaycastHit HitFromAbove() {
  RaycastHit hit;
  EXPECT_TRUE(Physics::Raycast({0, 20, 0}, Vector3::Down, hit));
  return hit;
}

}  // namespace

TEST(HitScatter, LimitsItsSettings) {
  Runtime runtime;
  auto scatter = GameObject::Create("Scatter")->AddComponent<HitScatter>();
  scatter->SetCount(0);
  EXPECT_EQ(scatter->Count(), 1);
  scatter->SetCount(250);
  EXPECT_EQ(scatter->Count(), 100);
  scatter->SetSpread(0.05f);
  EXPECT_EQ(scatter->Spread(), 0.1f);
  scatter->SetInterval(5);
  EXPECT_EQ(scatter->Interval(), 1);
  scatter->SetSizeRange({0, 2, -1, 3});
  EXPECT_EQ(scatter->SizeRange().MinY, 0.01f);
}

TEST(HitScatter, PiecesAreAttachedToTheSurface) {
  Runtime runtime;
  Ref<GameObject> ground = Slope(20);
  auto scatter = GameObject::Create("Scatter")->AddComponent<HitScatter>();
  scatter->Prefabs = {Stone()};
  scatter->SetCount(20);
  scatter->SetSpread(5);
  // Minimum and maximum are equal, which takes the chance out of the size: the first pair sets X
  // and Z, the second sets Y, hence a scale of (2, 3, 2).
  scatter->SetSizeRange({2, 2, 3, 3});
  scatter->Lift = 10;
  const RaycastHit hit = HitFromAbove();
  scatter->SpawnAt(hit);
  scatter->SpawnAt(hit);
  ASSERT_EQ(ground->GetTransform()->ChildCount(), 2);  // the pieces, and the object that aims the rays
  auto pieces = ground->GetTransform()->Find("Scattered pieces")->Children();
  ASSERT_EQ(pieces.size(), 40u);
  float widest = 0;
  for (const Ref<Transform>& piece : pieces) {
    // In the ground's own space the top of the box is at 0.5, half its height of 1; the other 0.1
    // comes with a Lift of 10.
    EXPECT_NEAR(ground->GetTransform()->InverseTransformPoint(piece->Position()).Y, 0.6f, 1e-3f);
    EXPECT_NEAR(Vector3::Angle(piece->Up(), hit.Normal), 0, 0.1f);
    EXPECT_EQ(piece->LocalScale(), Vector3(2, 3, 2));
    widest = std::max(widest, Vector3::Distance(piece->Position(), hit.Point));
  }
  EXPECT_GT(widest, 0.5f);
  EXPECT_LT(widest, 5.5f);
}

TEST(HitScatter, PlacesPiecesDependingOnTheSlope) {
  struct Case {
    float Slope, MaxSlope;
    bool UseCustomUp, Invert, IsPlaced;
  };
  // The results fit an angle that must be strictly below MaxSlope, with InvertSlope swapping the
  // answer. Without the custom up the angle counts as 0 whatever the slope: 0 is below 30, but not
  // below 0. With it, 20 passes a limit of 30 and 45 does not.
  for (const Case& c :
       {Case{45, 30, false, false, true}, Case{45, 0, false, false, false}, Case{0, 180, false, true, false},
        Case{20, 30, true, false, true}, Case{45, 30, true, false, false}, Case{20, 30, true, true, false},
        Case{45, 30, true, true, true}}) {
    // A new Runtime for each case keeps a stone of the previous case from being found by name.
    Runtime runtime;
    Slope(c.Slope);
    auto scatter = GameObject::Create("Scatter")->AddComponent<HitScatter>();
    scatter->Prefabs = {Stone()};
    scatter->SetMaxSlope(c.MaxSlope);
    scatter->UseCustomUp = c.UseCustomUp;
    scatter->InvertSlope = c.Invert;
    scatter->PlaceAt(HitFromAbove());
    EXPECT_EQ(static_cast<bool>(GameObject::Find("Stone (copy)")), c.IsPlaced) << c.Slope << " of " << c.MaxSlope;
  }
}
