/*
 * Checks how a RectTransform derives its rectangle from anchors, pivot, position and size, and how
 * it reacts to changes of its parent. The fixture provides a parent of 400 by 200 around the world
 * origin and a child in it, so expected world positions can be read as distances from the parent's
 * centre. The tests set one group of properties and read the others, without running a frame in
 * between. Further tests cover notifications, copies and the conversion of screen points.
 */
#include "platform/ui/rect_transform.h"

#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/ui_behaviour.h"

using namespace platform;

namespace {

using Edge = RectTransform::Edge;
using Axis = RectTransform::Axis;

class RectTransformTest : public testing::Test {
 protected:
  // The parent is set while the object still has its plain Transform. Adding the RectTransform
  // then replaces that one and has to keep the parent.
  static Ref<RectTransform> Make(const std::string& name, const Ref<RectTransform>& parent = {}) {
    Ref<GameObject> object = GameObject::Create(name);
    if (parent) object->GetTransform()->SetParent(parent, false);
    return object->AddComponent<RectTransform>();
  }
  RectTransformTest() {
    parent = Make("parent");
    parent->SetSizeDelta({400, 200});
    child = Make("child", parent);
  }

  // Declared before the references, so it is constructed before them and destroyed after them.
  Runtime runtime;
  Ref<RectTransform> parent, child;
};

// Counts the notifications, so a test can also notice a superfluous one.
struct SizeWitness : UIBehaviour {
  int Changes = 0;
  void OnRectTransformDimensionsChange() override { ++Changes; }
};

}  // namespace

TEST_F(RectTransformTest, IsPlacedByItsAnchors) {
  struct Case {
    Vector2 AnchorMin, AnchorMax, Pivot, Position, Size;
    Rect Own;        // expected result of Rect()
    Vector2 Corner;  // lower left corner, from the centre of the parent
  };
  // The size is the span of the anchors in the parent plus the size delta, such as 400 - 20 = 380
  // in the third case. The position goes from the anchors to the pivot. In the last case, the
  // anchors span 200 and the pivot is at their right end, at 100 + 5 = 105, so the left edge is at
  // 105 - 200 = -95.
  const Case cases[] = {
      {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {100, 50}, {-50, -25, 100, 50}, {-50, -25}},
      {{0, 0}, {0, 0}, {0, 0}, {10, 20}, {100, 50}, {0, 0, 100, 50}, {-190, -80}},
      {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -10}, {-190, -95, 380, 190}, {-190, -95}},
      {{0, 1}, {1, 1}, {0, 1}, {0, 0}, {0, 30}, {0, -30, 400, 30}, {-200, 70}},
      {{0.25f, 0}, {0.75f, 1}, {1, 0}, {5, 0}, {0, 0}, {-200, 0, 200, 200}, {-95, -100}},
  };
  for (const Case& c : cases) {
    child->SetAnchorMin(c.AnchorMin);
    child->SetAnchorMax(c.AnchorMax);
    child->SetPivot(c.Pivot);
    child->SetAnchoredPosition(c.Position);
    child->SetSizeDelta(c.Size);
    EXPECT_EQ(child->Rect(), c.Own);
    EXPECT_EQ(child->GetWorldCorners()[0], Vector3(c.Corner));
  }
}

TEST_F(RectTransformTest, OffsetsPositionAndSizeStayConsistent) {
  child->SetAnchorMin({0, 0});
  child->SetAnchorMax({1, 1});
  child->SetPivot({0, 1});
  // The offsets lead from the anchors to the lower left and upper right corners. The size is 400 -
  // 10 - 30 = 360 by 200 - 20 - 40 = 140, and the size delta is the upper offset minus the lower
  // one.
  child->SetOffsetMin({10, 20});
  child->SetOffsetMax({-30, -40});
  EXPECT_EQ(child->Rect(), Rect(0, -140, 360, 140));
  EXPECT_EQ(child->SizeDelta(), Vector2(-40, -60));
  EXPECT_EQ(child->AnchoredPosition(), Vector2(10, -40));
  EXPECT_EQ(child->LocalPosition(), Vector3(-190, 60, 0)) << "measured from the parent's pivot";

  // Moving by 10 to the right shifts the lower offset from 10 to 20 and keeps the size. The Z
  // value shows up only in the 3D position.
  child->SetLocalPosition({-180, 60, 7});
  EXPECT_EQ(child->OffsetMin(), Vector2(20, 20));
  EXPECT_EQ(child->AnchoredPosition3D(), Vector3(20, -40, 7));
}

TEST_F(RectTransformTest, SizeAndInsetCanBeSetForOneAxis) {
  // The anchors now span half of the parent's width, 200. To reach a width of 150, the setter has
  // to subtract this span.
  child->SetAnchorMax({1, 0.5f});
  child->SetSizeWithCurrentAnchors(Axis::Horizontal, 150);
  EXPECT_EQ(child->Rect().Size(), Vector2(150, 100));

  // The parent's upper edge is at 100, so the child reaches from 100 - 15 = 85 down to 45. Its
  // right edge is later at 200 - 5 = 195.
  child->SetInsetAndSizeFromParentEdge(Edge::Top, 15, 40);
  EXPECT_EQ(child->GetWorldCorners()[1].Y, 85);
  EXPECT_EQ(child->GetWorldCorners()[0].Y, 45);
  child->SetInsetAndSizeFromParentEdge(Edge::Right, 5, 60);
  EXPECT_EQ(child->GetWorldCorners()[2].X, 195);
  EXPECT_EQ(child->Rect().Width, 60);
}

