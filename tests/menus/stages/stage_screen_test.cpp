/*
 * Drives the stage screen, its map, the tile that opens it and the badge on that tile through the
 * components of one progress entity. The fixture builds two layouts, the screen and a tooltip, and
 * puts the progress into a running first stage. Tests then call Tell to move to another stage, set
 * of collected ids or timer, and compare the visible texts, icons and sent requests. Tests about
 * the tile build it themselves, since the fixture has none.
 */
#include "menus/stages/stage_screen.h"

#include "menus/items/item_world.h"
#include "menus/stages/stage_mode_panel.h"
#include "menus/stages/stage_tile.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "ui/menu/back_override.h"
#include "ui/tooltips/tooltip_prefab.h"

using namespace game;

namespace {

using namespace test;

/// A map of two stages. The first has coins (1), a box (2) and the last part of a hull (3), the second more coins (4).
class Stages : public ItemTest {
 protected:
  Stages() : ItemTest({"StageScreenSystem", "StageBadgeSystem"}) {
    // The second list holds the index of the last entry of each stage: {2, 3} puts entries 0 to 2
    // in stage 0 and entry 3 alone in stage 1.
    layouts.First = {{{.EntryId = 1, .CountA = 50},
                      {.EntryId = 2, .RefA = IdAmount{Id(box), 1}},
                      {.EntryId = 3, .RefB = IdAmount{Id(part), 1}},
                      {.EntryId = 4, .CountA = 70}},
                     {2, 3}};
    layouts.Second = {{{.EntryId = 5, .CountB = 9}}, {0}};
    // Equals the battle counter set below, so the next map is just within reach. Tests raise this
    // number or lower the counter to block it.
    layouts.Required = 3;
    // One owned part and the one in entry 3 reach the target of 2, which is why the details read
    // "Part 2/2".
    Own(part, 1);
    progress.AddComponentOf<LayoutNumberComponent>();
    progress.AddComponentOf<StageAccessComponent>().Counters = {{"battles", 3}};
    screen = Make(&BuildStageScreen)->GetComponentInChildren<StageScreen>(true);
    Make(&BuildTooltip);
    Tell(0, {}, 2);
  }

  /// Removes the components and adds new ones, as the server does.
  void Tell(int stage, std::vector<EntityId> collected, float secondsLeft = 0) {
    // The old components are gone before the first new one arrives, so the new stage is never seen
    // together with the old collected ids.
    progress.RemoveComponentIfPresent<StageTimerComponent>();
    progress.RemoveComponentIfPresent<StageComponent>();
    progress.RemoveComponentIfPresent<CollectedComponent>();
    Put<StageComponent>(progress, [&](auto& now) { now.Stage = stage; });
    Put<CollectedComponent>(progress, [&](auto& now) { now.Ids = collected; });
    // The end time is in seconds and the duration in milliseconds. With the default of 0 seconds
    // left, the timer has run out by the time Tell returns.
    Put<StageTimerComponent>(
        progress, [&](auto& timer) { timer.EndTime = GameTime::Now() + secondsLeft, timer.DurationMs = 2000; });
    Run(0.5f);
  }
  void Open() {
    screen->Show();
    Run(0.5f);
  }
  void Pick(int index) { ClickOn(screen->Map->Icons.at(index)->ChosenToggle); }
  std::vector<Vector2> Places() {
    std::vector<Vector2> places;
    for (auto& icon : screen->Map->Icons) places.push_back(icon->GetComponent<RectTransform>()->AnchoredPosition());
    return places;
  }

