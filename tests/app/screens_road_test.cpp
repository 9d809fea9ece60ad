/*
 * Drives the game on a practice machine through its menu, sign-in, battle, result, loading and
 * spectator screens and hands each one under a name to a check of the screen. The fixture
 * ScreensRoad starts the game and waits for the home screen, and its menu walk follows a table of
 * clicks that begin there. The German fixture also makes the server's values very large, so that
 * long words and numbers meet narrow places. Its switch is static and has to be set before the
 * practice machine is built.
 */
#include <gtest/gtest.h>

#include "app/autopilot/self_sign_in.h"
#include "app/battle_run.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "menus/results/result_tables.h"
#include "model/battle/player.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "practice/practice_desk.h"
#include "services/config/language_setting.h"
#include "support/screen_check.h"
#include "ui/text_input/text_focus.h"

namespace test {
namespace {

using Way = std::vector<std::string_view>;

class ScreensRoad : public testing::Test {
 protected:
  // The members are built before this body runs, so the language is set after GameRun exists but
  // before Until lets the game go on. EXPECT is needed because fatal assertions cannot be used in
  // a constructor.
  explicit ScreensRoad(std::string_view language = game::LanguageSetting::English) {
    game::LanguageSetting::Set(language);
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    run.Run(2);
  }

  void LookAtTheMenu(const std::string& kind = "");

  // Has to stand before run, which is built from it and must be destroyed first.
  PracticeMachine machine;
  GameRun run{machine};
};

/// Replaces shared values by the longest possible ones: names with 20 letters, balances with nine digits.
class LargeDesk : public game::PracticeDesk {
 public:
  static inline bool IsOpen = false;
  static constexpr const char* Name = "Wolkenkuckucksheimer";

  explicit LargeDesk(game::PracticePlayer& player) : PracticeDesk(player) {
    if (!IsOpen) return;
    // The hook is used for its side effect: it enlarges the component in place and then answers
    // false, so nothing is concealed. An entity without such a component is passed over.
    Client.Faults.Conceals = [](const game::ServerEntity& entity, const game::ClassInfo& type) {
      if (game::IComponent* component = entity.TryGetComponent(type)) Enlarge(*component);
      return false;
    };
  }

