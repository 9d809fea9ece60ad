/*
 * Runs the daily entry list, the reveals on the home screen, the cards and single entry views in a
 * simulated menu, and checks what the player sees. Tests create entries as entities, change their
 * components, send the events that announce a change, let time pass and then look up visible
 * objects by name. The list and the reveals belong to a host that is built before each test.
 * Entries live apart from it, so they can arrive, change or be deleted while the list is closed or
 * the host is gone.
 */
#include "menus/daily/daily_entry_views.h"

#include "content/pictures/named_sprite_switcher.h"
#include "content/pictures/sprite_by_key_image.h"
#include "menus/daily/daily_entries.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/entity_looks.h"
#include "platform/graphics/sprite.h"
#include "ui/gauges/moving_bars.h"
#include "ui/lists/entry_value_event.h"
#include "ui/menu/animated_list_view.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

class DailyEntries : public testing::Test, protected NavigationWorld {
 protected:
  DailyEntries()
      : NavigationWorld({"EntryRevealSystem", "EntryValueMirrorSystem", "EntryProgressViewSystem",
                         "EntryHighlightSystem", "EntryPairNotifySystem", "EntryCardSystem"}) {
    host = Make({1920, 1080}, &BuildDailyEntries);
  }

  template <class... Components>
  IEntity& Entry(int key, const Components&... components) {
    // The progress is previous 3, current 5 and maximum 10. The gain of 2, the value 5 and the
    // half-filled bar in the tests come from here.
    return With(Of<EntryLevelComponent>(key), Of<EntryProgressComponent>(3, 5, 10), components..., DailyEntryMarker());
  }
  void Open() { Push("DailyEntries/Open"); }
  void OpenAfterBattle() {
    // Both flags are set before Show, which bypasses the button. In this mode the list prefers the
    // alternate one of two entries with the same key.
    host->List()->Modal = host->List()->Alternate = true;
    host->List()->Show({});
    Frames(2);
  }
  std::vector<int> SlotKeys() {
    std::vector<int> keys;
    for (auto& slot : AllShown("EntrySlot")) keys.push_back(slot->GetComponent<EntrySlotView>()->Key);
    return keys;
  }
  static bool HasView(const IEntity& entry) { return entry.HasComponentOf<EntryAnimatorView>(); }

  Ref<EntryListHost> host;
};

TEST_F(DailyEntries, EntriesAreSortedByKeyAndShowTheirGain) {
  // Without entries even the button is hidden. It appears with a new mark once they arrive, and
  // opening the list clears the mark.
  EXPECT_FALSE(Shown("Open"));
  IEntity &low = Entry(3), &high = Entry(7);
  Entry(5);
  EXPECT_TRUE(Shown("Open/New"));
  Open();
  EXPECT_FALSE(Shown("Open/New"));
  host->List()->Close();
  OpenAfterBattle();
  Pass(0.5f);
  EXPECT_THAT(SlotKeys(), ElementsAre(7, 5, 3));
  EXPECT_THAT(Texts("Bar/Gained/Gain"), ElementsAre("2", "2", "2"));
  EXPECT_THAT(Texts("Bar/Value"), ElementsAre("5", "5", "5"));
  EXPECT_FLOAT_EQ(high.GetComponentOf<EntryBarView>().Bar->Value(), 0.5f);
  EXPECT_FALSE(high.HasComponentOf<EntryShownValueComponent>());

  host->List()->Close();
  // The list can also be opened by an event on the host's entity, and must then fill its slots
  // again just as it does through the button.
  Send(EntryRevealOpenListModalEvent(), EntityOf(host->GetGameObject()));
  Frames(2);
  EXPECT_THAT(SlotKeys(), ElementsAre(7, 5, 3));
  EXPECT_TRUE(HasView(low));
}

TEST_F(DailyEntries, OneOfTwoEntriesWithSameKeyIsShownAndNoneOfThree) {
  IEntity &plain = Entry(1), &alternate = Entry(1, EntryAlternateMarker());
  // Three entries with one key cannot be told apart as a plain and alternate pair, so key 2 gets
  // no slot at all.
  for (int i = 0; i < 3; ++i) Entry(2);
  // The third round checks that the mode set by OpenAfterBattle does not outlast the closing of
  // the list.
  for (bool alternateShown : {false, true, false}) {
    alternateShown ? OpenAfterBattle() : Open();
    EXPECT_THAT(SlotKeys(), ElementsAre(1));
    EXPECT_EQ(HasView(plain), !alternateShown);
    EXPECT_EQ(HasView(alternate), alternateShown);
    Menu->Back();
  }
}

