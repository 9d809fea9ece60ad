/*
 * Checks that menu counters run towards the current user's balance as time passes. A new view
 * starts from the amount the previous menu reached, as long as the same user stays signed in. A
 * separate driver gives its counter new targets without any balance.
 */
#include "menus/home/balance_counters.h"

#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/building/ui_tree.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct BalanceCounters : MenuViews {};

TEST_F(BalanceCounters, CountersFollowTheBalance) {
  auto counter = Make<SecondaryCounterView>([](GameObject& object) {
    auto view = object.GetComponent<SecondaryCounterView>();
    view->Counter = object.AddComponent<AnimatedCounterText>();
    view->Counter->Text = object.AddComponent<Text>();
    // Reserved is taken off the balance: 300 - 100 = 200, and 150 - 100 = 50 after the change.
    view->Reserved = 100;
  });
  IEntity& user = world.Entity("User");
  user.AddComponentOf<SecondaryBalanceComponent>([](auto& balance) { balance.Amount = 300; });
  user.AddComponentOf<CurrentUserComponent>();
  With(counter);
  world.Run(0.5f);
  EXPECT_EQ(counter->Counter->Text->Content(), "200");
  user.GetComponentOf<SecondaryBalanceComponent>().Amount = 150;
  // The amount is changed in place, so the event has to tell the view.
  Send<BalanceChangedEvent>(user);
  world.Run(0.5f);
  EXPECT_EQ(counter->Counter->Text->Content(), "50");
}

TEST_F(BalanceCounters, NewMenuCountsFromAmountOfPreviousMenu) {
  IEntity& user = world.Entity("User");
  user.AddComponentOf<PrimaryBalanceComponent>([](auto& balance) { balance.Amount = 300; });
  user.AddComponentOf<CurrentUserComponent>();
  // Returns the text shown before any time has passed, so the start of the count can be told from
  // its end, which is checked after half a second.
  const auto open = [&] {
    const auto view = Make<PrimaryCounterView>([](GameObject& object) {
      Ui::OwnEntity(object);  // as in the menu, the view gets its entity before the counter is enabled
      object.GetComponent<PrimaryCounterView>()->Counter = object.AddComponent<AnimatedCounterText>();
      object.GetComponent<AnimatedCounterText>()->Text = object.AddComponent<Text>();
    });
    const std::string first = view->Counter->Text->Content();
    world.Run(0.5f);
    EXPECT_EQ(view->Counter->Text->Content(), ToText(user.GetComponentOf<PrimaryBalanceComponent>().Amount));
    Object::DestroyImmediate(view->GetGameObject());
    return first;
  };
  EXPECT_EQ(open(), "0");
  user.GetComponentOf<PrimaryBalanceComponent>().Amount = 350;
  EXPECT_EQ(open(), "300");
  // Losing the marker drops the remembered amount, so the next count starts from 0 and not from
  // 350.
  user.RemoveComponentOf<CurrentUserComponent>();  // another player signs in
  user.AddComponentOf<CurrentUserComponent>();
  EXPECT_EQ(open(), "0");
}

TEST_F(BalanceCounters, RandomCounterKeepsChanging) {
  auto driver = Make<RandomCounterDriver>([](GameObject& object) {
    object.AddComponent<Animator>();
    auto counter = object.AddComponent<DeltaCounterView>();
    counter->Label = object.AddComponent<Text>();
    object.GetComponent<RandomCounterDriver>()->Counter = counter;
  });
  // The target is still 0 after 1.9 seconds; each further 9.2 seconds have to bring a new one.
  world.Run(1.9f);
  EXPECT_EQ(driver->Counter->Target, 0);
  for (int round = 0; round < 2; ++round) {
    const std::int64_t before = driver->Counter->Target;
    world.Run(9.2f);
    EXPECT_NE(driver->Counter->Target, before);
  }
}

}  // namespace
}  // namespace game
