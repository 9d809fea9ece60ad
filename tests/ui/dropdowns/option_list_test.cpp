/*
 * Checks the option list models, the scrolling view that shows them and the dropdowns built on
 * both. A model reports each change through its Changed event, the view creates rows for the
 * visible part, and a dropdown opens the view in a popup and takes over the chosen option. Model
 * tests count the change events, while the others run frames and clicks before they look at rows,
 * positions and labels.
 */
#include "ui/dropdowns/entity_dropdown.h"
#include "ui/widget_world.h"

namespace {

template <class Model>
struct Watched {
  WidgetWorld World;
  // Made by World, so it has to be declared after it.
  Ref<Model> List = World.Make<Model>();
  int Changes = 0;
  Watched() {
    List->Changed.AddListener([this](IOptionList&) { ++Changes; });
  }
  // The listener holds a pointer to this object, so it is removed before the members go away.
  ~Watched() { List->Changed.RemoveAllListeners(); }
  std::string Listed() const {
    std::string text;
    // An empty slot is written as "_", which makes gaps visible in the expected text.
    for (auto& option : List->Options()) text += option ? option.ToText() : "_";
    return text;
  }
};

std::vector<std::string> Numbers(int count) {
  std::vector<std::string> texts;
  for (int i = 0; i < count; ++i) texts.push_back(std::to_string(i));
  return texts;
}

TEST(OptionList, SelectNextStopsAtTheLastOption) {
  Watched<OptionListModel> w;
  w.List->SelectNext();
  EXPECT_EQ(w.Changes, 0);
  // The selected text is not in the list, so the first step forward lands on option 0.
  w.List->AddRangeAndSelect(std::vector<std::string>{"a", "a", "b"}, "unlisted");
  std::string steps;
  for (bool forward : {true, true, true, true, false, false, false}) {
    forward ? w.List->SelectNext() : w.List->SelectPrevious();
    steps += std::to_string(w.List->IndexOf(w.List->Selected()));
  }
  // The two equal options "a" have to be told apart, or the steps would never get past the first.
  EXPECT_EQ(steps, "0122100");
  // One change for filling the list and five for the steps. The two steps against an end report
  // none.
  EXPECT_EQ(w.Changes, 1 + 5);
}

TEST(OptionList, RemoveKeepsTheSelectionAndClearResetsIt) {
  Watched<OptionListModel> w;
  w.List->AddRangeAndSelect(std::vector{1, 2}, 2);
  w.List->SetSelected(2);
  w.List->Remove(2);
  // Removing a value that is not listed does no harm in this model, while the labeled model below
  // throws.
  w.List->Remove(7);
  EXPECT_EQ(w.Listed(), "1");
  // The selection outlives its option and is dropped when the list is cleared.
  EXPECT_EQ(w.List->Selected(), Boxed(2));
  w.List->Clear();
  EXPECT_FALSE(w.List->Selected());
  EXPECT_EQ(w.Changes, 4);
}

TEST(OptionList, RemovingAnOptionKeepsTheOtherCaptions) {
  Watched<LabeledOptionListModel> w;
  w.List->AddRange(std::vector{1, 2});
  w.List->AddWithLabel(3, "three");
  w.List->AddWithLabel(4, "four");
  w.List->Remove(1);
  w.List->Remove(3);
  EXPECT_FALSE(w.List->HasLabel(2));
  // Option 4 moved from index 3 to 1 by the two removals, and its caption has to move with it.
  EXPECT_EQ(w.List->LabelOf(4), "four");
  EXPECT_EQ(w.List->LabeledCount(), 1);
  EXPECT_THROW(w.List->Remove(9), IndexError);
  EXPECT_EQ(w.Listed(), "24");
}

TEST(OptionList, AFilterAppliesUntilTheListIsCleared) {
  Watched<FilteredOptionListModel> w;
  w.List->AddRange(std::vector{1, 2, 3});
  w.List->ApplyExclusion([](const Boxed& option) { return option.As<int>() == 2; });
  w.List->Add(4);
  // Neither the excluded 2 nor the 4 added later is listed while the filter applies.
  EXPECT_EQ(w.Listed(), "13");
  w.List->Clear();
  w.List->Add(2);
  EXPECT_EQ(w.Listed(), "2");
}

TEST(OptionList, ItemsFillTheFirstFreeSlot) {
  Watched<SlotListModel> w;
  w.List->SetSlotCount(3);
  for (const char* item : {"A", "B"}) w.List->PutInFirstFree(item);
  EXPECT_EQ(w.List->FirstFreeIndex(), 2);
  w.List->PutInFirstFree(NamedOption{1, "C"});
  // All three slots are taken, so D gets a fourth.
  w.List->PutInFirstFree("D");
  // The later items move up and the free slot ends up last: "ABCD" becomes "ACD_".
  w.List->RemoveKeepSlot("B");
  w.List->ReplaceSlot("X", "Y");
  w.List->ReplaceSlot("A", "E");
  EXPECT_EQ(w.Listed(), "ECD_");
  EXPECT_EQ(w.List->FilledCount(), 3);
  // Eight calls change the list at most once each, and replacing the missing X reports nothing.
  EXPECT_EQ(w.Changes, 7);
  EXPECT_TRUE(w.List->FindByName("C"));
  // D was put in as a plain string, so it has no name to be found by.
  EXPECT_FALSE(w.List->FindByName("D"));
}

TEST(OptionListView, CreatesOnlyTheRowsThatFitTheViewport) {
  WidgetWorld world;
  auto view = world.Make({200, 300}, [](GameObject& object) { return OptionListView::Build(object); });
  auto model = view->GetComponent<OptionListModel>();
  model->AddRangeAndSelect(Numbers(100), "40");
  world.Frame();
  // Rows are 40 high, so 7.5 fit into 300. Between two rows up to nine can be partly visible.
  EXPECT_EQ(view->Rows().size(), 9u);
  // The selected option is scrolled to the top: 40 rows of 40 make 1600.
  EXPECT_EQ(PlaceOf(view).Y, 1600);
  EXPECT_EQ(TextsIn(view).front(), "40");
  EXPECT_TRUE(view->Rows()[0]->GetComponent<Animator>()->GetBool(VirtualListRow::SelectedHash));

  model->SetSelected(model->Options().back());
  // The last option cannot reach the top, so the position stops where the end of the list meets
  // the end of the viewport.
  EXPECT_EQ(PlaceOf(view).Y, 4000 - 300);
  model->Clear();
  model->AddRange(Numbers(2));
  world.Frame();
  EXPECT_THAT(TextsIn(view), ElementsAre("0", "1"));
}

TEST(OptionListView, KeepsItsScrollPositionWhenAnOptionIsAdded) {
  WidgetWorld world;
  auto view = world.Make({200, 300}, [](GameObject& object) { return OptionListView::Build(object); });
  auto model = view->GetComponent<OptionListModel>();
  model->AddRangeAndSelect(Numbers(100), "0");
  world.Frame();
  WidgetTree::RectOf(view)->SetAnchoredPosition({0, 800});
  model->Add(std::string("new"));
  world.Frame();
  EXPECT_EQ(PlaceOf(view).Y, 800);
  // A copy, since the model's own list is replaced from it in the next step.
  const std::vector<Boxed> old = model->Options();
  model->ReplaceAll(std::vector(old.begin(), old.end() - 2), old.front());
  world.Frame();
  // The first option is selected now, yet the view does not jump to it, because 99 rows still
  // reach far beyond 800.
  EXPECT_EQ(PlaceOf(view).Y, 800);

  model->Clear();
  model->AddRangeAndSelect(Numbers(3), "2");
  world.Frame();
  EXPECT_EQ(PlaceOf(view).Y, 0) << "a shorter list starts at its top";
}

TEST(Dropdown, ChoosingAnOptionClosesTheList) {
  WidgetWorld world;
  auto dropdown = world.Make({200, 30}, [](GameObject& o) { return DropdownPopup::Build<OptionDropdown>(o); });
  auto elsewhere = world.Make({50, 50}, [](GameObject& o) { return o.AddComponent<Image>(); }, {500, 0});
  auto popup = WidgetTree::RectOf(dropdown->GetTransform()->Find("Popup"));
  // Two options share a caption, so the index has to come from the clicked row and not from its
  // text.
  dropdown->Setup({"low", "high", "high"}, 0);
  EXPECT_EQ(dropdown->Label->Content(), "low");
  std::vector<bool> openWhenChosen;
  dropdown->ChosenCallback.AddListener([&](auto) { openWhenChosen.push_back(dropdown->IsOpen()); });

  world.ClickOn(dropdown);
  EXPECT_EQ(popup->GetComponent<CanvasGroup>()->Alpha, 1);
  // Three rows of 40. The long list further down is cut off at 300.
  EXPECT_EQ(popup->Rect().Height, 120);
  world.ClickOn(dropdown->GetComponentInChildren<OptionListView>()->Rows()[2]);
  EXPECT_EQ(dropdown->SelectedIndex(), 2);
  EXPECT_EQ(dropdown->Label->Content(), "high");
  // Listeners run when the popup is already closed, so they may open something else.
  EXPECT_THAT(openWhenChosen, ElementsAre(false));
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), dropdown->GetGameObject()) << "not a hidden row";

  dropdown->Setup(Numbers(50), 49);
  world.ClickOn(dropdown);
  EXPECT_EQ(popup->Rect().Height, 300);
  EXPECT_EQ(TextsIn(popup).back(), "49");
  world.ClickOn(elsewhere);
  EXPECT_FALSE(dropdown->IsOpen());
  EXPECT_THROW(dropdown->SetSelectedIndex(50), IndexError);

  world.ClickOn(dropdown);
  EXPECT_TRUE(dropdown->IsOpen());
  EventSystem::Current()->SetSelectedGameObject(elsewhere->GetGameObject());  // as with the arrow keys
  world.Frame();
  EXPECT_FALSE(dropdown->IsOpen());

  world.ClickOn(dropdown);
  // As when the player leaves the screen.
  for (bool isShown : {false, true}) dropdown->GetGameObject()->SetActive(isShown);
  // Coming back must not reopen the list, so hiding the dropdown has to close it.
  EXPECT_FALSE(dropdown->IsOpen());
}