TEST_F(DailyEntries, EarlierEntryTakesSlotOfReplacedEntry) {
  IEntity& earlier = Entry(1, EntryAlternateMarker());
  // The entity is held here so that the test can still ask whether it is alive after the engine
  // has deleted it.
  const auto shown = Entry(1).Share();
  Open();
  // The marker deletes the shown entry, and the other entry with key 1 moves into its slot with
  // the Replace animation. One view must remain, not two.
  Give(*shown, EntryReplacedMarker());
  Frame();
  EXPECT_FALSE(shown->IsAlive());
  EXPECT_EQ(AllShown("EntrySlot/EntryView").size(), 1u);
  EXPECT_TRUE(WasSet(earlier.GetComponentOf<EntryAnimatorView>().GetGameObject(), "Replace"));
}

TEST_F(DailyEntries, ReplacedEntryIsDeletedWhileListIsClosed) {
  IEntity& earlier = Entry(1, EntryAlternateMarker());
  const auto replaced = Entry(1).Share();
  // With the list closed there is no view to animate, so the entry is deleted at once and no frame
  // has to pass first.
  Give(*replaced, EntryReplacedMarker());
  EXPECT_FALSE(replaced->IsAlive());
  Open();
  EXPECT_TRUE(HasView(earlier));
}

TEST_F(DailyEntries, NewEntryIsMarkedInNextMenuUntilSeen) {
  IEntity& entry = Entry(1);
  // Both rounds send the same event for the same entry to a newly built host. The second expects
  // no mark because the list was opened in the first, so what was seen must outlive the host.
  for (bool isNew : {true, false}) {
    Object::DestroyImmediate(host->GetGameObject());
    Send(EntryValueEvent(), entry);  // arrives during a battle
    host = Make({1920, 1080}, &BuildDailyEntries);
    EXPECT_EQ(static_cast<bool>(Shown("Open/New")), isNew);
    Menu->GoHome();
    Pass(1.5f);
    EXPECT_TRUE(Shown("EntryReveal") && !Shown("EntryReveal/Claim"));
    Open();
    Menu->Back();
  }
}

TEST_F(DailyEntries, EntryThatArrivesWhileListIsOpenCountsAsSeen) {
  Entry(2);
  Open();
  // The entry is deleted and created again with the same key while the list is open. Neither
  // arrival may leave a new mark behind once the list closes.
  IEntity& claimed = Entry(1);
  Engine().DeleteEntity(claimed);
  Entry(1);  // the server shares the entry again
  Menu->Back();
  EXPECT_FALSE(Shown("Open/New"));
}

TEST_F(DailyEntries, EntriesRevealTheirProgressInTurn) {
  for (int key : {3, 7, 5}) Send(EntryValueEvent(), Entry(key));
  IEntity& unchanged = Entry(9);
  // Previous now equals current, so there is no gain to show and key 9 must be missing from the
  // moments below.
  unchanged.GetComponentOf<EntryProgressComponent>().Previous = 5;
  Send(EntryValueEvent(), unchanged);
  std::vector<std::string> moments;
  float start = 0;
  // Writes down the key and the time since start in whole seconds. It holds start by reference, so
  // setting it later restarts the count.
  auto note = [&](const char* what, IEntity& reveal) {
    moments.push_back(
        FormatText("{0} {1} at {2:0}", what, reveal.GetComponentOf<EntryKeyComponent>().Key, Time::Now() - start));
  };
  Watch<EntryRevealStepEvent>([&](auto&, IEntity& reveal) { note("step", reveal); });
  Watch<EntryRevealEndEvent>([&](auto&, IEntity& reveal) { note("end", reveal); });
  host->Reveals->GetGameObject()->SetActive(false);  // the player opens another screen through the home screen
  Menu->GoHome();
  Pass(5);
  EXPECT_THAT(AllShown("EntryReveal"), IsEmpty());
  moments.clear();
  host->Reveals->GetGameObject()->SetActive(true);
  start = Time::Now();
  // The highest key comes first: its step is at 1 s and its end at 2 s. The next two follow one
  // second apart, so the last ends at 4 s, before the 4.5 s that pass here.
  Menu->GoHome();
  Pass(1.5f);
  EXPECT_THAT(Texts("EntryReveal/Bar/Value"), ElementsAre("5"));
  Pass(3);
  EXPECT_THAT(moments,
              ElementsAre("step 7 at 1", "end 7 at 2", "step 5 at 2", "end 5 at 3", "step 3 at 3", "end 3 at 4"));
  EXPECT_THAT(AllShown("EntryReveal"), IsEmpty());
}

