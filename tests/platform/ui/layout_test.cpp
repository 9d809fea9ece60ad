/*
 * Checks how layout groups, fitters and layout elements size and place their children. The tests
 * build a small tree with the fixture's helpers, change a property, run UpdateCanvases and compare
 * the rectangles measured from the parent's upper left corner. A changed group shows its new
 * layout after that update or after a forced rebuild, so a check without either would see the old
 * state. The last test changes the tree while the layout is running.
 */
#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

using namespace platform;

namespace {

class LayoutTest : public testing::Test {
 protected:
  // Creates an object with one component. The parent is set before the component is added, and
  // without keeping the world position, so the child starts relative to its parent.
  template <class T>
  static Ref<T> Make(const std::string& name, const Ref<Component>& parent = {}) {
    auto object = GameObject::Create(name);
    if (parent) object->GetTransform()->SetParent(parent->GetTransform(), false);
    return object->AddComponent<T>();
  }
  // Tests pass -1 for a width that the element should not specify. The preferred height is fixed
  // at 10, which the vertical groups use in their sums.
  static Ref<LayoutElement> Element(const Ref<Component>& parent, float min, float preferred, float flexible) {
    auto element = Make<LayoutElement>("element", parent);
    element->SetMinWidth(min);
    element->SetPreferredWidth(preferred);
    element->SetFlexibleWidth(flexible);
    element->SetPreferredHeight(10);
    return element;
  }
  template <class T>
  static Ref<T> Group(float width, float height) {
    auto group = Make<T>("group");
    group->GetRectTransform()->SetSizeDelta({width, height});
    return group;
  }
  /// Returns left, top and size of the child, from the upper left corner of its parent.
  static Rect Place(const Ref<UIBehaviour>& child) {
    auto rect = child->GetRectTransform();
    // Corner 1 is the upper left one. World Y points up, so the distance from the top is the
    // parent's Y minus the child's.
    auto corners = rect->GetWorldCorners();
    auto outer = rect->Parent()->GetComponent<RectTransform>()->GetWorldCorners();
    return {corners[1].X - outer[1].X, outer[1].Y - corners[1].Y, rect->Rect().Width, rect->Rect().Height};
  }

  Runtime runtime;
};

}  // namespace

TEST_F(LayoutTest, SpaceIsDividedByMinimumPreferredAndFlexibleSize) {
  struct Case {
    float Width;
    std::vector<float> Widths;
  };
  // Minimum widths 20 and 30, preferred widths 60 and 110, flexible widths 1 and 3.
  const Case cases[] = {
      {50, {20, 30}},    // the minimum widths
      {40, {20, 30}},    // never smaller than the minimum widths
      {110, {40, 70}},   // halfway to the preferred widths
      {170, {60, 110}},  // the preferred widths
      {210, {70, 140}},  // the remaining width is divided by the flexible widths
  };
  auto group = Group<HorizontalLayoutGroup>(0, 50);
  group->SetChildForceExpandWidth(false);
  auto a = Element(group, 20, 60, 1), b = Element(group, 30, 110, 3);
  // At width 110, the space is halfway between the minimum sum 50 and the preferred sum 170, so
  // the widths are 20 + 40 / 2 = 40 and 30 + 80 / 2 = 70. At 210, the 40 beyond the preferred sum
  // are split 1 to 3, which adds 10 and 30.
  for (const Case& c : cases) {
    group->GetRectTransform()->SetSizeDelta({c.Width, 50});
    UpdateCanvases();
    EXPECT_EQ((std::vector{Place(a).Width, Place(b).Width}), c.Widths) << "in " << c.Width;
    EXPECT_EQ(Place(b).X, c.Widths[0]);
  }
}

TEST_F(LayoutTest, PlacesWithPaddingSpacingAndAlignment) {
  auto group = Group<VerticalLayoutGroup>(200, 100);
  // The order is left, right, top, bottom. This leaves an area of 170 by 80 inside the group.
  group->SetPadding({10, 20, 5, 15});
  group->SetSpacing(4);
  // With forced expansion, the children would share the free space, and the alignment would have
  // nothing left to distribute.
  group->SetChildForceExpandWidth(false);
  group->SetChildForceExpandHeight(false);
  auto a = Element(group, -1, 40, -1), b = Element(group, -1, 60, -1);
  struct Case {
    TextAnchor Alignment;
    Vector2 A, B;
  };
  // The children are 10 + 4 + 10 = 24 high together. In the middle, the first one has its top at 5
  // + (80 - 24) / 2 = 33 and its left edge at 10 + (170 - 40) / 2 = 75.
  const Case cases[] = {{TextAnchor::UpperLeft, {10, 5}, {10, 19}},
                        {TextAnchor::MiddleCenter, {75, 33}, {65, 47}},
                        {TextAnchor::LowerRight, {140, 61}, {120, 75}}};
  for (const Case& c : cases) {
    group->SetChildAlignment(c.Alignment);
    UpdateCanvases();
    EXPECT_EQ(Place(a).Position(), c.A);
    EXPECT_EQ(Place(b).Position(), c.B);
  }
  // The widest child plus the horizontal padding is 60 + 30, and the height is 24 + 20.
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(group->GetRectTransform()), 90);
  EXPECT_EQ(LayoutUtility::GetPreferredHeight(group->GetRectTransform()), 44);
}

