#include <gmock/gmock.h>

#include "account/user_components.h"
#include "app/game_run.h"
#include "framework/system.h"
#include "game_run.h"
#include "menus/items/item_components.h"
#include "menus/items/vehicle_preview.h"
#include "menus/panels/account_page.h"
#include "menus/panels/entity_requests.h"
#include "menus/panels/entry_relations.h"
#include "menus/panels/entry_rows.h"
#include "menus/panels/level_progress_bars.h"
#include "menus/panels/ordered_list_rows.h"
#include "menus/panels/result_tables.h"
#include "menus/settings/battle_room/battle_room_settings.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/core/label_views.h"
#include "ui/core/user_level_view.h"
#include "ui/core/value_tweens.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

class PlayersRoad : public testing::Test {
 protected:
  PlayersRoad() { EXPECT_TRUE(Shows("Home/Play")); }

  bool Shows(std::string_view path) {
    return game.Until([&] { return GameRun::IsConnected() && CurrentUser::Entity() && GameRun::Shown(path); });
  }
  void Fill(std::string_view input, std::string_view text) {
    game.Run(0.5f);
    const auto field = GameRun::Shown(input)->GetComponentInChildren<InputField>();
    field->SetText(text);
    game.Run(1.5f);
  }
  static const EntryListsComponent& Lists() { return CurrentUser::Required().GetComponentOf<EntryListsComponent>(); }
  static std::set<std::string> Rows() {
    std::set<std::string> names;
    for (auto& row : Object::FindObjectsOfType<EntryRowLinks>()) names.insert(row->NameLabel->Primary->Content());
    return names;
  }