TEST_F(DailyEntries, ProgressIsRevealedAfterWindowCloses) {
  for (int key : {1, 2}) Send(EntryValueEvent(), Entry(key));
  IEntity& claimed = Entry(3);
  Send(EntryValueEvent(), claimed);
  IEntity& window = With(PopupOpenMarker());
  Menu->GoHome();
  Pass(5);
  EXPECT_THAT(AllShown("EntryReveal"), IsEmpty());
  // Deleted while its reveal still waits for the window. Two reveals end 3 s after the window
  // closes, whereas a third would still be visible at the last check, after 3.5 s.
  Engine().DeleteEntity(claimed);
  window.RemoveComponentOf<PopupOpenMarker>();
  Pass(1.5f);
  EXPECT_EQ(AllShown("EntryReveal").size(), 1u);
  Pass(1);
  EXPECT_EQ(AllShown("EntryReveal").size(), 1u);
  Pass(1);
  EXPECT_THAT(AllShown("EntryReveal"), IsEmpty()) << "the claimed reward is not shown";
}

TEST_F(DailyEntries, OneEntryIsRevealedAtATimeAfterAShortWindow) {
  for (int key : {1, 2}) Send(EntryValueEvent(), Entry(key));
  IEntity& window = With(PopupOpenMarker());
  Menu->GoHome();
  Pass(1.5f);
  window.RemoveComponentOf<PopupOpenMarker>();
  std::size_t most = 0;
  // Twelve samples over 3 s cover both reveals. The window closed in the middle of the usual
  // waiting time, and this must not start a second reveal beside the first.
  for (int i = 0; i < 12; ++i) {
    Pass(0.25f);
    most = std::max(most, AllShown("EntryReveal").size());
  }
  EXPECT_EQ(most, 1u);
}

TEST_F(DailyEntries, NewGoalIsShownAtOnce) {
  for (bool alternate : {true, false}) {
    IEntity& entry = Entry(1);
    alternate ? OpenAfterBattle() : Open();
    auto& progress = entry.GetComponentOf<EntryProgressComponent>();
    // Lets a second pass before reading, so that a running animation does not decide the result.
    const auto shown = [&] {
      Pass(1);
      return FormatText("{0} / {1}, {2}", TextOf("Bar/Value"), TextOf("Bar/Maximum"),
                        entry.GetComponentOf<EntryBarView>().Bar->Value());
    };
    // First the goal changes without a gain: 5 of 20 is 0.25. Then value and goal change together:
    // 15 of 30 is 0.5.
    progress.Previous = progress.Current;
    progress.Maximum = 20;
    Send(EntryValueEvent(), entry);
    EXPECT_EQ(shown(), "5 / 20, 0.25");
    progress.Current = 15;
    progress.Maximum = 30;
    Send(EntryValueEvent(), entry);
    EXPECT_EQ(shown(), "15 / 30, 0.5");
    Menu->Back();
    // Without this, the entry of the next round would share key 1 with this one.
    Engine().DeleteEntity(entry);
  }
}

TEST_F(DailyEntries, PlayerCanClaimRewardBeforeGoalIsReached) {
  IEntity& entry = Entry(1);  // the goal on the bar is not reached, but the server may count something else
  Open();
  const Ref<GameObject> claim = Shown("EntryView/Claim");
  // The button can be pressed in both rounds and shows by its opacity whether the goal is reached:
  // 5 of 10 at first, then 10 of 10 after the change below.
  for (bool isReached : {false, true}) {
    Pass(0.5f);
    EXPECT_TRUE(claim->GetComponent<Button>()->Interactable());
    EXPECT_EQ(claim->GetComponent<CanvasGroup>()->Alpha == 1, isReached);
    entry.GetComponentOf<EntryProgressComponent>().Current = 10;
    Send(EntryProgressChangedEvent(), entry);
  }
}