TEST_F(LayoutTest, DoesNotChangeSizesThatItDoesNotControl) {
  auto group = Group<HorizontalLayoutGroup>(300, 50);
  // The group now places the children by their own widths 70 and 30 and ignores the preferred 500.
  // The second child starts at 70 + 100 = 170, after the first child's share of the free space.
  group->SetChildControlWidth(false);
  auto a = Element(group, 500, 500, 5), b = Element(group, 500, 500, 5);
  a->GetRectTransform()->SetSizeDelta({70, 10});
  b->GetRectTransform()->SetSizeDelta({30, 10});
  UpdateCanvases();
  EXPECT_EQ(Place(a), Rect(0, 0, 70, 50));
  EXPECT_EQ(Place(b), Rect(170, 0, 30, 50)) << "each child gets half of the remaining 200";
}

TEST_F(LayoutTest, IgnoresInactiveAndExcludedChildren) {
  auto group = Group<HorizontalLayoutGroup>(300, 50);
  group->SetChildForceExpandWidth(false);
  auto a = Element(group, 10, 10, -1), b = Element(group, 20, 20, -1), c = Element(group, 30, 30, -1);
  // A child without a layout element still takes part, with width 0. It counts in RectChildren but
  // does not move its neighbours.
  auto plain = Make<RectTransform>("plain", group);
  UpdateCanvases();
  EXPECT_EQ(Place(c).X, 30);
  a->GetGameObject()->SetActive(false);
  UpdateCanvases();
  EXPECT_EQ(Place(c).X, 20);
  b->SetIgnoreLayout(true);
  UpdateCanvases();
  EXPECT_EQ(Place(c).X, 0);
  b->SetEnabled(false);
  UpdateCanvases();
  // The three are b, c and plain, because a is inactive. After b is enabled again and a is active,
  // they are a, c and plain.
  EXPECT_EQ(group->RectChildren().size(), 3u) << "a disabled element excludes nothing";
  b->SetEnabled(true);
  plain->SetAsFirstSibling();
  a->GetGameObject()->SetActive(true);
  UpdateCanvases();
  EXPECT_EQ(group->RectChildren().size(), 3u);
  EXPECT_EQ(Place(c).X, 10);
  Object::DestroyImmediate(a->GetGameObject());
  UpdateCanvases();
  EXPECT_EQ(Place(c).X, 0);
}

TEST_F(LayoutTest, TheElementWithTheHighestPriorityIsUsed) {
  auto element = Element({}, 10, 50, -1);
  auto object = element->GetGameObject();
  auto rect = element->GetRectTransform();
  auto second = object->AddComponent<LayoutElement>();
  second->SetPreferredWidth(70);
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(rect), 70) << "the priorities are equal, so the larger value counts";
  // From here on, the values of the first element hide those of the second one, although 70 is
  // larger than 50. Disabling the first element brings the 70 back.
  element->SetLayoutPriority(2);
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(rect), 50);
  element->SetPreferredWidth(5);
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(rect), 10) << "the preferred width is at least the minimum";
  element->SetEnabled(false);
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(rect), 70);
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(nullptr), 0);
}

TEST_F(LayoutTest, NestedGroupsAndFittersGrowWithATextInOneUpdate) {
  auto list = Group<VerticalLayoutGroup>(46, 0);
  list->GetGameObject()->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  list->SetChildForceExpandHeight(false);
  auto row = Make<VerticalLayoutGroup>("row", list);
  auto text = Make<Text>("text", row);
  text->SetFontSize(10);
  text->SetContent("000 000");  // each 0 is 4.6 wide, the space 4.8
  auto below = Element(list, -1, -1, -1);
  // The text is 6 * 4.6 + 4.8 = 32.4 wide and fits into 46, so it needs one line of 12, and the
  // element below adds 10. The longer text is 51 wide and takes two lines, which gives 24 + 10 =
  // 34. The text's width must be known before its height can be, and one update has to carry the
  // new height up to the list.
  UpdateCanvases();
  EXPECT_EQ(list->GetRectTransform()->Rect().Height, 22);
  EXPECT_EQ(Place(below).Y, 12);
  text->SetContent("000 000 000");
  UpdateCanvases();
  EXPECT_EQ(list->GetRectTransform()->Rect().Height, 34);
  EXPECT_EQ(Place(below).Y, 24);
}