  const Item hull = SellHull("Hull"), box = SellContainer("Box", 0, {});
  const Item part = Sell("Part", 0, 0, [&](IEntity& item) {
    Put<ProgressTargetComponent>(item, [&](auto& target) { target.LinkedItemId = Id(hull), target.Target = 2; });
  });
  IEntity& holder = Entity("Layouts");
  StageLayouts& layouts = holder.AddComponentOf<StageLayouts>();
  IEntity& progress = Entity("Progress");
  Ref<StageScreen> screen;
};

TEST_F(Stages, AnEntryCanBeTakenWhenTheTimeIsUp) {
  Open();
  EXPECT_EQ(screen->ModePanel->Mode(), StageModePanel::Running);
  // The timer is still running, so the click must not select anything.
  Pick(0);
  EXPECT_FALSE(screen->Map->Selected);
  // The constructor and Open have each used half a second of the two, so this wait passes the end
  // of the timer. Nothing is selected yet, hence the disabled button.
  Run(1.5f);
  EXPECT_FALSE(screen->ChooseButton->Interactable());
  Pick(2);
  EXPECT_THAT(ShownTexts(screen->ModePanel->EntryDetailsView), ElementsAre("Part 2/2"));
  // For an entry with a container, the container button takes the place of the choose button.
  Pick(1);
  EXPECT_THAT(ShownTexts(screen->ModePanel->EntryDetailsView), ElementsAre("BOX"));
  EXPECT_FALSE(IsActive(screen->ChooseButton));
  ClickOn(screen->ContainerButton);
  // The second click comes while the first request is unanswered and must not send another.
  ClickOn(screen->ContainerButton);
  Run(1);
  EXPECT_THAT(Requests(), ElementsAre("ChooseEntryEvent, Progress"));
  EXPECT_FALSE(screen->ContainerButton->Interactable());
  // The button is still locked one second after the click, but without an answer it must be
  // released again, or the player would be stuck.
  Run(10);
  EXPECT_TRUE(screen->ContainerButton->Interactable()) << "the server has not answered";

  // The answer names entry 2, the box. It closes the screen and leads to the box itself.
  StageRewardEvent reward;
  reward.Id = 2;
  progress.ScheduleEvent(reward);
  EXPECT_THAT(Requests(), testing::Contains("Link 7, Box"));
  EXPECT_FALSE(IsActive(screen));
}

TEST_F(Stages, ARewardIsClaimedBeforeTheNextStageAndMap) {
  Open();
  // Two parts meet the hull's target, so the hull is offered as a reward before the next stage.
  SetQuantity(part, 2);
  Tell(0, {1, 2, 3});
  EXPECT_THAT(ShownTexts(screen->ModePanel->RewardView), ElementsAre("Hull"));
  ClickOn(screen->ClaimButton);
  // With the parts used up the claim button goes away, and the way to the next stage is free.
  SetQuantity(part, 0);
  Tell(0, {1, 2, 3});
  EXPECT_FALSE(IsActive(screen->ClaimButton));
  ClickOn(screen->NextStageButton);
  Tell(1, {1, 2, 3, 4});
  EXPECT_EQ(screen->StatusText->Content(), "EVERYTHING COLLECTED");
  ClickOn(screen->NextLayoutButton);
  EXPECT_THAT(Requests(),
              ElementsAre("ClaimRewardEvent, Progress", "NextStageEvent, Progress", "NextLayoutEvent, Progress"));

  // Layout number 1 selects the second layout, whose single entry leaves one icon on the map.
  progress.GetComponentOf<LayoutNumberComponent>().Value = 1;
  Tell(0, {});
  EXPECT_EQ(screen->Map->Icons.size(), 1u);
  EXPECT_EQ(screen->ModePanel->Mode(), StageModePanel::Missing);
}

TEST_F(Stages, NextMapOpensAfterEnoughBattles) {
  Open();
  const auto play = [&](int battles) {
    // The counter is changed in place before Tell swaps the other components, so the screen is
    // refreshed with the new number. One battle of the required 3 leaves 2 to go.
    progress.GetComponentOf<StageAccessComponent>().Counters = {{"battles", battles}};
    Tell(1, {1, 2, 3, 4});
  };
  play(1);
  EXPECT_THAT(ShownTexts(screen->ModePanel->AllDoneView), testing::Contains("Battles until the next map: 2"));
  ClickOn(screen->NextLayoutButton);
  EXPECT_THAT(Requests(), testing::IsEmpty());
  play(3);
  EXPECT_FALSE(IsActive(screen->NextLayoutNote));
  ClickOn(screen->NextLayoutButton);
  EXPECT_THAT(Requests(), ElementsAre("NextLayoutEvent, Progress"));
}

TEST_F(Stages, AReadyRewardHasAHeadingWhenTheMapOpensFirst) {
  // The reward is ready before the screen is first shown, so the stage bar must get its texts on
  // opening and not from a later change.
  SetQuantity(part, 2);
  Tell(0, {1, 2, 3});
  Open();
  EXPECT_TRUE(IsActive(screen->ClaimButton));
  EXPECT_THAT(ShownTexts(screen->StageBar), testing::Not(testing::Contains("")));
}

TEST_F(Stages, RingStaysVisibleIfItsStageReturnsDuringTheFadeOut) {
  Open();
  // The steps are 0.1 seconds apart, so a ring is called back while it still fades out. The end of
  // the old fade must not hide ring 1 or leave it half transparent.
  for (int stage : {0, 1, 0, 1}) {
    screen->Map->ShowStage(stage);
    Run(0.1f);
  }
  Run(0.5f);
  EXPECT_FALSE(IsActive(screen->Map->Rings[0]));
  ASSERT_TRUE(IsActive(screen->Map->Rings[1]));
  EXPECT_EQ(screen->Map->Rings[1]->GetComponent<CanvasGroup>()->Alpha, 1);
}

TEST_F(Stages, IconsKeepTheirPlacesInTheirRings) {
  Open();
  const auto places = Places();
  ASSERT_EQ(places.size(), 4u);
  // The first three icons belong to the inner ring and the fourth to the next one. The extra 0.01
  // allows for rounding.
  for (int i = 0; i < 3; ++i) EXPECT_LE(places[i].Magnitude(), 80.01f);
  EXPECT_THAT(places[3].Magnitude(), testing::AllOf(testing::Gt(120), testing::Lt(180.01f)));

  // A stored place is two numbers with decimal commas, in hundredths of the map's units:
  // "0,5|-0,25" becomes (50, -25). The key takes the icon's index, not its entry id.
  PlayerPrefs::SetString(IconScatterPanel::PositionKey(1), "0,5|-0,25");
  // A place that can't be read is ignored, and the icon stays inside its ring.
  PlayerPrefs::SetString(IconScatterPanel::PositionKey(2), "900|nonsense");
  Tell(0, {1});
  EXPECT_LT((Places()[0] - places[0]).Magnitude(), 0.01f);
  EXPECT_EQ(Places()[1], Vector2(50, -25));
  EXPECT_LE(Places()[2].Magnitude(), 80.01f);
}

TEST_F(Stages, TheTileOpensTheIntroFirst) {
  // That makes 3723.9 seconds. Tell and the next Run use 0.6 of them, and the remaining 3723.3 are
  // shown rounded down as 01:02:03.
  Tell(0, {}, 3600 + 120 + 3.9f);
  Ref<GameObject> tile = Ui::Child(*Canvas, "Tile", &BuildStageTile);
  tile->GetTransform()->SetAsFirstSibling();
  Run(0.1f);
  EXPECT_THAT(ShownTexts(tile), ElementsAre("Expedition", "Ready in", "01:02:03", "BOX"));
  ClickOn("Tile/Open");
  EXPECT_FALSE(IsActive(screen));
  ClickOn("Intro/Body/Close");
  EXPECT_TRUE(IsActive(screen));
  Menu->Back();
  // With the box collected, the badge moves on to the part. The intro has been seen by now, so the
  // next click opens the screen directly.
  Tell(0, {2});
  EXPECT_THAT(ShownTexts(tile), ElementsAre("Expedition", "Ready", "Part 2/2"));
  ClickOn("Tile/Open");
  EXPECT_TRUE(IsActive(screen));

  // The counter stands at 3, so requiring 4 hides the tile, and going back to 3 shows it again.
  layouts.Required = 4;
  Run(0.1f);
  EXPECT_FALSE(Shows("Tile/Open"));

  layouts.Required = 3;
  Run(0.1f);
  EXPECT_TRUE(Shows("Tile/Open"));
  // Without the progress entity the open screen has to close too and give up its hold on the back
  // action.
  Engine().DeleteEntity(progress);
  Run(0.1f);
  EXPECT_FALSE(Shows("Tile/Open") || IsActive(screen) || BackOverride::IsTaken());
}

TEST_F(Stages, TheTileDisappearsWithTheProgressionOrTheMapsEvenIfItIsHidden) {
  Tell(0, {2});
  const Ref<GameObject> tile = Ui::Child(*Canvas, "Tile", &BuildStageTile);
  // Returns a switch that takes a component off its entity and puts the same object back. The
  // captured share keeps the component alive in between.
  const auto leave = [](IEntity& entity, const ClassInfo& part) {
    return [&entity, &part, kept = entity.ShareComponent(part)](bool isThere) {
      isThere ? entity.AddComponent(kept) : entity.RemoveComponent(part);
    };
  };
  for (const auto& put : {leave(progress, ClassOf<LayoutNumberComponent>()), leave(holder, ClassOf<StageLayouts>())}) {
    // In the second round the tile is inactive when the component goes, so it has to notice the
    // loss when it becomes active again.
    for (bool isElsewhere : {false, true}) {
      Run(0.5f);
      ClickOn("Tile/Open");
      EXPECT_TRUE(IsActive(screen));
      tile->SetActive(!isElsewhere);
      put(false);
      tile->SetActive(true);
      Run(0.1f);
      EXPECT_FALSE(Shows("Tile/Open") || IsActive(screen) || BackOverride::IsTaken()) << isElsewhere;
      put(true);
    }
  }
}

TEST_F(Stages, TheBadgeAppearsIfTheMapsArriveLast) {
  const auto maps = holder.ShareComponentOf<StageLayouts>();
  holder.RemoveComponentOf<StageLayouts>();
  Ui::Child(*Canvas, "Tile", &BuildStageTile);
  Run(0.1f);
  holder.AddComponent(maps);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Find("Tile")), testing::Contains("BOX"));
}