TEST_F(RectTransformTest, FollowsItsParent) {
  child->SetAnchorMin({1, 1});
  child->SetAnchorMax({1, 1});
  // The version must change although nothing is set on the child itself, because its anchor moves
  // with the parent's corner.
  std::uint32_t version = child->Version();
  parent->SetSizeDelta({600, 300});
  EXPECT_EQ(child->Position(), Vector3(300, 150, 0));
  EXPECT_NE(child->Version(), version);
}

TEST_F(RectTransformTest, ReparentingKeepsTheWorldOrTheLocalPosition) {
  auto other = Make("other");
  other->SetSizeDelta({1000, 1000});
  other->SetPivot({0, 0});
  child->SetAnchoredPosition({30, 40});
  // By default, the world position is kept. The child's anchors are at the centre of the new
  // parent, (500, 500), so the anchored position becomes 30 - 500 = -470 and 40 - 500 = -460.
  child->SetParent(other);
  EXPECT_EQ(child->Position(), Vector3(30, 40, 0));
  EXPECT_EQ(child->AnchoredPosition(), Vector2(-470, -460));

  child->SetAnchoredPosition({1, 2});
  child->SetParent(parent, false);
  EXPECT_EQ(child->AnchoredPosition(), Vector2(1, 2));
  EXPECT_EQ(child->Position(), Vector3(1, 2, 0));
}

TEST_F(RectTransformTest, ReplacesThePlainTransform) {
  auto object = GameObject::Create("plain");
  Ref<Transform> old = object->GetTransform();
  auto below = GameObject::Create("below");
  below->GetTransform()->SetParent(old);
  old->SetPosition({1, 2, 3});
  auto rect = object->AddComponent<RectTransform>();
  // References to the old Transform must lead to the new one, and children must stay attached.
  EXPECT_EQ(old, rect);
  EXPECT_EQ(rect->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(below->GetTransform()->Parent(), rect);

  // The parent's pivot is now in its corner, away from the centre where the new child's anchors
  // are. A local position of zero taken over from the plain Transform would give (-200, -100)
  // here.
  parent->SetPivot({0, 0});
  EXPECT_EQ(Make("new", parent)->AnchoredPosition(), Vector2())
      << "an object that was never moved is placed on its anchors";
}

TEST_F(RectTransformTest, CopiesAnchorsAndSizes) {
  child->SetAnchorMin({0, 0});
  child->SetAnchorMax({1, 0});
  child->SetSizeDelta({-10, 30});
  child->SetAnchoredPosition({0, 25});
  auto copy = Object::Instantiate(parent)->GetChild(0);
  EXPECT_EQ(static_cast<RectTransform&>(*copy).Rect(), Rect(-195, -15, 390, 30));
  EXPECT_EQ(copy->LocalPosition(), child->LocalPosition());
}

TEST_F(RectTransformTest, NotifiesBehavioursWhenTheirSizeChanges) {
  auto onParent = parent->GetGameObject()->AddComponent<SizeWitness>();
  auto onChild = child->GetGameObject()->AddComponent<SizeWitness>();
  parent->SetAnchoredPosition({5, 5});
  EXPECT_EQ(onParent->Changes, 0) << "the parent has only moved";
  parent->SetSizeDelta({500, 200});
  EXPECT_EQ(onParent->Changes, 1);
  EXPECT_EQ(onChild->Changes, 0) << "both anchors of the child are at one point, so its size is fixed";
  // The child's anchors now span half of the parent's width. This changes its width at once, and
  // again when the parent becomes wider.
  child->SetAnchorMin({0, 0.5f});
  EXPECT_EQ(onChild->Changes, 1);
  parent->SetSizeDelta({600, 200});
  EXPECT_EQ(onChild->Changes, 2);
  const int before = onParent->Changes;
  parent->SetPivot({0, 1});
  EXPECT_EQ(onParent->Changes, before + 1) << "a new pivot moves the rectangle around the position";
  EXPECT_EQ(onChild->Changes, 2);
}

TEST_F(RectTransformTest, ConvertsPointsOfTheScreen) {
  Vector2 point;
  // The child covers 250 to 350 and 150 to 250, so the two points checked below lie just inside
  // and just outside. Without a camera, screen coordinates are used as world coordinates.
  child->SetPosition({300, 200, 0});
  EXPECT_TRUE(RectTransformUtility::ScreenPointToLocalPointInRectangle(child, {310, 190}, {}, point));
  EXPECT_EQ(point, Vector2(10, -10));
  EXPECT_TRUE(RectTransformUtility::RectangleContainsScreenPoint(child, {349, 151}));
  EXPECT_FALSE(RectTransformUtility::RectangleContainsScreenPoint(child, {351, 200}));

  child->SetLocalEulerAngles({0, 90, 0});
  EXPECT_FALSE(RectTransformUtility::ScreenPointToLocalPointInRectangle(child, {310, 190}, {}, point))
      << "the ray is parallel to the rectangle";
}
