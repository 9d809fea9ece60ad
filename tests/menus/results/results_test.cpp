/*
 * Feeds hand-made battle records to the result views and compares what they display: ranked and
 * sided lists, the progress and score rows, the feat card with its charts, and the module grid.
 * The record tables live in a component of the user entity. A test fills them first and then
 * builds a view or calls Fill, so later changes to a table are checked on a newly built list.
 */
#include "menus/items/item_entry_view.h"
#include "menus/results/item_stat_chart_view.h"
#include "menus/results/result_card.h"
#include "menus/results/result_lists.h"
#include "menus/results/team_colours.h"
#include "menus/results/team_scores.h"
#include "menus/upgrades/module_fixture.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/link_text.h"

namespace {

struct Results : ModuleFixture {
  Results() : ModuleFixture({"ResultListSystem"}) { User.AddComponentOf<CurrentUserComponent>(); }

  // Result refers to a component of User, so User must stay declared above it: members are
  // initialised in declaration order.
  IEntity& User = World.Entity("user");
  IdLookupTables& Result = User.AddComponentOf<ResultComponent>().Tables;

  // Builds a fresh list on every call, so changes made to Result since the last call show up in
  // the returned entries.
  std::vector<Ref<ItemEntryView>> Listed(std::uint8_t side) {
    auto list = World.Make({900, 500}, [&](GameObject& object) { return ResultListView::Build(object, side); });
    return list->GetComponentsInChildren<ItemEntryView>();
  }
};

TEST_F(Results, RankedListMarksUserAndShowsPointsOrTime) {
  Result.ListC = {{.RecordId = 1, .Name = "Ann", .Priority = 120, .Kills = 4},
                  {.RecordId = User.Id(), .Name = "Me", .Priority = 30}};
  auto entries = Listed(ResultListView::Everybody);
  ASSERT_EQ(entries.size(), 2u);
  EXPECT_EQ(entries[0]->GroupedNumberText->Content(), "120");
  EXPECT_EQ(entries[1]->Title->Color(), UiSurface::Own);
  EXPECT_TRUE(entries[0]->ActionButton->Interactable() && !entries[1]->ActionButton->Interactable());
  // Kind 4 reads the same Priority as seconds instead of points: 120 becomes 2:00.
  Result.KindCode = 4;
  EXPECT_EQ(Listed(ResultListView::Everybody)[0]->GroupedNumberText->Content(), "2:00");

  IEntity& map = World.Entity("map");
  map.AddComponentOf<NameTextComponent>().Text = "Dunes";
  Result.MapId = map.Id();
  World.SetText("hint", "Get more {goal}");
  World.SetText("result.time", "time");
  auto progress = World.Make<ResultProgressView>([](ResultProgressView& view, GameObject& object) {
    view.LocalText = Ui::Label(object, "Own"), view.MaxText = Ui::Label(object, "Best"),
    view.TitleText = Ui::Label(object, "Map");
    view.Bar = Ui::Add<Image>(object, "Bar")->GetGameObject()->AddComponent<FillBar>();
    view.ExtraObject = Ui::Child(object, "Extra");
    view.Links = {Ui::Add<MeshText>(object, "Hint")->GetGameObject()->AddComponent<LinkText>()};
    view.Links[0]->Key = "hint";
    Ui::OwnEntity(object);
  });
  // Own 30 and best 120 are the two Priority values in ListC, and 30 / 120 gives the fill of 0.25
  // checked next. The map name is put in capitals.
  EXPECT_THAT(TextsIn(progress), ElementsAre("30", "120", "DUNES", "Get more time"));
  EXPECT_EQ(progress->Bar->Fill(), 0.25f);
  EXPECT_EQ(progress->Bar->Image->Type(), ImageType::Filled) << "other types show the whole bar";
  // With a maximum of 0 there is no ratio to show, and the bar is full.
  progress->SetProgress(5, 0, "");
  EXPECT_EQ(progress->Bar->Fill(), 1);
}

TEST_F(Results, SideAndScoreOfUserComeFirst) {
  Result = {.KindCode = 1, .ListA = {{.Name = "A"}}, .ListB = {{.Name = "B"}}, .ScoreA = 8, .ScoreB = 3};
  struct Case {
    bool Watched;
    std::uint8_t OwnSide;
    std::string Shown;
  };
  // OwnSide 2 gives ListA for side 1 and puts ScoreB first (3, then 8); OwnSide 1 swaps both lists
  // and scores. In the third case Closed is set, so OwnSide 1 no longer swaps them and the outcome
  // equals the first case.
  for (const Case& each : {Case{false, 2, "AB38"}, Case{false, 1, "BA83"}, Case{true, 1, "AB38"}}) {
    Result.Closed = each.Watched, Result.OwnSide = each.OwnSide;
    auto row = World.Make<ScoreRowView>([](ScoreRowView& view, GameObject& object) {
      view.FirstText = Ui::Label(object, "First"), view.SecondText = Ui::Label(object, "Second");
      view.LostA = view.LostB = view.WonA = view.WonB = Ui::Child(object, "Decoration");
      Ui::OwnEntity(object);
    });
    EXPECT_EQ(Listed(1)[0]->Title->Content() + Listed(2)[0]->Title->Content() + row->FirstText->Content() +
                  row->SecondText->Content(),
              each.Shown);
  }
}

TEST_F(Results, MembersOfUsersPartyAreMarked) {
  IEntity &mate = World.Entity("mate"), &other = World.Entity("other");
  Result = {.KindCode = 1, .ListA = {{.RecordId = User.Id()}, {.RecordId = other.Id()}}, .OwnSide = 2};
  Result.ListB = {{.RecordId = mate.Id()}, {.RecordId = 404}};
  // Yields one character per row, side 1 before side 2: user, other, mate, and record 404, for
  // which the test makes no entity.
  const auto marks = [&] {
    std::string marks;
    for (std::uint8_t side : {1, 2}) {
      for (const auto& entry : Listed(side))
        marks += entry->GetComponent<EntityBehaviour>()->Entity->HasComponentOf<MarkerKeyComponent>() ? "*" : "-";
    }
    return marks;
  };
  User.AddComponentOf<PartyMemberMarker>();
  EXPECT_EQ(marks(), "----") << "no other party member was in the battle";
  mate.AddComponentOf<PartyMemberMarker>();
  EXPECT_EQ(marks(), "*-*-");
}

TEST_F(Results, CardShowsAtMostFourFeatsAndMarksBestOnes) {
  auto card = World.Make({600, 800}, &IndexedInfoRow::Build);
  // With a single place value, index 0 shows 50 and index 1 has nothing to show.
  card->PlaceValues = {50};
  auto feats = [&](const ResultRecord& record, std::uint8_t index) {
    Result.ListA = {record, {.Damage = 9, .Repairs = 5}};
    card->Fill(record, Result, index);
    std::string shown;
    // Writes "-" for a hidden row, "*" for a row with the best marker, and otherwise the number
    // itself.
    for (auto& row : card->Highlights->Rows)
      shown += !IsShown(row) ? "-" : IsShown(row->BestMarker) ? "*" : row->Text->Content();
    return shown + (IsShown(card->Extra) ? card->Extra->Text->Content() : "");
  };
  // Damage 1 loses to the 9 of the second record, so its number appears. Repairs ties at 5 and
  // still counts as best, Objectives and Streak beat 0, and Bonuses is left out because four rows
  // are already shown.
  EXPECT_EQ(feats({.Name = "[BOT]Rex", .Damage = 1, .Repairs = 5, .Objectives = 1, .Streak = 1, .Bonuses = 1}, 0),
            "1***-50");
  EXPECT_EQ(card->NameIcons->NameText->Content(), "Rex");
  // Zero values take no row, so Bonuses fits this time. Repairs 4 stays below 5 and shows its
  // number.
  EXPECT_EQ(feats({.Repairs = 4, .Streak = 7, .Bonuses = 3}, 1), "-4-**");
  // The switch is static, so it also affects the card that already exists; index 0 would otherwise
  // show 50 again.
  IndexedInfoRow::SuppressExtra = 1;
  EXPECT_EQ(feats({}, 0), "-----");
}

TEST_F(Results, ChartCountsOnlyModulesOfItsKind) {
  auto item = [&](const std::string& name, float low, float high) {
    IEntity& market = World.Entity(name);
    market.AddComponentOf<ItemTextComponent>().Name = name;
    market.AddComponentOf<LinkKindMarker0>();
    market.AddComponentOf<ItemDetailsComponent>().Records = {{.Label = "Armour", .Minimum = low, .Maximum = high}};
    Models->Get<ItemModelAccessors>(market.Id())->SetMarketEntity(market.Share());
    return market.Id();
  };
  ResultRecord record;
  record.ItemIdC = item("Hull", 100, 160), record.ItemIdD = item("Gun", 20, 50);
  record.Items = {{Module("plates", 0, 0)->Market().Id(), 1}};
  auto table = std::make_shared<SlotLevelTable>();
  table->Rows = {{1, 2, 4}};

  auto card = World.Make({600, 800}, &IndexedInfoRow::Build);
  card->SetSource(table);
  card->Fill(record, Result, 0);
  EXPECT_THAT(TextsIn(card->Charts->ChartA),
              ElementsAre("Hull", FormatText("#{0}", record.ItemIdC), "Armour", "100", "+10"));
  const auto other = card->Charts->ChartB;
  // Joining both texts checks two things at once: the base is the Minimum of 20, and the gain is
  // empty because the plates do not count for the gun.
  EXPECT_EQ(other->BaseText->Content() + other->GainText->Content(), "20");
  EXPECT_TRUE(IsShown(other->Bar)) << "the bar is shown even if it is empty";
}

TEST_F(Results, ModulesAreOrderedByGradeThenKindAndRevealedOneByOne) {
  auto grid = World.Make({600, 800}, &IndexedInfoRow::Build)->Tiles;
  auto entry = [&](std::uint8_t grade, int level, std::uint8_t kind = 0) {
    return UpgradeEntry{Module("module", kind, grade)->Market().Id(), level};
  };
  grid->Build({entry(1, 3), entry(0, 0), entry(2, 4), entry(1, 1, 1)});
  auto tiles = grid->GetComponentsInChildren<ItemTile>();
  std::string levels;
  for (auto& tile : tiles) levels += tile->Caption->Content().back();
  EXPECT_EQ(levels, "124");
  grid->PlayReveal();
  // Tiles are revealed one after another: after 0.3 seconds the first two carry the flag and the
  // third does not yet.
  World.Run(0.3f);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(tiles[i]->GetComponent<Animator>()->GetBool(ItemTile::RevealedFlag), i < 2);
}

}  // namespace