 private:
  static void Enlarge(game::IComponent& component) {
    Put(component, &game::NameTextComponent::Text, Name);
    Put(component, &game::NameComponent::Name, Name);
    Put(component, &game::LevelComponent::Level, 99);
    Put(component, &game::PointsComponent::Points, 123456789);
    Put(component, &game::PrimaryBalanceComponent::Amount, 987654321);
    Put(component, &game::SecondaryBalanceComponent::Amount, 987654321);
    Put(component, &game::OwnedQuantityComponent::Quantity, 999);
  }
  // The type_identity_t keeps the value out of the deduction, so Value comes from the field alone.
  // Otherwise 99 or the const char* Name would have to match the field's type exactly instead of
  // being converted to it.
  template <class T, class Value>
  static void Put(game::IComponent& component, Value T::* field, std::type_identity_t<Value> value) {
    if (auto* one = dynamic_cast<T*>(&component)) one->*field = std::move(value);
  }
};
PRACTICE_DESK(99, LargeDesk);

class GermanScreensRoad : public ScreensRoad {
 protected:
  // The comma expression raises the flag and then yields the language. Base arguments are
  // evaluated before the base class builds its members, so the flag already stands when the
  // machine is constructed; in this constructor's body it would come too late.
  GermanScreensRoad() : ScreensRoad((LargeDesk::IsOpen = true, game::LanguageSetting::German)) {}
  // The static flag outlives the fixture, so without this a later ScreensRoad test in the same
  // process would get the large values too.
  ~GermanScreensRoad() override { LargeDesk::IsOpen = false; }
};

TEST_F(ScreensRoad, EveryMenuScreenIsReadable) { LookAtTheMenu(); }

TEST_F(GermanScreensRoad, GermanTextsFitIntoTheMenu) { LookAtTheMenu("german-"); }

/// Fails if a number on the screen has the format of another language.
void CheckNumbers(const std::string& screen) {
  if (platform::Culture::Current().Decimal != ",") return;
  // Finds a point followed by one or two digits, or a comma followed by exactly three. So 1.5 and
  // 1,234 are reported, while 12.345 and 1,5 pass; the lookaheads prevent a match on the beginning
  // of a longer number.
  const platform::TextPattern english(R"(\d\.\d\d?(?!\d)|\d,\d\d\d(?!\d))");
  for (const auto& text : platform::Object::FindObjectsOfType<platform::Text>())
    EXPECT_FALSE(english.IsMatch(text->Content())) << screen << ": " << text->Content();
}

void ScreensRoad::LookAtTheMenu(const std::string& kind) {
  // Each way starts at home, because the loop below returns there after every screen; an empty way
  // is the home screen itself. A button may lie on a page that the one before it opened.
  const std::pair<const char*, Way> screens[] = {
      {"home", {}},
      {"garage", {"Bar/Garage"}},
      {"hulls", {"Bar/Garage", "Sections/Hulls"}},
      {"weapons", {"Bar/Garage", "Sections/Weapons"}},
      {"looks", {"Bar/Garage", "Sections/Looks"}},
      {"upgrades", {"Bar/Garage", "Sections/Looks", "Views/Upgrades"}},
      {"boosts", {"Bar/Garage", "Sections/Boosts"}},
      {"offers", {"Bar/Garage", "Sections/Offers"}},
      {"modules", {"Bar/Modules"}},
      {"store", {"Bar/Store"}},
      {"gems", {"Bar/Store", "Tabs/Money"}},
      {"catalogue", {"Bar/Store", "Tabs/Money", "OpenCatalogue"}},
      {"regions", {"Bar/Store", "Tabs/Money", "Region/Change"}},
      {"payment", {"Bar/Store", "Tabs/Money", "Offers/Offer411"}},
      {"containers", {"Bar/Store", "Tabs/Containers"}},
      {"exchange", {"Bar/Store", "Tabs/Exchange"}},
      {"players", {"Bar/Players"}},
      {"friends", {"Bar/Players", "People/Friends"}},
      {"add-friend", {"Bar/Players", "People/AddFriend"}},
      {"profile", {"Bar/Players", "People/MyProfile"}},
      {"settings", {"Bar/Settings"}},
      {"settings-game", {"Bar/Settings", "Tabs/Game"}},
      {"settings-language", {"Bar/Settings", "Tabs/Language"}},
      {"settings-keys", {"Bar/Settings", "Tabs/Keys"}},
      {"settings-link", {"Bar/Settings", "Tabs/Link"}},
      {"settings-account", {"Bar/Settings", "Tabs/Account"}},
      {"mail", {"Bar/Settings", "Tabs/Account", "Account/ChangeMail"}},
      {"password", {"Bar/Settings", "Tabs/Account", "Account/ChangePassword"}},
      {"name", {"Bar/Settings", "Tabs/Account", "Account/ChangeName"}},
      {"battle", {"Bar/Battle"}},
      {"rooms", {"Bar/Battle", "Rooms/List"}},
      {"new-room", {"Bar/Battle", "Rooms/New"}},
      {"quit", {"Bar/Quit"}},
      {"sign-out", {"Bar/SignOut"}},
      {"chat", {"Chat/Open"}},
  };
  for (const auto& [name, way] : screens) {
    for (auto button : way) run.Click(button);
    run.Look(kind + name);
    CheckNumbers(kind + name);
    // While a text field has the focus, it uses up the first Escape. The short run in between lets
    // the second one count as a new key press for the popup.
    if (game::TextFocus::IsEditingText()) {
      platform::Tap(platform::KeyCode::Escape);  // only ends typing
      run.Run(0.1f);
    }
    platform::Tap(platform::KeyCode::Escape);  // closes a popup, if there is one
    run.Run(0.5f);
    run.Click("Bar/Home");
  }
}

TEST_F(ScreensRoad, SignInScreensAreReadable) {
  game::PracticeAccess::SignsInByItself() = false;
  for (auto button : {"Bar/SignOut", "SignOutDialog/Answers/Yes"}) run.Click(button);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  run.Look("sign-in");
  run.Click("NewAccount");
  run.Look("register");
}

TEST_F(ScreensRoad, BattleDisplaysAreReadable) {
  run.Click("Home/Play");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Hud") && GameRun::Shown("Vehicle/Health"); }));
  run.Run(1);
  run.Look("battle-start");
  run.Run(8);
  // Leaving comes last, after the key list and the chat have been closed again in their own
  // rounds.
  const std::pair<const char*, platform::KeyCode> displays[] = {{"battle-keys", platform::KeyCode::Tab},
                                                                {"battle-scores", platform::KeyCode::Backslash},
                                                                {"battle-chat", platform::KeyCode::Return},
                                                                {"battle-leave", platform::KeyCode::Escape}};
  for (auto [name, key] : displays) {
    platform::Tap(key);
    run.Run(0.5f);
    run.Look(name);
    if (key == platform::KeyCode::Tab) platform::Tap(key);  // closes the list, so that Escape can leave
    if (key == platform::KeyCode::Return) platform::Type("good luck\r");
    run.Run(0.1f);
  }
}

TEST_F(GermanScreensRoad, GermanTextsFitIntoTheBattleDisplay) {
  run.Click("Home/Play");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Hud") && GameRun::Shown("Vehicle/Health"); }));
  run.Run(1);
  run.Look("german-battle-start");
  run.Run(8);
  platform::Tap(platform::KeyCode::Tab);
  run.Run(0.5f);
  run.Look("german-battle-keys");
}

TEST_F(GermanScreensRoad, StandingHasMarginsInABattleWithoutSides) {
  machine.Server.Player().EnterBattle({.Mode = game::BattleModeKind::FreeForAll});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Hud") && GameRun::Shown("Vehicle/Health"); }));
  run.Run(1);
  run.Look("german-standing");
  // Corner 0 lies on the left edge and corner 2 on the right. The object has to be on the screen,
  // since the result of Shown is dereferenced.
  const auto sideOf = [](std::string_view name, int corner) {
    return platform::Cast<platform::RectTransform>(*GameRun::Shown(name)->GetTransform()).GetWorldCorners()[corner].X;
  };
  EXPECT_EQ(run.TextOf("Texts/Caption"), "Platz");
  // If the strip began at 20, the caption would have to begin beyond 26. On the right edge the
  // operands change places, because there the strip has the larger value.
  EXPECT_GT(sideOf("Texts/Caption", 0) - sideOf("Strip/Left", 0), 6);
  EXPECT_GT(sideOf("Texts/Score", 0) - sideOf("Strip/Right", 0), 6);
  EXPECT_GT(sideOf("Strip/Right", 2) - sideOf("Texts/Remainder", 2), 6);
}

TEST_F(GermanScreensRoad, GermanTextsFitIntoTheResult) {
  game::ServerClient& server = machine.Server.Player().Client;
  game::ServerEntity& user = machine.Server.Player().User();
  auto result = std::make_shared<game::ResultComponent>();
  game::IdLookupTables& tables = result->Tables;
  for (std::vector<game::ResultRecord>* side : {&tables.ListB, &tables.ListA}) {
    for (int i = 0; i < 8; ++i) {
      // The first record of ListB is the user's own. The others take 801 plus the size before the
      // push, so the second record of ListB gets 802 and the first of ListA 801.
      const game::EntityId id = side == &tables.ListB && i == 0 ? user.Id() : 801 + static_cast<int>(side->size());
      side->push_back({.RecordId = id,
                       .Name = LargeDesk::Name,
                       .Priority = 12345,
                       .ItemIdA = 105,
                       .ItemIdB = 107,
                       .ItemIdC = 100,
                       .ItemIdD = 103,
                       .Level = 99,
                       .Kills = 999,
                       .Assists = 999,
                       .Deaths = 999,
                       .Damage = 123456});
    }
  }
  tables.KindCode = 1;
  tables.Mode = game::BattleModeKind::Teams;
  tables.MapId = 600;
  tables.OwnSide = 2;
  tables.ScoreA = tables.ScoreB = 12345;
  tables.Personal.Points = 123456789;
  tables.Personal.GainedPoints = tables.Personal.GainedItemPoints = 12345;
  server.Add(user, result);
  run.Run(3);
  run.Look("german-result");
  run.Click("Row/Earnings");
  run.Look("german-result-earnings");
  run.Click("Row/Table");
  run.Look("german-result-table");
}

TEST_F(ScreensRoad, LoadingScreenAndWreckDisplayAreReadable) {
  run.Click("Home/Play");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("LoadingScreen/Caption") != nullptr; }));
  for (auto [width, height] : {std::pair{1920, 1080}, {1280, 720}}) {  // one frame each, because the screen closes soon
    platform::Resize(width, height);
    run.Frame();
    EXPECT_TRUE(GameRun::Shown("LoadingScreen/Caption"));
    test::CheckScreen(platform::FormatText("loading-{0}", width));
  }

  // The own wreck has both drive input and the destroyed mark. IsRunning is asked first, so that
  // Select is not called without a running engine.
  const auto isWreck = [] {
    struct WreckNode : game::Node {
      game::Has<game::DriveInputComponent> Own;
      game::Has<game::DestroyedComponent> Wreck;
    };
    return game::EngineState::IsRunning() && !game::IEngine::Select<WreckNode>().empty();
  };
  ASSERT_TRUE(run.Until([] { return game::IEngine::Select<DrivingNode>().size() == 1; }));
  // A weapon has the id of its vehicle plus 100. If the own vehicle were 201, its weapon would be
  // 301, and 304 would belong to another vehicle.
  const game::EntityId own = game::IEngine::NodesOfType<DrivingNode>()[0].Entity->Id(), weaponOfAnEnemy = own + 103;
  game::ServerClient& server = machine.Server.Player().Client;
  // With one point of health left a single hit is enough, and the shot goes straight to the server
  // instead of waiting for an enemy to fire.
  server.Change<game::HealthComponent>(server.Get(own), [](auto& health) { health.Value = 1; });
  game::HitListEvent shot;
  shot.Hits.emplace_back().Entity = server.Get(own).Share();
  server.OnEvent(shot, {server.Get(weaponOfAnEnemy).Share()});
  ASSERT_TRUE(run.Until(isWreck, 300));
  run.Run(1);  // until the news is fully visible
  run.Look("wreck");
  EXPECT_TRUE(isWreck());
}

