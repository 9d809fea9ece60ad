/*
 * Checks a view that pages through the entries of a reward track, with a status line, a level
 * caption, item lists and a countdown. SetUp creates the texts, four entries and the user's
 * progress first and builds the view last, so it starts on the user's current entry. The tests
 * then change components, send events or use the tab strip, and read the texts again. Some changes
 * are made while the view is inactive, and it must pick them up when it is activated.
 */
#include "menus/rewards/reward_track.h"

#include "menus/items/item_text_format.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "ui/buttons/tab_buttons.h"
#include "ui/lists/entry_value_event.h"
#include "ui/widget_world.h"

namespace {

struct CountdownList : testing::Test {
  WidgetWorld World{{"CountdownListSystem"}};
  IEntity& User = World.Entity("user");
  std::vector<IEntity*> Entries{4};
  Ref<CountdownListView> View;

  IEntity& Named(const std::string& name) {
    IEntity& entity = World.Entity(name);
    entity.AddComponentOf<ItemTextComponent>([&](auto& text) { text.Name = name, text.Description = name + "'s"; });
    entity.AddComponentOf<ItemIconComponent>();
    return entity;
  }

  void SetUp() override {
    for (auto [key, text] : {std::pair("points", "{0} points"),
                             {"place", "place {0}"},
                             {"next", "{0} of {1} to {2}"},
                             {"remaining", "{0} more"},
                             {"league", "league"},
                             {"days", "d"},
                             {"hours", "h"},
                             {"minutes", "m"},
                             {"seconds", "s"},
                             {"level", "level {0}"},
                             {"beginner", "*"}}) {
      World.SetText(std::string("track.") + key, text);
    }
    World.Make<ItemTextFormat>();
    const EntityId reward = Named("coin").Id();
    // Entries are created out of order, so tabs in creation order would fail the tests. Index,
    // Order and letter agree: Entries[2] is C with a threshold of 200.
    for (int order : {2, 0, 3, 1}) {
      Entries[order] = &Named(std::string(1, static_cast<char>('A' + order)));
      auto& entry = Entries[order]->AddComponentOf<TrackEntryComponent>();
      entry.Order = order, entry.Threshold = 100 * order, entry.RewardId = reward;
    }
    // The second of the three sub-entries is empty, which gives the tests a case with nothing to
    // list.
    Entries[1]->AddComponentOf<TrackSubEntriesComponent>().SubEntries = {{{reward, 5}}, {}, {{reward, 1}, {reward, 2}}};
    Entries[2]->AddComponentOf<TrackSubEntriesComponent>().SubEntries = {{{reward, 7}}};
    User.AddComponentOf<TrackProgressComponent>(
        [&](auto& at) { at.CurrentEntry = Entries[1]->Id(), at.Progress = 189.8, at.Level = 7; });
    View = World.Make({800, 800}, [](GameObject& object) {
      Ui::OwnEntity(object);
      return CountdownListView::Build(object);
    });
  }
};

TEST_F(CountdownList, StatusShowsMissingPointsForEachEntry) {
  auto strip = View->Strip();
  EXPECT_EQ(View->StatusText->Content(), "<b>189 of 200</b> to C's league");
  EXPECT_EQ(View->LevelCaption->Content(), "level 7*");
  World.ClickOn(strip->NextButton);
  EXPECT_EQ(View->StatusText->Content(), "<b>11</b> more");
  EXPECT_EQ(View->CurrentMarker->Color(), Color::Clear);
  World.Run(10);
  EXPECT_NEAR(PlaceOf(strip->Container).X, -800, 0.1f);

  EntryValueEvent raised;
  // Value replaces the threshold of C in the status: 250 - 189 = 61.
  raised.Counter = 4, raised.Value = 250;
  World.Engine().ScheduleEvent(raised, *Entries[2]);
  EXPECT_EQ(View->StatusText->Content(), "<b>61</b> more");
  // Tabs are numbered from 1, so this is A. Its threshold of 0 is already passed, which leaves no
  // status, and there is no tab before it.
  strip->SelectTab(1);
  EXPECT_EQ(View->StatusText->Content(), "");
  EXPECT_FALSE(IsShown(strip->PreviousButton));

  // Writing to the component is followed by an event, which tells the open view to move to the new
  // current entry, D. As the last entry it has no next threshold, so points and place are shown
  // instead.
  User.GetComponentOf<TrackProgressComponent>().CurrentEntry = Entries[3]->Id();
  World.Engine().ScheduleEventOfType<LevelChangedEvent>(User);
  EXPECT_EQ(std::pair(strip->SelectedTab, strip->TabCount()), std::pair(4, 4));
  EXPECT_EQ(View->StatusText->Content(), "<b>189</b> points\nplace <b>4</b>");
  EXPECT_EQ(View->LevelCaption->Content(), "level 7");
  EXPECT_FALSE(IsShown(strip->NextButton));
}

TEST_F(CountdownList, ViewShowsAPlaceThatArrivedWhileItWasClosed) {
  View->GetGameObject()->SetActive(false);
  User.GetComponentOf<TrackProgressComponent>().CurrentEntry = Entries[3]->Id();
  EntryValueEvent place;
  place.Counter = 4;
  // The event arrives while the view is inactive, yet the place has to be there once it opens.
  World.Engine().ScheduleEvent(place, *Entries[3]);
  View->GetGameObject()->SetActive(true);
  EXPECT_EQ(View->StatusText->Content(), "<b>189</b> points\nplace <b>4</b>");
}

TEST_F(CountdownList, ViewListsItemsOfSelectedSubEntry) {
  auto toggles = View->GetComponentsInChildren<TabButton>();
  EXPECT_THAT(TextsIn(View->SubItemList), ElementsAre("coin x 5\ncoin's"));
  // The toggles stand in reverse order: toggles[2] belongs to the first sub-entry, toggles[0] to
  // the third. This click picks the empty second one, so the panel disappears.
  World.ClickOn(toggles[1]);
  EXPECT_FALSE(IsShown(View->SubItemsPanel));
  World.ClickOn(toggles[0]);
  // A count of 1 is left out of the text; a count of 2 is written as x 2.
  EXPECT_THAT(TextsIn(View->SubItemList), ElementsAre("coin\ncoin's", "coin x 2\ncoin's"));
  View->Strip()->SelectNext();
  EXPECT_THAT(TextsIn(View->SubItemList), ElementsAre("coin x 7\ncoin's"));
  EXPECT_TRUE(IsShown(toggles[2]->Indicator));
  // C has a single sub-entry, so there is nothing to choose between.
  EXPECT_FALSE(IsShown(View->SubEntrySelector));
}

TEST_F(CountdownList, TabsFollowRemovedAndAddedEntries) {
  for (IEntity* entry : Entries) entry->RemoveComponentOf<TrackEntryComponent>();
  // With no tabs left, both calls must do nothing rather than reach for an entry.
  View->Strip()->SelectNext();
  View->SelectSubEntry(1);
  EXPECT_EQ(View->Strip()->TabCount(), 0);
  EXPECT_TRUE(TextsIn(View->ItemList).empty());
  // The entry comes back without a name or an icon, and the status must still be worked out from
  // its threshold.
  Entries[2]->RemoveComponentOf<ItemTextComponent>();
  Entries[2]->RemoveComponentOf<ItemIconComponent>();
  Entries[2]->AddComponentOf<TrackEntryComponent>([](auto& entry) { entry.Threshold = 200; });
  EXPECT_EQ(View->Strip()->TabCount(), 1);
  EXPECT_EQ(View->StatusText->Content(), "<b>11</b> more");
}

TEST_F(CountdownList, ViewIsEmptyWithoutTrackProgress) {
  View->GetGameObject()->SetActive(false);
  User.RemoveComponentOf<TrackProgressComponent>();
  View->GetGameObject()->SetActive(true);
  // The four entries still exist; without the user's progress none of them gets a tab.
  EXPECT_EQ(View->Strip()->TabCount(), 0);
  EXPECT_EQ(View->StatusText->Content() + View->LevelCaption->Content(), "");
  EXPECT_THAT(TextsIn(View->ItemList), ElementsAre());
}

TEST_F(CountdownList, CountdownRunsWhileViewIsVisible) {
  // The extra half second keeps the value away from a whole second: 60.5 reads 1m0s, and two
  // seconds later 58.5 reads 0m58s.
  World.Entity("season").AddComponentOf<TrackEndComponent>([](auto& end) { end.End = GameTime::Now() + 60.5f; });
  EXPECT_EQ(View->CountdownText->Content(), "1m0s");
  World.Run(2);
  EXPECT_EQ(View->CountdownText->Content(), "0m58s");
}

TEST_F(CountdownList, RemainingTimeHasTwoLargestUnits) {
  // 90061 seconds are one day, one hour, one minute and one second, of which only days and hours
  // are shown. Below a minute the minutes stay as 0m, and a time in the past counts as zero.
  for (auto [left, text] : {std::pair(90061, "1d1h"), {7200, "2h0m"}, {3599, "59m59s"}, {59, "0m59s"}, {-5, "0m0s"}}) {
    EXPECT_EQ(View->RemainingText(GameTime::Now() + (left + 0.5f)), text);
  }
}

}  // namespace