  /// From the top of the screen down.
  static std::vector<std::string> Ranking() {
    std::map<float, std::string, std::greater<>> names;
    for (auto& row : Object::FindObjectsOfType<OrderedEntryView>())
      names[platform::ScreenPointOf(row).Y] = row->NameText->Content();
    std::vector<std::string> sorted;
    for (auto& [height, name] : names) sorted.push_back(name);
    return sorted;
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(PlayersRoad, TheRankingShowsThePlayersAndGivesThemBack) {
  game.Click("Bar/Players");
  game.Run(1);
  EXPECT_THAT(Ranking(), ElementsAre("1. Anvil", "2. Badger", "3. Comet", "4. Drifter", "5. Ember"));

  game.Click("Bar/Home");
  game.Run(1);
  EXPECT_FALSE(EntityLookup::HasEntity(801));
  EXPECT_TRUE(CurrentUser::Required().GetComponentOf<EntityRequestsComponent>().Requests.empty());
}

TEST_F(PlayersRoad, APlayerOfTheRankingIsBefriendedThroughHisMenu) {
  game.Click("Bar/Players");
  game.Run(1);
  const auto& row = EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>();
  Click(row.GetTransform()->Find("Texts/More")->GetGameObject());
  ASSERT_TRUE(Shows("Befriend"));
  EXPECT_FALSE(GameRun::Shown("OwnProfile"));
  EXPECT_FALSE(GameRun::Shown("Promote")->GetComponent<Button>()->Interactable());
  game.Click("Befriend");
  game.Run(0.5f);
  EXPECT_TRUE(Lists().AwaitingIds.Contains(802));
}

TEST_F(PlayersRoad, TheOfferOfAnItemIsTakenOnce) {
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  game.Click("ShowOffer");
  game.Run(1);
  const auto texts = [] {
    std::set<std::string> shown;
    for (auto& text : GameRun::Shown("ItemOffer/Area")->GetComponentsInChildren<Text>()) shown.insert(text->Content());
    return shown;
  };
  EXPECT_TRUE(texts().contains("Crate") && texts().contains("x1"));
  game.Click("Offer/Take");
  game.Run(0.5f);
  EXPECT_TRUE(texts().contains("The crate is yours"));
  game.Click("Offer/Take");
  EXPECT_TRUE(Shows("Area/Notice"));
  EXPECT_EQ(EntityLookup::GetEntityById(209).GetComponentOf<OwnedQuantityComponent>().Quantity, 3);
}

TEST_F(PlayersRoad, TheTableOfAResultShowsWhatWasGained) {
  IEntity& user = CurrentUser::Required();
  EntityLookup::GetEntityById(200).GetComponentOf<ProgressComponent>().Current = 30;
  user.AddComponentOf<ResultComponent>([&](auto& result) {
    result.Tables.ListC = {{.RecordId = user.Id(), .ItemIdA = 105, .ItemIdB = 107, .ItemIdC = 100, .ItemIdD = 103}};
    result.Tables.MapId = 600;
    result.Tables.Personal.GainedPoints = 50;
    result.Tables.Personal.GainedItemPoints = 20;
  });
  ASSERT_TRUE(Shows("Result/Earnings"));
  game.Click("Row/Table");
  game.Run(3);
  EXPECT_EQ(GameRun::TextOf("Progress/User/Gain"), "+50");
  const auto hull = GameRun::Shown("Progress/Hull")->GetComponent<LevelProgressBarView>();
  EXPECT_NEAR(hull->Bar->FirstFill->FillAmount(), 0.1f, 0.01f);
  EXPECT_NEAR(hull->Bar->SecondFill->FillAmount(), 0.3f, 0.01f);
}

TEST_F(PlayersRoad, AnAcceptedRequestBecomesAFriend) {
  game.Click("Bar/Players");
  EXPECT_EQ(GameRun::TextOf("Friends/Requests"), "2");
  game.Click("People/Friends");
  game.Run(1);
  EXPECT_EQ(Rows(), (std::set<std::string>{"Anvil", "Drifter"}));

  game.Click("Tabs/Requests");
  game.Click("Answer/Accept");
  game.Run(1);
  EXPECT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Lists().PendingIds.size(), 1u);

  game.Click("Tabs/Friends");
  game.Run(1);
  EXPECT_EQ(Rows().size(), 3u);
  EXPECT_EQ(Lists().AcceptedIds.size(), 3u);
}

TEST_F(PlayersRoad, APlayerIsFoundByHisNameAndAsked) {
  game.Click("Bar/Players");
  game.Click("People/AddFriend");
  Fill("AddFriend/Name", "nobody");
  game.Click("Name/Field/Send");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Result/Add"));

  Fill("AddFriend/Name", "badger");
  game.Click("Name/Field/Send");
  game.Click("Result/Add");
  game.Run(0.5f);
  EXPECT_TRUE(Lists().AwaitingIds.Contains(802));
}

TEST_F(PlayersRoad, AMailAddressIsConfirmedByItsCode) {
  game.Click("Bar/Settings");
  game.Click("Tabs/Account");
  game.Click("Account/ChangeMail");
  Fill("MailPopup/Address", "me@example.com");
  game.Click("Address/Field/Send");
  ASSERT_TRUE(Shows("Asking/Notice"));
  EXPECT_NE(GameRun::TextOf("Asking/Notice").find("me@example.com"), std::string::npos);

  Fill("Asking/Code", "000000");
  game.Click("Code/Field/Send");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Done/Notice"));
  Fill("Asking/Code", "123456789");  // it is cut to its length
  game.Click("Code/Field/Send");
  EXPECT_TRUE(Shows("Done/Notice"));
  EXPECT_TRUE(CurrentUser::Required().HasComponentOf<MailConfirmedMarker>());
}

TEST_F(PlayersRoad, OnlyAFreeNameIsSold) {
  game.Click("Bar/Settings");
  game.Click("Tabs/Account");
  game.Click("Account/ChangeName");
  Fill("Form/Name", "taken");
  EXPECT_FALSE(GameRun::Shown("Form/Buy")->GetComponent<Button>()->Interactable());
  Fill("Form/Name", "Falcon");
  game.Click("Form/Buy");
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Account/Name"), "Falcon");
  EXPECT_NE(GameRun::TextOf("NamePopup/Message").find("Falcon"), std::string::npos);
  EXPECT_EQ(CurrentUser::Required().GetComponentOf<SecondaryBalanceComponent>().Amount, 200);
}

TEST_F(PlayersRoad, ARoomLeadsIntoABattleAndItsResultLeadsHome) {
  BattleRoomRequestEvent request;
  request.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = 4, .SecondaryLimit = 10};
  CurrentUser::Required().ScheduleEvent(request);
  ASSERT_TRUE(Shows("Choice/SecondSide"));
  EXPECT_EQ(GameRun::TextOf("Rules/Minutes"), "10 min");
  EXPECT_EQ(GameRun::TextOf("State"), "Leader");
  EXPECT_TRUE(GameRun::Shown("Corner/InRoom"));
  game.Click("Choice/Watch");
  EXPECT_TRUE(Shows("Controls/Refusal"));

  game.Click("Choice/SecondSide");
  ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
  ASSERT_TRUE(game.Until([&] { return game.Run(0.5f), GameRun::Shown("Result/BestPlayer") != nullptr; }, 600));
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("BestPlayer/Card/Body/Name/Text"),
            CurrentUser::Required().GetComponentOf<NameTextComponent>().Text);
  EXPECT_TRUE(GameRun::Shown("BestPlayer/Vehicle/Picture")->GetComponent<RawImage>()->Texture());
  ASSERT_TRUE(Shows("Result/Earnings"));
  const auto studio = Object::FindObjectOfType<VehiclePreviewRenderer>()->PreviewRoot;
  EXPECT_EQ(studio->ChildCount(), 1);
  game.Click("Buttons/Leave");
  ASSERT_TRUE(Shows("Home/Play"));
  game.Run(0.5f);
  EXPECT_EQ(studio->ChildCount(), 0);
  EXPECT_FALSE(CurrentUser::Required().HasComponentOf<ResultComponent>());
}

}  // namespace
}  // namespace game