TEST_F(ScreensRoad, SpectatorDisplayIsReadable) {
  const game::EntityId vehicle = EnterBattle(run).Id();
  run.Run(1);
  EXPECT_EQ(GameRun::Shown("Vehicle/Slots")->GetComponent<platform::CanvasGroup>()->Alpha, 1);
  for (game::EntityId part : {vehicle + 100, vehicle}) machine.Server.Player().Client.Unshare(part);  // the gun first
  ASSERT_TRUE(run.Until([] { return game::IEngine::Select<DrivingNode>().empty(); }, 300));
  platform::Tap(platform::KeyCode::Period);
  run.Run(2);
  // The gauge has to be gone, whereas the slots stay on the screen with an alpha of zero, so Shown
  // must still find them.
  EXPECT_FALSE(GameRun::Shown("Health/Gauge")) << "the spectator has no health";
  EXPECT_EQ(GameRun::Shown("Vehicle/Slots")->GetComponent<platform::CanvasGroup>()->Alpha, 0)
      << "the spectator has no slots";
  run.Look("watching");
  // Each tap of M moves on to the next way of watching, so the names have to keep this order.
  for (const char* mode : {"orbit", "flight"}) {
    platform::Tap(platform::KeyCode::M);
    run.Run(1);
    run.Look(platform::FormatText("watching-{0}", mode));
  }
}

}  // namespace
}  // namespace test
