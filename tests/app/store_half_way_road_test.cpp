/*
 * Leaves screens of the store and the home menu in the middle of an action and checks that they
 * look untouched afterwards. The fixture waits for the home screen and lets the desk fill the
 * account, so that the places to visit exist. Each test then walks a table of steps: it takes a
 * picture of the fresh screen as a set of strings, goes to the place, begins the action, goes home
 * and compares a second picture with the first.
 */
#include <gmock/gmock.h>

#include "app/game_run.h"
#include "menus/daily/daily_entries.h"
#include "menus/savings/savings_group.h"
#include "menus/stages/icon_scatter_panel.h"
#include "menus/stages/stage_components.h"
#include "menus/stages/stage_screen.h"
#include "model/user/user_components.h"
#include "platform/core/pattern.h"
#include "platform/machine/testing.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"
#include "practice/practice_desk.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

/// Shares a savings group, a daily task and an expedition, which usually need some battles first.
class StoreHalfWayDesk : public PracticeDesk {
 public:
  // Set by each new desk, so the fixture reaches the one that its own machine has just created.
  static inline StoreHalfWayDesk* Latest = nullptr;
  explicit StoreHalfWayDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  void Fill() {
    for (EntityId id : {EntityId(970), EntityId(971), PracticePlayer::UserId}) {
      if (id != PracticePlayer::UserId)
        Player.Share(id, "saver", {Make<NameTextComponent>([](auto& name) { name.Text = "Ann"; })});
      ServerEntity& saver = id == PracticePlayer::UserId ? Player.User() : Client.Get(id);
      Client.Add(saver, std::make_shared<PoolGroupComponent>(id));
      Client.Add(saver, Make<PoolMemberComponent>());
      // With a goal of 10, member 970 is still below it with 4, and the other two are past it with
      // 20.
      Client.Add(saver, Make<OwnAmountComponent>([&](auto& own) { own.Amount = id == 970 ? 4 : 20; }));
      Client.Add(saver, Make<GoalComponent>([](auto& goal) { goal.Amount = 10; }));
    }
    Client.Add(Player.User(), Make<PoolRangeComponent>([](auto& range) { range.Most = 50; }));
    Player.Share(972, "task",
                 {Make<DailyEntryMarker>(), Make<EntryLevelComponent>(),
                  Make<EntryProgressComponent>([](auto& progress) { progress.Maximum = 3; })});
    Player.Share(973, "maps", {Make<StageLayouts>([](auto& maps) {
                   maps.First = maps.Second = {{{.EntryId = 1, .CountA = 50}, {.EntryId = 2, .CountA = 50}}, {1}};
                 })});
    Player.Share(974, "expedition",
                 {Make<LayoutNumberComponent>([](auto& layout) { layout.Value = 1; }),
                  Make<StageAccessComponent>(
                      [](auto& access) { access.Counters.Add(std::string(StageAccessComponent::CounterKey), 3); }),
                  Make<StageComponent>(), Make<CollectedComponent>(), Make<StageTimerComponent>()});
  }
};
PRACTICE_DESK(97, StoreHalfWayDesk);