TEST_F(LayoutTest, AForcedRebuildTakesEffectImmediately) {
  auto group = Group<HorizontalLayoutGroup>(100, 50);
  // The elements specify no widths, so the group's forced expansion gives each half of the 100.
  auto a = Element(group, -1, -1, -1), b = Element(group, -1, -1, -1);
  LayoutRebuilder::ForceRebuildLayoutImmediate(group->GetRectTransform());
  EXPECT_EQ(Place(b), Rect(50, 0, 50, 50));
}

TEST_F(LayoutTest, GridsFillRowByRow) {
  auto grid = Group<GridLayoutGroup>(100, 100);
  grid->SetCellSize({30, 20});
  // Three columns need 3 * 30 + 2 * 5 = 100, exactly the width of the grid. The fifth cell is
  // therefore second in the second row, at 30 + 5 and 20 + 2.
  grid->SetSpacing({5, 2});
  std::vector<Ref<LayoutElement>> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(Element(grid, -1, -1, -1));
  UpdateCanvases();
  EXPECT_EQ(Place(cells[2]), Rect(70, 0, 30, 20)) << "three cells fit exactly";
  EXPECT_EQ(Place(cells[4]), Rect(35, 22, 30, 20));
  // With one fixed row, the grid no longer wraps at its width. The fifth cell starts at 4 * 35 =
  // 140, beyond what fits into 100.
  grid->SetConstraint(GridConstraint::FixedRowCount);
  grid->SetConstraintCount(1);
  UpdateCanvases();
  EXPECT_EQ(Place(cells[4]), Rect(140, 0, 30, 20));
  EXPECT_EQ(LayoutUtility::GetPreferredWidth(grid->GetRectTransform()), 170);
}

TEST_F(LayoutTest, AFitterKeepsTheRatioOfWidthToHeight) {
  auto parent = Group<VerticalLayoutGroup>(200, 100);
  // A disabled group does not place its child, so the fitter alone decides the size and the parent
  // is just a rectangle of 200 by 100.
  parent->SetEnabled(false);
  auto fitter = Make<AspectRatioFitter>("fitted", parent);
  fitter->SetAspectRatio(4);
  struct Case {
    AspectMode Mode;
    Vector2 Size;
  };
  const Case cases[] = {{AspectMode::WidthControlsHeight, {100, 25}},
                        {AspectMode::FitInParent, {200, 50}},
                        {AspectMode::EnvelopeParent, {400, 100}}};
  for (const Case& c : cases) {
    fitter->SetAspectMode(c.Mode);
    EXPECT_EQ(fitter->GetRectTransform()->Rect().Size(), c.Size);
  }
  // The fitter is still in the enveloping mode. A width of 100 would give a height of only 25, so
  // the height 100 decides and the width is 400 again. No canvas update is needed.
  parent->GetRectTransform()->SetSizeDelta({100, 100});
  EXPECT_EQ(fitter->GetRectTransform()->Rect().Size(), Vector2(400, 100));
}

namespace {

/// Lets a test destroy objects during the layout.
struct Troublemaker : LayoutElement {
  std::function<void()> Act;
  void CalculateLayoutInputHorizontal() override {
    // The action is moved out before it is called. It therefore runs once, and it stays alive in
    // the local variable even if it destroys this object.
    if (auto act = std::exchange(Act, nullptr)) act();
  }
};

}  // namespace

TEST_F(LayoutTest, TheTreeCanChangeDuringTheLayout) {
  auto group = Group<HorizontalLayoutGroup>(100, 50);
  auto first = Make<Troublemaker>("first", group);
  auto second = Make<Troublemaker>("second", group);
  auto third = Element(group, -1, -1, -1);
  first->Act = [&] { Object::DestroyImmediate(second->GetGameObject()); };
  UpdateCanvases();
  EXPECT_FALSE(second);
  EXPECT_EQ(Place(third), Rect(50, 0, 50, 50));
  // This time the action destroys the group being rebuilt, together with the element whose method
  // is running.
  first->Act = [&] { Object::DestroyImmediate(group->GetGameObject()); };
  LayoutRebuilder::ForceRebuildLayoutImmediate(group->GetRectTransform());
  EXPECT_FALSE(group);
  // A further frame must cope with whatever the layout still had pending for the destroyed group.
  runtime.Frame(0.01f);
}
