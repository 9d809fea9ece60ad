/*
 * Puts timed entries into a TimedEntriesPanel and checks cards, order, countdown, details and
 * buttons. The fixture makes a user of level 7 and a map; an entry joins the map's group, through
 * which its card gets the map's name and picture. Rows are kept by entity id, so a test adds an
 * entity and then looks up the row made for it. World.Run moves the timers on, and the seconds
 * shown are rounded up.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/competitions/timed_entries_panel.h"
#include "model/battle/mode_rules.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/texture.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/looks/entity_picture.h"
#include "ui/widget_world.h"

namespace {

struct TimedEntries : testing::Test {
  WidgetWorld World{{"TimedEntriesSystem"}};
  IEntity& Map = World.Entity("map");
  Ref<TimedEntriesPanel> Panel;

  void SetUp() override {
    IEntity& user = World.Entity("user");
    user.AddComponentOf<CurrentUserComponent>();
    user.AddComponentOf<LevelComponent>().Level = 7;
    user.AddComponentOf<FullPrivilegeMarker>();
    // Entries join this group in Add, so the map needs it before the first one is made.
    Map.AddOwnGroup<TimedEntryGroupComponent>();
    Map.AddComponentOf<NameTextComponent>().Text = "Dunes";
    Map.AddComponentOf<PictureKeyComponent>().Key = "Maps/Dunes";
    Panel = World.Make({1600, 700}, [](GameObject& object) {
      Ui::OwnEntity(object);
      auto panel = TimedEntriesPanel::Build(object);
      panel->TemplateSource->GetTransform()->Find("Label")->GetGameObject()->AddComponent<Caption>();
      return panel;
    });
  }

  // fill runs after the defaults, so a test can override the mode text and the capacity of 20.
  IEntity& Add(const std::function<void(NoticeFilter&)>& fill) {
    IEntity& entry = World.Entity("entry");
    entry.JoinGroup<TimedEntryGroupComponent>(Map);
    entry.AddComponentOf<NoticeFilter>([&](NoticeFilter& data) {
      data.ModeText = NoticeFilter::NoOwnKey;
      data.Capacity = 20;
      fill(data);
    });
    return entry;
  }
  TimedEntryRow& RowOf(const IEntity& entry) { return Panel->Entries.At(entry.Id()); }
};

TEST_F(TimedEntries, CardsAreSortedAndLockedAndRequestTheirPictureOnce) {
  Ui::Prefab<PopupIconHolder>("Levels", [](PopupIconHolder& holder, GameObject& object) {
    holder.Icon = Ui::Icon(object, "Icon");
    holder.Icon->Keys = holder.Icon->Names = {"1", "2", "3"};
  });
  // Its limit of 5 is below the user's level 7, which locks the card.
  auto& locked = RowOf(Add([](auto& data) { data.Participants = 9, data.RankLimit = 5; }));
  auto& small = RowOf(Add([](auto& data) { data.Participants = 1, data.TimerMode = 1, data.TimerSeconds = 62; }));
  auto& large = RowOf(Add([](auto& data) { data.Participants = 2; }));
  World.Run(1.6f);
  // Open cards come first, by falling number of participants, 2 and then 1; the locked one goes
  // last in spite of its 9.
  EXPECT_THAT(Panel->Content->Children(),
              ElementsAre(large.Card->GetTransform(), small.Card->GetTransform(), locked.Card->GetTransform()));
  // After 1.6 of the 62 s, 60.4 s are left, rounded up to 61.
  EXPECT_THAT(TextsIn(small.Card), ElementsAre("DUNES", "solo", "1 / 20 players", "Starts in 01:01"));
  EXPECT_TRUE(IsShown(locked.LockOverlay) && !IsShown(large.LockOverlay));
  EXPECT_EQ(locked.Badge.Sign->Key, "3");
  EXPECT_FALSE(large.Badge.Badge);

  // Three cards share one map, so its picture is requested once.
  EXPECT_EQ(World.Count("OwnedAssetRequest"), 1);
  Map.RemoveComponentOf<NameTextComponent>();  // as when the user signs out
  Map.AddComponentOf<NameTextComponent>().Text = "Dunes";
  small.Entity->AddComponentOf<NameTextComponent>().Text = "Its own";  // ignored, because the card shows the map's name
  small.Entity->AddComponentOf<PictureKeyComponent>();
  // A changed copy replaces the component as a new object; the card must take over the count and
  // restart its timer from 300 s without a frame in between.
  auto later = std::make_shared<NoticeFilter>(small.Data);
  later->Participants = 7, later->TimerSeconds = 300;
  small.Entity->ReplaceComponent(later);
  EXPECT_THAT(TextsIn(small.Card), ElementsAre("DUNES", "solo", "7 / 20 players", "Starts in 05:00"));

  EXPECT_EQ(World.Count("OwnedAssetRequest"), 2);
  Map.AddComponentOf<LoadedPictureComponent>([](auto& loaded) { loaded.Asset = New<Texture2D>(140, 100); });
  // Half the width of the 140 x 100 texture is shown, 70 x 100, cut from the middle: a quarter is
  // left out on either side.
  EXPECT_EQ(small.CardPicture->UvRect(), Rect(0.25f, 0, 0.5f, 1));
}

TEST_F(TimedEntries, CardsAreSortedBeforeTheFirstUpdate) {
  IEntity& small = Add([](auto& data) { data.Participants = 1; });
  IEntity& large = Add([](auto& data) { data.Participants = 2; });
  // No frame runs before the check, so the order has to be right as soon as the panel is shown.
  for (bool isShown : {false, true}) Panel->GetGameObject()->SetActive(isShown);
  const auto placeOf = [&](const IEntity& entry) { return RowOf(entry).Card->GetTransform()->GetSiblingIndex(); };
  EXPECT_LT(placeOf(large), placeOf(small));
  EXPECT_FALSE(IsShown(Panel->EmptyNote));
}

TEST_F(TimedEntries, CountdownContinuesWhileThePanelIsHidden) {
  IEntity& entry = Add([](auto& data) { data.TimerMode = 2, data.TimerSeconds = 100; });
  // The first 5.2 s pass while the panel is visible and the next 5.2 s while it is hidden: 100 -
  // 10.4 = 89.6, rounded up to 90.
  for (bool isShown : {false, true}) {
    World.Run(5.2f);
    Panel->GetGameObject()->SetActive(isShown);
  }
  World.Frames(2);
  EXPECT_EQ(RowOf(entry).RemainingSeconds(), 90);
}

TEST_F(TimedEntries, LongListContinuesInTheSecondColumn) {
  PopupBuilder::Prefab = SubjectPopupPrefab();
  IEntity& entry = Add([](auto& data) {
    for (int i = 0; i < 20; ++i) data.SideOneNames.push_back(std::to_string(i));
    data.SideOneKeys = {"42"};
    data.SideOneCounts = std::vector(9, 5);
  });
  World.Frames(2);
  World.ClickOn(RowOf(entry).Card);
  EXPECT_EQ(WidgetTree::RectOf(Panel->DetailObject)->Rect(), Panel->ListScroll->GetRectTransform()->Rect());
  EXPECT_EQ(Panel->Columns[0].Slots[0].Root->GetComponentInChildren<PopupPanel>()->SubjectId, 42);
  EXPECT_THAT(TextsIn(Panel->Columns[0].Slots[0].Root), ElementsAre("0", "5"))
      << "the server does not share this player";
  // A copy, so after the run it still refers to the earlier line objects and reveals whether they
  // were replaced. This column holds the names 8 to 15.
  auto lines = Panel->Columns[1].Slots;
  ASSERT_EQ(lines.size(), 8u);
  EXPECT_THAT(TextsIn(lines[0].Root), ElementsAre("8", "5"));
  EXPECT_THAT(TextsIn(lines[7].Root), ElementsAre("15", "0"));
  EXPECT_THAT(TextsIn(Panel->JoinButton), ElementsAre("Join"));
  World.Run(1);
  EXPECT_TRUE(lines[0].Root) << "unchanged lines are not built again";

  World.Engine().DeleteEntity(entry);
  EXPECT_TRUE(IsShown(Panel->ListScroll) && !IsShown(Panel->DetailObject));
}

TEST_F(TimedEntries, ButtonsAreDisabledForSecondsAfterAnAction) {
  Panel->SelectEntry(Add([](auto& data) {
                       data.ModeText = "teams", data.SideTwoOpen = true, data.SideOneScore = 3, data.TimerMode = 2,
                       data.TimerSeconds = 33;
                     }).Id());
  // Joins the names of the enabled buttons without separators, so "BackWatchRight side" means
  // three buttons.
  auto usable = [&] {
    std::string names;
    for (auto& button : Panel->DetailObject->GetComponentsInChildren<Button>())
      names += button->Interactable() ? button->Name() : "";
    return names;
  };
  EXPECT_EQ(usable(), "BackWatchRight side");
  EXPECT_EQ(Panel->DetailScore->Content(), "<color=#FF6B5C>3</color> : <color=#66ABFF>0</color>");
  World.Frames(2);
  World.ClickOn(Panel->SideTwoButton);
  // Called directly, past the disabled button: SendChoice itself has to hold back the second
  // choice, so the count stays at one.
  Panel->SendChoice(2);
  EXPECT_EQ(World.Count("TimedEntryChoiceEvent"), 1);
  EXPECT_EQ(usable(), "Back");
  // About 29.3 s are left, which counts as 30 and still allows watching; another 0.9 s leaves
  // 28.4, which counts as 29.
  World.Run(3.7f);
  EXPECT_EQ(usable(), "BackWatchRight side");
  World.Run(0.9f);
  EXPECT_EQ(usable(), "BackRight side") << "29 seconds are too few to watch";
}

}  // namespace
