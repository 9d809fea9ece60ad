/*
 * Exercises toggles, tab buttons, selectable items and the forwarding of pointer events. Most
 * checks are about several controls that share one choice, where activating one has to release
 * another. Others compare the events sent to an entity with the clicks and drags made, so repeated
 * actions and their counts matter.
 */
#include "ui/buttons/toggles.h"

#include "extras/ui/input/drag_mover.h"
#include "ui/buttons/tab_buttons.h"
#include "ui/buttons/toggle_events.h"
#include "ui/input/pointer_events.h"
#include "ui/widget_world.h"

namespace {

TEST(Toggles, RestoreStateTurnsALabeledToggleBack) {
  WidgetWorld world;
  auto toggle = world.Make({100, 30}, [](GameObject& object) { return LabeledToggle::Build(object); });
  // Building the toggle may send events of its own, so the log is emptied before the click.
  world.Events.clear();
  world.ClickOn(toggle);
  toggle->RestoreState();
  // The click also logs mouse activity, which says nothing about the toggle.
  std::erase(world.Events, "MenuMouseActivityEvent");
  EXPECT_THAT(world.Events, ElementsAre("ToggleOnEvent", "ToggleOffEvent"));
}

TEST(Toggles, OnlyTheActiveToggleMarksItsEntity) {
  WidgetWorld world;
  auto group = world.Make<ToggleGroup>([&](auto&, GameObject& object) {
    for (const char* name : {"a", "b"}) {
      Ui::Child(object, name, [&](GameObject& child) {
        auto relay = child.AddComponent<ToggleRelay>();
        // The relay gets its entity before the toggle is wired to it, since Apply passes the
        // toggle's value on to that entity.
        relay->Model = world.Entity(name).Share();
        child.AddComponent<Toggle>()->OnValueChanged.Wire(relay, &ToggleRelay::Apply);
      });
    }
  });
  auto relays = group->GetComponentsInChildren<ToggleRelay>();
  // Switching on b must switch off a, and that change has to reach the entity of a as well.
  for (auto& relay : relays) relay->Toggle()->SetIsOn(true);
  EXPECT_FALSE(relays[0]->Model->HasComponentOf<ToggleOnComponent>());
  EXPECT_TRUE(relays[1]->Model->HasComponentOf<ToggleOnComponent>());
}

TEST(Toggles, OnlyOneToggleOfAGroupIsOn) {
  WidgetWorld world;
  auto group = world.Make<EntityToggleGroup>();
  std::vector<Ref<EntityToggle>> toggles;
  for (int i = 0; i < 3; ++i) {
    toggles.push_back(world.Make<EntityToggle>([&](auto& made, GameObject& object) {
      made.Indicator = Ui::Hidden(object, "Indicator");
      made.Entity = world.Entity("choice").Share();
    }));
    group->Register(toggles.back());
  }
  toggles[0]->TurnOn();
  toggles[0]->RaiseClicked({});
  // Toggle 1 is turned on twice in a row. Three on-events for four calls of TurnOn show that a
  // repeated call is not reported again.
  for (int i : {1, 1, 2}) toggles[i]->TurnOn();
  for (int i = 0; i < 3; ++i) EXPECT_EQ(IsShown(toggles[i]->Indicator), i != 1);
  EXPECT_EQ(world.Count("EntityToggleOnEvent"), 3);
  EXPECT_EQ(world.Count("EntityToggleOffEvent"), 1);
}

TEST(Toggles, TheSelectedTabCannotBeClicked) {
  WidgetWorld world;
  auto bar = world.Make<Image>([](auto&, GameObject& object) {
    // A child that is no tab stands among the tabs, so selecting one has to cope with such
    // siblings.
    Ui::Child(object, "Separator");
    for (const char* name : {"a", "b"}) {
      auto tab = Ui::AddButton(object, name)->GetGameObject();
      tab->AddComponent<TintedTabButton>()->Indicator = Ui::Hidden(*tab, "Indicator");
    }
  });
  auto tabs = bar->GetComponentsInChildren<TintedTabButton>();
  for (auto& tab : tabs) tab->Select();
  for (int i : {0, 1}) {
    // After both were selected in turn, b is the open tab and cannot be clicked, while a can be
    // chosen again.
    EXPECT_EQ(TabButton::SelectableOf(*tabs[i])->Interactable(), i == 0);
    EXPECT_EQ(IsShown(tabs[i]->Indicator), i == 1);
    EXPECT_EQ(tabs[i]->GetComponent<Image>()->Color(), i == 1 ? Color::White : Color::Gray);
  }
}

TEST(Toggles, SelectingAnItemAgainDeselectsIt) {
  WidgetWorld world;
  auto make = [&] {
    return world.Make<SelectableItem>([](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  };
  auto a = make(), b = make();
  auto flags = [&] {
    return std::pair(a->GetComponent<Animator>()->GetBool("Selected"),
                     b->GetComponent<Animator>()->GetBool("Selected"));
  };
  a->Select();
  b->Select();
  EXPECT_EQ(flags(), std::pair(false, true));
  b->Select();
  EXPECT_EQ(flags(), std::pair(false, false));
  // The current item is shared by all items through the class, so deselecting has to empty it too,
  // not just clear the flag in the Animator.
  EXPECT_FALSE(*SelectableItem::Current);
}

TEST(UiEventForwarder, SendsPointerEventsToItsEntity) {
  WidgetWorld world;
  auto area = world.Make<UiEventForwarder>([](auto&, GameObject& object) {
    object.AddComponent<Image>();
    // Two components on one object both want the drag. The events and the final place show that
    // neither takes it from the other.
    object.AddComponent<DragMover>();
    Ui::OwnEntity(object);
  });
  auto goal = world.Make({10, 10}, [](GameObject& object) { return object.AddComponent<Image>(); }, {300, 0});
  world.ClickOn(area);
  Scroll(1);
  world.Frame();
  Drag(area, goal);
  world.Frames(6);
  for (auto name : {"PointerClickEvent", "PointerScrollEvent", "PointerBeginDragEvent", "PointerEndDragEvent"}) {
    EXPECT_EQ(world.Count(name), 1) << name;
  }
  // The number of drag events depends on how many frames the movement takes, so just a minimum is
  // fixed.
  EXPECT_GE(world.Count("PointerDragEvent"), 1);
  EXPECT_EQ(PlaceOf(area), Vector2(300, 0));
}

}  // namespace
