/*
 * Scrolls, selects and removes rows in several kinds of list and checks offsets against row sizes.
 * The virtual list announces which rows it needs, RowFillSystem gives the new ones content and an
 * entity, and the tests reach those through ItemAt. NumberList fills its cells by overriding
 * ShowCell instead, while the plain scroll view and the culler work on children that already
 * exist. Slides take time, so frames run before a final offset is read.
 */
#include "extras/ui/lists/scroll_culler.h"
#include "ui/building/ui_ext.h"
#include "ui/lists/recycling_list.h"
#include "ui/lists/selection_events.h"
#include "ui/lists/virtual_list.h"
#include "ui/widget_world.h"

namespace {

/// Gives each new row an entity, as a screen does.
struct RowFillSystem : EntityLookup {
  struct ListNode : Node {
    Has<VirtualListView> List;
  };
  // Static because the engine creates the system and the tests hold no reference to it; the
  // constructor empties it for each new world.
  static inline std::vector<std::string> Ranges;

  RowFillSystem() {
    Ranges.clear();
    On<&RowFillSystem::Fill>();
  }
  void Fill(ListRowsChangedEvent& event, ListNode& node) {
    Ranges.push_back(FormatText("{0}+{1}", event.Range.Start, event.Range.Count));
    for (int i = event.Range.Start; i <= event.Range.Last(); ++i) {
      // Rows that were already in the previous range keep their content and entity.
      if (event.PreviousRange.Contains(i)) continue;
      auto content = GameObject::Create("Content", [](GameObject& object) { Ui::Fill(object); });
      content->AddComponent<EntityBehaviour>()->AttachEntity(CreateEntity(std::to_string(i)));
      node.List->SetRowContent(i, content->GetTransform());
    }
  }
};

struct VirtualList : testing::Test {
  // The world must be declared above the list that is made in it, and it registers the system
  // before that list exists.
  WidgetWorld World{{}, [](IEngineService& engine) { engine.RegisterSystem<RowFillSystem>(); }};
  Ref<VirtualListView> List = World.Make({450, 100}, [](GameObject& object) {
    auto list = VirtualListView::Build(object);
    list->Spacing = 10;
    return list;
  });
  void SetUp() override {
    List->SetItemCount(20);
    World.Frames(2);
  }
  IEntity& ItemAt(int index) { return *List->RowContentAt(index)->GetComponent<EntityBehaviour>()->Entity; }
};

TEST_F(VirtualList, TheWheelMovesByOneRowAndAClickSelects) {
  EXPECT_EQ(List->RowLength, 105);
  EXPECT_TRUE(List->AtStart);
  MoveTo(List);
  Scroll(-1);
  World.Run(0.3f);
  // One step is a row of 105 plus the spacing of 10.
  EXPECT_EQ(List->Offset, 115);
  // At offset 0 the view of 450 reaches the rows at 0, 115, 230 and 345. During the slide the row
  // at 460 comes in before row 0 has left, which makes five.
  EXPECT_THAT(RowFillSystem::Ranges, ElementsAre("0+4", "0+5", "1+4"));
  EXPECT_FALSE(List->AtStart);
  // Row 1 is now at the list's left edge: the screen centre minus half the list plus half a row.
  EXPECT_EQ(ScreenPointOf(List->RowAt(1)).X, 960 - 225 + 52.5f);

  World.ClickOn(List->RowAt(3));
  World.ClickOn(List->RowAt(2));
  EXPECT_EQ(List->SelectedIndex, 2);
  EXPECT_EQ(ItemAt(2).Name(), "2");
  EXPECT_TRUE(ItemAt(2).HasComponentOf<ListSelectedComponent>());
  EXPECT_FALSE(ItemAt(3).HasComponentOf<ListSelectedComponent>());
}

TEST_F(VirtualList, ADragSnapsInItsDirectionAndStopsAtTheEnd) {
  struct Case {
    float Way, Offset;
  };
  // Each case starts where the last one ended. A drag to 130 goes on to 230 although 115 is
  // nearer, and 20 back from there goes down to 115. The end is 20 * 115 - 10 - 450 = 1840,
  // exactly 16 steps.
  for (Case each : {Case{-130, 230}, Case{20, 115}, Case{-9000, 1840}, Case{9000, 0}}) {
    PointerEventData drag;
    drag.Delta = {each.Way, 0};
    List->OnBeginDrag(&drag);
    List->OnDrag(&drag);
    List->OnEndDrag(&drag);
    World.Run(0.3f);
    EXPECT_EQ(List->Offset, each.Offset);
    EXPECT_EQ(List->AtEnd, each.Offset == 1840);
    EXPECT_EQ(ItemAt(List->RealisedRange.Start).Name(), ToText(each.Offset / 115));
  }
}

TEST_F(VirtualList, ArrowKeysStillWorkAfterTheListWasHidden) {
  for (int i = 0; i < 4; ++i) World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(List->SelectedIndex, 4);
  auto field = World.Make({100, 30}, [](GameObject& object) { return Ui::MakeInput(object); }, {0, 200});
  World.ClickOn(field);
  World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(List->SelectedIndex, 4) << "the key moves the caret";
  Object::Destroy(field->GetGameObject());
  World.Frame();

  // Makes a slide practically endless, so one started by the next key presses is still unfinished
  // when the list is hidden.
  List->SecondsPerRow = 1e9f;
  World.Run(0.3f);
  for (int i = 0; i < 2; ++i) World.TapKey(KeyCode::RightArrow);

  UiExt::SetActive(List, false);
  UiExt::SetActive(List, true);
  List->SetItemCount(3);
  EXPECT_EQ(List->GetTransform()->ChildCount(), 3);
  World.TapKey(KeyCode::RightArrow);
  // The selection has started over at the first item, so one key press leads to the second.
  EXPECT_EQ(List->SelectedEntity->Name(), "1");
}

TEST_F(VirtualList, UsesOnlyTheArrowKeysOfItsDirection) {
  const auto selected = [] { return EventSystem::Current()->CurrentSelectedGameObject(); };
  const auto add = [&](Vector2 place, Vector2 size) {
    return World.Make(size, [](GameObject& object) { return Ui::AddButton(object, "Button"); }, place);
  };
  const Ref<Button> beside = add({400, 0}, {100, 30}), below = add({0, -200}, {100, 30});
  World.ClickOn(List->RowAt(1));
  for (int i = 0; i < 4; ++i) World.TapKey(KeyCode::RightArrow);
  World.Run(0.5f);
  // Four presses lead from row 1 to row 5 and do not jump to the button beside the list.
  EXPECT_EQ(List->SelectedIndex, 5);
  EXPECT_EQ(selected(), List->RowAt(5)->GetGameObject());
  World.TapKey(KeyCode::DownArrow);
  EXPECT_EQ(selected(), below->GetGameObject());
  World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(List->SelectedIndex, 5) << "another control has the focus";

  // With the focus cleared, the window made next is what has to stop the key.
  EventSystem::Current()->SetSelectedGameObject(nullptr);
  World.Make({600, 300}, [](GameObject& window) { return window.AddComponent<Image>(); });
  World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(List->SelectedIndex, 5) << "a window covers the list";
}

TEST(ScrollView, TheWheelScrollsByOneEntryUpToTheEnd) {
  WidgetWorld world;
  const auto view = world.Make({200, 300}, &WidgetTree::BuildScrollView);
  view->Content->SetSizeDelta({0, 1000});
  Ui::Place(*Ui::Child(*view->Content->GetGameObject(), "Entry"), {0.5f, 1}, {}, {200, 120});
  MoveTo(view);
  Scroll(-1);
  world.Frame();
  EXPECT_EQ(PlaceOf(view->Content).Y, 120);
  for (float height : {1000.0f, 250.0f}) {  // the second one fits into the view
    view->Content->SetSizeDelta({0, height});
    view->Content->SetAnchoredPosition({});
    // Eight notches of 120 would give 960, but the limit is 1000 - 300 = 700 for the tall content
    // and 0 for the short one.
    for (int notch = 0; notch < 8; ++notch) {
      Scroll(-1);
      world.Frame();
      EXPECT_LE(PlaceOf(view->Content).Y, std::max(height - 300, 0.0f));
    }
  }
}

// Names each cell after its item and not its index, so a shift after a removal becomes visible.
class NumberList : public RecyclingScrollList {
 public:
  FIELDS(RecyclingScrollList)
  std::vector<int> Items{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
  int ItemCount() const override { return static_cast<int>(Items.size()); }
  void ShowCell(int index) override {
    // For an index that gets no cell there is nothing to name.
    if (auto cell = AcquireCell(index)) cell->SetName(std::to_string(Items[index]));
  }
};

TEST(RecyclingList, RemovingAnItemMovesTheFollowingCellsUp) {
  WidgetWorld world;
  auto list = world.Make({200, 300}, [](GameObject& object) {
    auto made = object.AddComponent<NumberList>();
    made->CellHeight = 90;
    made->Spacing = 10;
    made->Content = Ui::Place(*object.Child("Content"), {0.5f, 1}, {}, {200, 0});
    made->Content->SetPivot({0.5f, 1});
    made->CellPrefab = GameObject::Prefab("Cell", [](GameObject& cell) {
                         Ui::Fill(cell);
                         cell.AddComponent<CanvasGroup>();
                         cell.AddComponent<Animator>()->Controller = RecyclingCell::Clips();
                         cell.AddComponent<RecyclingCell>();
                       })->GetComponent<RecyclingCell>();
    return made;
  });
  EXPECT_EQ(list->Content->Rect().Height, 1000);
  PointerEventData wheel;
  wheel.ScrollDelta = {0, -1};
  list->OnScroll(&wheel);
  EXPECT_EQ(PlaceOf(list->Content).Y, 100) << "the wheel scrolls by one cell";
  for (int notch = 0; notch < 8; ++notch) list->OnScroll(&wheel);
  // Nine notches would give 900, but scrolling stops at 1000 - 300 = 700.
  EXPECT_EQ(PlaceOf(list->Content).Y, 700) << "the last cell is at the lower edge";
  for (float y : {100.0f, 250.0f}) {
    list->Content->SetAnchoredPosition({0, y});
    world.Frame();
  }
  // At 250 the view covers 250 to 550 and so touches cells 2 to 5; the list holds one cell more
  // than it shows.
  EXPECT_THAT(list->ShownIndices, ElementsAre(2, 3, 4, 5));
  EXPECT_EQ(list->Cells.size(), 5u);

  auto leaving = list->FindCell(3), follower = list->FindCell(4);
  list->Items.erase(list->Items.begin() + 3);
  // The item is erased first, because ItemCount and ShowCell read Items; ReleaseCell gets the
  // index it had before.
  list->ReleaseCell(3, false);
  world.Run(0.1f);
  // The follower still stands at its old place for index 4, while index 5 already shows the item
  // that moved up.
  EXPECT_EQ(PlaceOf(follower).Y, -400);
  EXPECT_EQ(list->FindCell(5)->Name(), "6");
  world.Run(0.5f);
  EXPECT_FALSE(leaving);
  EXPECT_NEAR(PlaceOf(follower).Y, -300, 0.1f);

  list->Items.erase(list->Items.begin());  // this item is not visible
  list->ReleaseCell(0, false);
  for (float y : {250.0f, 450.0f}) {
    list->Content->SetAnchoredPosition({0, y});
    world.Frame();
  }
  // Items now holds 1, 2, 4, 5, 6, 7, 8, 9, so the cells 4 to 7 must be named 6 to 9.
  for (int index = 4; index < 8; ++index) {
    EXPECT_EQ(list->FindCell(index)->Name(), std::to_string(list->Items[index]));
    EXPECT_EQ(PlaceOf(list->FindCell(index)).Y, -100 * index);
  }
}

TEST(ScrollContentCuller, SpacersReplaceTheHiddenLines) {
  WidgetWorld world;
  auto culler = world.Make({200, 250}, [](GameObject& object) {
    auto content = WidgetTree::BuildScrollView(object)->Content->GetGameObject();
    content->AddComponent<VerticalLayoutGroup>()->SetSpacing(10);
    content->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::MinSize);
    for (int i = 0; i < 10; ++i) content->Child("Line")->AddComponent<LayoutElement>()->SetMinHeight(100);
    return object.AddComponent<ScrollContentCuller>();
  });
  auto content = culler->ScrollRect->Content;
  auto shownAt = [&](float y) {
    content->SetAnchoredPosition({0, y});
    world.Frames(3);
    // The twelve marks stand for the top spacer, ten lines and the bottom spacer.
    std::string shown;
    for (auto& child : content->Children()) shown += IsShown(child) ? 'x' : '.';
    // Ten lines of 100 and nine gaps of 10 make 1090, and the spacers must keep that height at
    // each position.
    EXPECT_EQ(content->Rect().Height, 1090);
    return shown;
  };
  EXPECT_EQ(shownAt(320), "x...xxx....x");  // the third line only touches the edge of the view
  // Three hidden lines take up 3 * 110 = 330, of which the gap after the spacer supplies 10.
  EXPECT_EQ(culler->TopSpacer->MinHeight(), 320);
  // At either end of the content no line is hidden on that side, so the spacer there is hidden
  // too.
  EXPECT_EQ(shownAt(840), "x.......xxx.");
  EXPECT_EQ(shownAt(0), ".xxx.......x");
}

}  // namespace