TEST_F(Stages, TheBadgeWaitsForAllComponentsOfTheNewMap) {
  Ref<GameObject> tile = Ui::Child(*Canvas, "Tile", &BuildStageTile);
  Tell(1, {1, 2, 3});
  // The new layout number arrives while stage 1 and the old ids are still in place, though the
  // second layout has just one stage. The badge must end up with that layout's 9 from CountB.
  progress.RemoveComponentOf<LayoutNumberComponent>();
  progress.AddComponentOf<LayoutNumberComponent>().Value = 1;
  Tell(0, {});
  EXPECT_THAT(ShownTexts(tile), testing::Contains("+9"));
}

TEST_F(Stages, TheScreenAcceptsTablesThatAreTooShort) {
  Open();
  // A copy is needed because the loop overwrites both layouts.
  const StageLayout whole = layouts.First;
  // The cases are a stage above and one below the range, no last indices, indices outside the four
  // entries, indices without entries, and nothing at all.
  for (const auto& [stage, shown] : {std::pair(7, StageLayout(whole)),
                                     {-1, whole},
                                     {0, {whole.Entries, {}}},
                                     {0, {whole.Entries, {9, -5, 2}}},
                                     {1, {{}, {2, 3}}},
                                     {0, {}}}) {
    SCOPED_TRACE(
        FormatText("stage {0} of {1}, {2} entries", stage, shown.LastIndexByStage.size(), shown.Entries.size()));
    layouts.First = layouts.Second = shown;
    ASSERT_NO_THROW(Tell(stage, {1}));
    EXPECT_NO_THROW(StageBadgeView::MostNotable(progress, layouts));
    EXPECT_TRUE(IsActive(screen));
  }
}