TEST_F(DailyEntries, EntryShowsNumberOfDay) {
  With(Of<ClockComponent>(GameTime{0}));
  With(Of<ClockComponent>(GameTime{100000}));  // the latest clock is used
  // The day is the number of whole days since Begin, plus 1. At 100000, a begin of 99999 gives 1
  // and 13600, exactly 86400 s earlier, gives 2. A begin one second ahead gives 0. The unrevealed
  // entry in state 7 counts one day more, and state 2 shows no day.
  const struct {
    float Begin;
    bool Revealed;
    int State;
    const char* Day;
  } cases[] = {{99999, true, 3, "1"},
               {13600, true, 3, "2"},
               {100001, true, 3, "0"},
               {99999, false, 7, "2"},
               {0, true, 2, "(not shown)"}};
  for (auto [begin, revealed, state, day] : cases) {
    IEntity& entry = With(Of<EntryStateComponent>(state), Of<EntryTimeComponent>(GameTime{begin}));
    if (revealed) Give(entry, EntryRevealedMarker());
    auto view = Spawn(EntryViewPrefab(), &entry);
    EXPECT_EQ(TextOf("Day"), day) << begin;
    // The view has to go before the next round, since the text is looked up by name among
    // everything that is shown.
    Object::DestroyImmediate(view);
  }
}

TEST_F(DailyEntries, TextsUseTableRowOfKey) {
  const EntityId crate = Named("Crate", Of<IconKeyComponent>("box")).Id();
  EntryRangeTableComponent table;
  // A row holds a range of keys, a goal and a reward with its amount. Key 2 falls in the first row
  // and gets goal 10 and one crate; key 7 falls in the second and gets 25 and four crates.
  table.Rows = {{"0-2", 10, {{crate, 1}}}, {"3-7", 25, {{crate, 4}}}};
  EntryRewardKindComponent kinds;
  kinds.Rewards.Add(2, 0x101);
  EntryLabelsComponent labels = Of<EntryLabelsComponent>("{0}: {1}");
  labels.Labels.Add(2, "Part");
  Spawn(EntryViewPrefab(), &Entry(2, table, Of<EntryTextComponent>("Earn {0}"), kinds, labels));
  IEntity& counted = Entry(7, table, Of<EntryCountComponent>(3), Of<EntryTextComponent>("{0} in {1}"));
  Spawn(EntryViewPrefab(), &counted);
  // There is no table here, so the 10 comes from the maximum of the progress, and it takes the
  // first, plural word.
  Spawn(EntryViewPrefab(),
        &Entry(1, Of<EntryPluralComponent>("Win {0} {1}", std::vector<std::string>{"battles", "battle"})));
  EXPECT_THAT(Texts("Task"), ElementsAre("Earn 10", "25 in 3", "Win 10 battles"));
  EXPECT_THAT(Texts("Details"), ElementsAre("", "", "")) << "no title is repeated";
  // A single reward shows its name alone. For four, the number and "× Crate" go into two separate
  // texts.
  EXPECT_THAT(Texts("Reward/Name"), ElementsAre("Crate", "4", ""));
  EXPECT_THAT(Texts("Reward/Counted"), ElementsAre("", "× Crate", ""));
  EXPECT_EQ(TextOf("EntryView/Caption"), "Part: Weapon");
  EXPECT_EQ(counted.GetComponentOf<EntryIconView>().Icon->Key, "box");
}

TEST_F(DailyEntries, TextsAreEmptyWithoutMatchingRow) {
  const auto tableOf = [](const char* range) {
    EntryRangeTableComponent table;
    table.Rows = {{range, 10}};
    return table;
  };
  EntryRewardKindComponent kinds;
  kinds.Rewards.Add(2, 0x101);
  // Three ways to end up without a task: key 3 is outside the range, the range has no numbers to
  // read, and the text asks for a second value that the entry does not have. The whole text is
  // then left empty, not half filled.
  Spawn(EntryViewPrefab(), &Entry(3, tableOf("0-2"), Of<EntryTextComponent>("Earn {0}")));
  Spawn(EntryViewPrefab(), &Entry(3, tableOf("all-of them"), Of<EntryTextComponent>("Earn {0}")));
  Spawn(EntryViewPrefab(), &Entry(1, tableOf("0-2"), Of<EntryTextComponent>("Earn {1}")));
  // The reward is stored under 2 while the entry's key is 1, so it is not looked up by that key.
  // The missing label empties its own half of the caption and no more.
  Spawn(EntryViewPrefab(), &Entry(1, kinds, Of<EntryLabelsComponent>("{0}: {1}")));
  EXPECT_THAT(Texts("Task"), ElementsAre("", "", "", ""));
  EXPECT_EQ(TextOf("EntryView/Caption"), ": Weapon");
}

