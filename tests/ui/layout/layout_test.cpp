/*
 * Checks the sizes, positions and visibility that the layout helpers produce. The SizeSolver tests
 * run the solver alone on plain limits, while the others build small widget trees in a world of
 * their own, change a property and read rectangles or visible children back. Where a result
 * depends on a layout pass or a slide, a frame runs between the change and the check.
 */
#include "extras/ui/building/raycast_wrap_tool.h"
#include "extras/ui/layout/label_pair_layout.h"
#include "extras/ui/layout/screen_fitting.h"
#include "extras/ui/layout/spaced_layout.h"
#include "ui/layout/rect_followers.h"
#include "ui/layout/sideways_slide.h"
#include "ui/layout/visibility.h"
#include "ui/lists/auto_scroll.h"
#include "ui/widget_world.h"

namespace {

using Limits = std::vector<LayoutSizeSolver::Entry>;  // weight, minimum, maximum

// Returns the sizes in input order. Reset gets the number of entries first, then they are added,
// and only then can Solve share out the length.
std::vector<float> Solve(const Limits& limits, float length) {
  LayoutSizeSolver solver;
  solver.Reset(static_cast<int>(limits.size()));
  for (auto& each : limits) solver.Add(each.Weight, each.Min, each.Max);
  solver.Solve(length);
  std::vector<float> sizes;
  for (auto& entry : solver.Entries) sizes.push_back(entry.Size);
  return sizes;
}

TEST(SizeSolver, SharesSpaceByWeightWithinTheLimits) {
  EXPECT_THAT(Solve({{1}, {1}, {2}}, 400), ElementsAre(100, 100, 200));
  // Equal shares would be 150 each; the first stops at 50 and the 100 it gives up goes to the
  // second.
  EXPECT_THAT(Solve({{1, 0, 50}, {1}}, 300), ElementsAre(50, 250));
  // The minimum of 200 and the fixed 40 leave 300 - 240 = 60 for the middle entry.
  EXPECT_THAT(Solve({{1, 200}, {1}, {0, 40, 40}}, 300), ElementsAre(200, 60, 40));
  // Both entries reach their maximum, so 180 of the 300 stays unused.
  EXPECT_THAT(Solve({{1, 0, 50}, {3, 0, 70}}, 300), ElementsAre(50, 70));
  // Minimums win over the length: 80 + 90 = 170 is more than 100, and the row overflows.
  EXPECT_THAT(Solve({{1, 80}, {1, 90}}, 100), ElementsAre(80, 90));
  EXPECT_THAT(Solve({{0, 250, 250}, {1, 20, 60}}, 250), ElementsAre(250, 20)) << "no space is left";
}

TEST(SizeSolver, ALongRowDoesNotCollapse) {
  Limits limits(26, {1, 10});
  limits[0].Max = 50;
  auto sizes = Solve(limits, 2600);
  // An equal share is 2600 / 26 = 100. The first entry is held at 50, and the last is expected to
  // keep its 100.
  EXPECT_EQ(sizes.front(), 50);
  EXPECT_EQ(sizes.back(), 100);
}

TEST(SpacedLayout, AlignsFixedPartsAndStretchesFlexibleParts) {
  WidgetWorld world;
  std::vector<Ref<SizeLimitElement>> parts;
  auto row = world.Make<HorizontalSpacedLayoutGroup>([&](auto& group, GameObject& object) {
    group.SetSpacing(10);
    group.SetChildAlignment(TextAnchor::UpperRight);
    for (int i = 0; i < 2; ++i) {
      parts.push_back(Ui::Add<SizeLimitElement>(object, "Part"));
      parts[i]->SetMinWidth(50);
      parts[i]->SetMinHeight(20);
    }
    parts[1]->SetFlexibleHeight(1);
    parts[1]->SetMaxHeight(70);
  });
  auto rects = [&] {
    world.Frame();
    std::vector<float> numbers;
    for (auto& part : parts) {
      auto rect = part->GetRectTransform();
      numbers.insert(numbers.end(), {rect->OffsetMin().X, rect->Rect().Width, rect->Rect().Height});
    }
    return numbers;
  };
  // The parts sit at the right of a row 400 wide: the second starts at 400 - 50 = 350 and the
  // first at 350 - 10 - 50 = 290. The flexible height grows up to its maximum of 70.
  EXPECT_THAT(rects(), ElementsAre(290, 50, 20, 350, 50, 70));
  EXPECT_EQ(row->MinWidth(), 110);
  parts[0]->SetFlexibleWidth(1);
  // The first part takes all the free width, 400 - 10 - 50 = 340.
  EXPECT_THAT(rects(), ElementsAre(0, 340, 20, 350, 50, 70));
  parts[0]->SetMaxWidth(40);  // below the minimum width, so the part cannot grow
  EXPECT_THAT(rects(), ElementsAre(290, 50, 20, 350, 50, 70));
}

TEST(LayoutMirror, CopiesOnlyTheEnabledSizes) {
  WidgetWorld world;
  auto source = world.Make<LayoutElement>([](auto& made, auto&) { made.SetMinWidth(80), made.SetPreferredWidth(30); });
  auto mirror = world.Make<LayoutMirror>([](auto& made, auto&) { made.CopyPreferredWidth = true; });
  EXPECT_EQ(mirror->PreferredWidth(), -1);
  mirror->SetSource(source->GetRectTransform());
  // The mirror reports 80 and not 30, because the source's minimum is larger than its preferred
  // width.
  EXPECT_EQ(mirror->PreferredWidth(), 80);
  EXPECT_EQ(mirror->MinWidth(), -1);
}

TEST(LabelPairLayout, CentresTwoLabelsTogether) {
  WidgetWorld world;
  auto pair = world.Make({400, 40}, [](GameObject& object) {
    auto label = Ui::Label(object, "Label"), other = Ui::Label(object, "Other");
    Ui::Place(*label->GetGameObject(), {0.5f, 0.5f}, {}, {100, 20});
    Ui::Place(*other->GetGameObject(), {0.5f, 0.5f}, {}, {60, 20});
    label->SetContent("a");
    other->SetContent("b");
    other->GetGameObject()->AddComponent<CompanionLabel>();
    auto made = label->GetGameObject()->AddComponent<LabelPairLayout>();
    made->Label = label;
    return made;
  });
  // Widths of 100 and 60 with a gap of 24 make 184, which spans -92 to 92. The centres are then
  // -92 + 50 = -42 and 92 - 30 = 62.
  EXPECT_EQ(PlaceOf(pair).X, -42);
  EXPECT_EQ(PlaceOf(pair->Companion).X, 62);
  pair->Clear();
  world.Frame();
  EXPECT_EQ(PlaceOf(pair->Companion).X, 0);
}

TEST(LayoutSpacingBySize, AddsSpacingOnlyOnTallScreens) {
  for (auto [width, height, spacing] : {std::tuple(1922, 1081, 384), std::tuple(2560, 1080, 0)}) {
    WidgetWorld world;
    Resize(width, height);
    world.Frame();
    auto group = world.Make<HorizontalLayoutGroup>([](auto&, GameObject& o) { o.AddComponent<LayoutSpacingBySize>(); });
    EXPECT_EQ(group->Spacing(), spacing);
  }
}

TEST(CursorVisibility, ASecondSlideStartsAtTheCurrentPosition) {
  WidgetWorld world;
  auto mover = world.Make<CursorVisibility>();
  mover->StartTimer(100);
  world.Frame(0.1f);
  mover->StartTimer(0);
  world.Frame(0.1f);
  // A slide is halfway after 0.1 seconds: the first reached 50, and the second, starting there, is
  // at 25 on its way to 0. A start at 100 would give 50 here.
  EXPECT_FLOAT_EQ(mover->GetTransform()->LocalPosition().X, 25);
  world.Frame(0.11f);
  EXPECT_EQ(mover->X, 0);
}

TEST(ScrollIntoViewOnSelect, SelectingAnItemScrollsItsLowerEdgeIntoView) {
  WidgetWorld world;
  auto item = world.Make({100, 200}, [](GameObject& view) {
    auto content = view.Child("Content");
    auto made = content->Child("Item")->AddComponent<ScrollIntoViewOnSelect>();
    made->Viewport = view.GetComponent<RectTransform>();
    made->Content = Ui::Place(*content, {0, 1}, {}, {100, 230});
    Ui::Place(*made->GetGameObject(), {0, 1}, {0, -180}, {100, 90});
    made->GetGameObject()->AddComponent<Animator>();
    return made;
  });
  for (bool selected : {true, false}) {
    item->GetComponent<Animator>()->SetBool("Selected", selected);
    world.Frames(2);
    // The item's lower edge lies at 180 + 90 = 270, so a view of 200 must scroll by 70. The
    // content alone allows only 230 - 200 = 30, and the position falls back to that once the item
    // is not selected.
    EXPECT_EQ(PlaceOf(item->Content).Y, selected ? 70 : 30);
  }
}

TEST(Visibility, TheSwitcherAndTheGroupKeepTheHeaderVisible) {
  WidgetWorld world;
  auto group = world.Make<CollapsibleGroup>([](auto& made, GameObject& object) {
    made.Header = made.Arrow = Ui::Child(object, "header")->GetTransform();
    for (const char* name : {"a", "b"}) Ui::Child(object, name);
    object.AddComponent<ChildSwitcher>()->Keep = {made.Header};
  });
  auto shown = [&] {
    std::string names;
    for (auto& child : group->GetTransform()->Children()) names += IsShown(child) ? child->Name() : "";
    return names;
  };
  group->GetComponent<ChildSwitcher>()->HideAllExcept("b");
  EXPECT_EQ(shown(), "headerb");
  group->Toggle();
  EXPECT_EQ(shown(), "header");
  group->Toggle();
  // Opening the group shows all its children, including the one that the switcher had hidden.
  EXPECT_EQ(shown(), "headerab");
  EXPECT_EQ(group->Arrow->LocalScale().Y, -0.25f);
}

TEST(Visibility, AWrappedControlKeepsItsPlace) {
  WidgetWorld world;
  Ref<Button> button;
  auto tool = world.Make<UiRaycastWrapTool>([&](auto&, GameObject& object) {
    button = Ui::AddButton(object, "Button");
    Ui::Place(*button->GetGameObject(), {0, 1}, {40, -20}, {60, 30});
  });
  // World corners are compared because wrapping can change the parent that local positions refer
  // to.
  auto corners = button->GetRectTransform()->GetWorldCorners();
  tool->Run();
  EXPECT_EQ(button->GetRectTransform()->GetWorldCorners(), corners);
  EXPECT_FALSE(button->Interactable() || button->GetComponent<Image>()->RaycastTarget);
  // The parent receives the raycasts that the button's own image no longer takes.
  EXPECT_TRUE(button->GetTransform()->Parent()->GetComponent<Image>()->RaycastTarget);
}

}  // namespace