TEST_F(Stages, ItemsThatAreNotOnTheMarketHaveNoName) {
  constexpr EntityId unknown = 999999;
  // No item exists with this id. One entry refers to it through RefA and the other through RefB,
  // so both kinds of reward are tried.
  layouts.First = {{{.EntryId = 1, .RefA = IdAmount{unknown, 1}}, {.EntryId = 2, .RefB = IdAmount{unknown, 1}}}, {1}};
  Ref<GameObject> tile = Ui::Child(*Canvas, "Tile", &BuildStageTile);
  for (const std::vector<EntityId>& collected : {std::vector<EntityId>{1}, {2}, {}}) {
    Tell(0, collected);
    EXPECT_THAT(ShownTexts(tile), testing::Each(testing::AnyOf("Expedition", "Ready", "")));
  }
  Open();
  for (int entry : {0, 1}) {
    Pick(entry);
    EXPECT_THAT(ShownTexts(screen->ModePanel->EntryDetailsView), testing::Each(""));
  }
  Tell(0, {1, 2});
  EXPECT_FALSE(IsActive(screen->ClaimButton));
}

TEST_F(Stages, AnEntryWithoutARewardShowsNoDetails) {
  layouts.First.Entries[0].CountA = 0;
  Tell(0, {});
  Open();
  // The box is picked first, so its details have to give way to the hint when the empty entry is
  // picked.
  Pick(1);
  Pick(0);
  EXPECT_THAT(ShownTexts(screen->ModePanel->EntryDetailsView), ElementsAre("Choose a place on the map"));
}

TEST_F(Stages, TheBadgeShowsTheBestRemainingReward) {
  struct Case {
    int Stage;
    std::vector<EntityId> Collected;
    EntityId Shown;
  };
  // Within a stage the box goes first, then the part, then coins. A finished stage leads to the
  // next stage's entry 4, and a finished map to entry 5 of the next layout. In stage 1 the
  // uncollected entry 1 of stage 0 no longer counts.
  const Case cases[] = {{0, {}, 2},        {0, {2}, 3},    {0, {2, 3}, 1},
                        {0, {1, 2, 3}, 4}, {1, {2, 3}, 4}, {1, {1, 2, 3, 4}, 5}};
  for (auto& each : cases) {
    Tell(each.Stage, each.Collected);
    EXPECT_EQ(StageBadgeView::MostNotable(progress, layouts).EntryId, each.Shown)
        << testing::PrintToString(each.Collected);
  }
}

}  // namespace