TEST(Dropdown, TheListStaysOnTheScreen) {
  WidgetWorld world;
  const Rect screen = WidgetTree::RectOf(world.Canvas)->Rect();
  // Five rows need 200, but just 40 are left below or above the middle of the dropdown. The click
  // on the last row works if the list was placed within the screen.
  for (const float y : {screen.YMin() + 40, screen.YMax() - 40}) {
    auto dropdown =
        world.Make({200, 30}, [](GameObject& o) { return DropdownPopup::Build<OptionDropdown>(o); }, {0, y});
    dropdown->Setup(Numbers(5), 0);
    world.ClickOn(dropdown);
    world.ClickOn(dropdown->GetComponentInChildren<OptionListView>()->Rows()[4]);
    EXPECT_EQ(dropdown->Label->Content(), "4") << y;
    Object::Destroy(dropdown->GetGameObject());
  }
}

TEST(Dropdown, AnEntityDropdownHandlesEventsAndClicks) {
  WidgetWorld world({"EntityDropdownSystem"});
  auto dropdown = world.Make({200, 30}, &EntityDropdown::Build);
  IEntity& entity = *WidgetTree::EntityAround(*dropdown);
  entity.AddComponentOf<DropdownOptionList>([&](auto& list) {
    for (const char* caption : {"off", "on"}) {
      list.Entities.push_back(world.Entity("option").Share());
      // The type of list is deduced, so the compiler needs the word template to read the call
      // correctly.
      list.Entities.back()->template AddComponentOf<OptionLabel>().Caption = caption;
    }
  });
  // An index of -1 means that nothing is chosen, which leaves the label empty.
  auto& selection = entity.AddComponentOf<DropdownSelection>([](auto& chosen) { chosen.Index = -1; });
  EXPECT_EQ(dropdown->Label->Content(), "");

  world.Engine().ScheduleEvent(SelectOptionEvent(1), entity);
  // With two options 1 is the last valid index, so this event is ignored and the label stays "on".
  world.Engine().ScheduleEvent(SelectOptionEvent(2), entity);
  EXPECT_EQ(dropdown->Label->Content(), "on");
  world.ClickOn(dropdown);
  world.ClickOn(dropdown->GetComponentInChildren<OptionListView>()->Rows()[0]);
  EXPECT_EQ(selection.Index, 0);
  EXPECT_EQ(dropdown->Label->Content(), "off");
  // One from the valid event and one from the click.
  EXPECT_EQ(world.Count("OptionChosenEvent"), 2);
}

}  // namespace