TEST_F(DailyEntries, OnlyOneEntryIsBusyAtATime) {
  IEntity &first = Entry(2), &second = Entry(1);
  Open();
  first.GetComponentOf<EntryAnimatorView>().MarkBusy();
  // Marking the second entry has to clear the flag on the first, since the player can act on one
  // entry at a time.
  second.GetComponentOf<EntryAnimatorView>().MarkBusy();
  EXPECT_FALSE(first.GetComponentOf<EntryAnimatorView>().Animator->GetBool("Busy"));
  EXPECT_TRUE(second.GetComponentOf<EntryAnimatorView>().Animator->GetBool("Busy"));
  second.GetComponentOf<EntryAnimatorView>().MarkNoticed();
  EXPECT_EQ(Count("EntryRelayEvent"), 1);
}

TEST_F(DailyEntries, CardShowsSlotOfItsKind) {
  Entry(1);
  // The values are the count 3 that fills the title, the kind 3 that picks the gems slot, and the
  // amount 40.
  With(Of<EntryCardData>(3, 3, 40, "{count} wins"));
  // The second round checks that opening the list again does not leave a second card behind.
  for (int round = 0; round < 2; ++round) {
    Open();
    EXPECT_THAT(Texts("EntryCard/Title"), ElementsAre("3 wins"));
    EXPECT_EQ(TextOf("Reward/Gems"), "40");
    EXPECT_FALSE(Shown("Reward/Credits") || Shown("Reward/Item"));
    if (round == 0) Menu->Back();
  }
}

TEST_F(DailyEntries, CardShowsItemThatArrivesLater) {
  Entry(1);
  Open();
  With(Of<EntryCardData>(3, 7, 40));
  EXPECT_FALSE(Shown("Reward/Gems") || Shown("Reward/Credits") || Shown("Reward/Item")) << "an unknown kind";
  IEntity& owner = With(Of<EntryCardData>(3, 2, 40));
  EXPECT_TRUE(Shown("Reward/Item"));
  IEntity& item = With(EntryCardContainerMarker());
  const auto icon = Shown("Reward/Item")->GetComponent<EntryRewardSlotView>()->Icon;
  const auto picture = New<Sprite>();
  // The new picture source has one entry, stored under the item's id. The icon can show this
  // picture only if it has taken over that id.
  icon->Source = New<SpriteSet>();
  icon->Source->Entries = {{ToText(item.Id()), picture}};
  // The item is tied to its card by this group, and joining it has to update a card that is
  // already on screen.
  item.JoinGroup<EntryGroupComponent>(owner);
  EXPECT_EQ(icon->Target->Sprite(), picture);
}

TEST_F(DailyEntries, ModalListDimsScreenUntilItCloses) {
  auto background = Make<Animator>();
  const auto list = host->List();
  list->Show({background});
  EXPECT_FALSE(BackOverride::IsTaken());
  list->Modal = true;
  // Set by hand so that the check after Show proves that the modal list itself turned it off.
  background->SetBool("Background", true);
  list->Show({background});
  EXPECT_FALSE(background->GetBool("Background"));
  TapKey(KeyCode::Escape);
  EXPECT_TRUE(background->GetBool("Background") && !BackOverride::IsTaken() && !IsShown(list));

  int calls = 0;
  // With a callback, closing calls it once and leaves the background dimmed. Without one, as
  // above, the list turns the background on again itself.
  list->CloseCallback = [&] { ++calls; };
  list->Show({background});
  list->Close();
  EXPECT_TRUE(calls == 1 && !background->GetBool("Background"));
}

}  // namespace
}  // namespace game