class StoreHalfWayRoad : public testing::Test {
 protected:
  StoreHalfWayRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
    // Fill adds components to the user entity, so it has to wait until the player is signed in and
    // the home screen is shown.
    StoreHalfWayDesk::Latest->Fill();
    game.Run(0.5f);
  }

  /// Lists all visible objects with their texts, and the state of switches.
  static std::set<std::string> Picture() {
    // A set, so objects with equal path and text count once. It is also sorted, which the
    // comparison in Difference requires.
    std::set<std::string> parts;
    for (const auto& place : Object::FindObjectsOfType<RectTransform>()) {
      std::string part;
      for (Ref<Transform> at = place; at; at = at->Parent()) part = "/" + at->Name() + part;
      if (part.find("/Banners/") != std::string::npos) continue;  // banners change by themselves
      if (const auto text = place->GetComponent<Text>()) {        // numbers are removed: times change
        const bool isTyped = static_cast<bool>(place->GetComponentInParent<InputField>());
        // Typed text keeps its digits, since a card number left in a field has to show up;
        // elsewhere "12:30" becomes ":".
        part += ": " + (isTyped ? text->Content() : TextPattern("[0-9]+").Replace(text->Content(), ""));
      }
      if (const auto toggle = place->GetComponent<Toggle>()) part += toggle->IsOn() ? " on" : " off";
      parts.insert(part);
    }
    return parts;
  }
  // Gives the parts that are in just one of the two pictures, at most five; an empty result means
  // that the pictures agree.
  static std::vector<std::string> Difference(const std::set<std::string>& a, const std::set<std::string>& b) {
    std::vector<std::string> difference;
    std::ranges::set_symmetric_difference(a, b, std::back_inserter(difference));
    difference.resize(std::min<std::size_t>(difference.size(), 5));  // the first ones are enough
    return difference;
  }
  static void Type(std::string_view input, std::string_view text) {
    ASSERT_TRUE(GameRun::Shown(input)) << input;
    const Ref<InputField> field = GameRun::Shown(input)->GetComponentInChildren<InputField>();
    field->Select();
    field->SetText(text);
  }
  // Waits on both sides of the click: before it for the list to fill, after it for the result. A
  // missing path ends only this method, not the test.
  void ClickChild(std::string_view path, int index) {
    game.Run(0.5f);
    ASSERT_TRUE(GameRun::Shown(path)) << path;
    platform::Click(GameRun::Shown(path)->GetTransform()->GetChild(index)->GetGameObject());
    game.Run(0.5f);
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

struct Step {
  const char* Name;
  // The store test clicks the first button before it takes the fresh picture; the home test takes
  // the picture before all of them.
  std::vector<const char*> Way;  // buttons that lead to the place
  std::function<void()> Begin;
};

TEST_F(StoreHalfWayRoad, ReopenedStoreIsInItsOriginalState) {
  const auto menu = ScreenStateManager::Instance();
  const Step steps[] = {
      {"a page", {"Tabs/Featured"}, [&] { PressMouse(0); }},
      {"a list of regions", {"Tabs/Money", "Region/Change"}, [&] { Type("Regions/Search", "f"); }},
      {"the catalogue", {"Tabs/Money", "OpenCatalogue"}, [] {}},
      {"a payment",
       {"Tabs/Money", "OpenCatalogue"},
       [&] {
         ClickChild("Catalogue/Content", 1);
         ClickChild("Methods/List", 0);
         Type("CardForm/Number", "4111");
       }},
      {"a purchase",
       {"Tabs/Money", "Offers/Offer411"},
       [&] {
         ClickChild("Methods/Entries", 1);
         Type("Card/Number", "4111");
       }},
      {"an exchange", {"Tabs/Exchange"}, [&] { Type("Form/Spend", "7"); }},
      {"a question", {"Tabs/Exchange", "Form/Confirm"}, [] {}},
  };
  for (const Step& step : steps) {
    menu->ClearHistoryAndGoHome();
    game.Click("Bar/Store");
    game.Click(step.Way[0]);
    game.Run(1);
    const auto fresh = Picture();
    for (std::size_t i = 1; i < step.Way.size(); ++i) game.Click(step.Way[i]);
    game.Run(0.5f);
    step.Begin();
    game.Run(0.2f);
    // Leaves without finishing or undoing the step; nothing typed, chosen or opened may survive
    // this.
    menu->ClearHistoryAndGoHome();
    game.Run(0.5f);
    // Belongs to the first step, which leaves the store with the button still pressed.
    ReleaseMouse(0);
    EXPECT_FALSE(BackOverride::IsTaken()) << step.Name;
    // No tab is clicked this time: the store has to come back by itself on the tab of the fresh
    // picture.
    game.Click("Bar/Store");
    game.Run(1);
    EXPECT_THAT(Difference(fresh, Picture()), testing::IsEmpty()) << step.Name;
  }
}

TEST_F(StoreHalfWayRoad, ReopenedHomeScreenIsInItsOriginalState) {
  const auto menu = ScreenStateManager::Instance();
  const Step steps[] = {
      {"tasks", {"Activities/Open"}, [] {}},
      {"savings", {"Activities/Savings"}, [&] { ClickChild("Savings (copy)/Members/Content", 0); }},
      {"an expedition",
       {"StageTile/Open"},
       [&] {
         // The icons of the map are read next, so the screen gets a second to build them.
         game.Run(1);
         const auto map = GameRun::Shown("Stages/Screen")->GetComponent<StageScreen>()->Map;
         platform::Click(map->Icons.at(0)->ChosenToggle);
       }},
  };
  game.Click("Activities/Open");
  game.Click("Content/Close");  // closes the list, so that it has no new entries
  for (const Step& step : steps) {
    game.Run(1);
    const auto fresh = Picture();
    for (const char* way : step.Way) game.Click(way);
    game.Run(0.5f);
    step.Begin();
    game.Run(0.5f);
    // Goes through another entry of the menu first, so that the place is left by a change of
    // screen and not only by going home.
    menu->OpenStateThreeEntry();
    game.Run(1);
    menu->ClearHistoryAndGoHome();
    game.Run(1);
    EXPECT_FALSE(BackOverride::IsTaken()) << step.Name;
    EXPECT_THAT(Difference(fresh, Picture()), testing::IsEmpty()) << step.Name;
    // Opens the place a second time and leaves it by back steps until none is left, so that the
    // next step takes its picture with everything closed.
    for (const char* way : step.Way) game.Click(way);
    while (BackOverride::Run()) game.Run(0.5f);
  }
}

}  // namespace
}  // namespace game
