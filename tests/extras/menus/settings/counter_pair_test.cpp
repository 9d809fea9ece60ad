#include "extras/menus/settings/counter_pair.h"

#include "menus/settings/settings_pages.h"
#include "model/user/current_user.h"
#include "ui/numbers/animated_counter_text.h"

using namespace game;
using namespace test;

namespace {

using CounterPair = SettingsPages;

TEST_F(CounterPair, ViewShowsSumOfUsersAmounts) {
  auto view = Make([](GameObject& object) {
    Ui::OwnEntity(object);
    auto view = object.AddComponent<CounterPairView>();
    view->ShowsSecond = true;
    view->Counter = object.AddComponent<AnimatedCounterText>();
    view->Counter->Text = object.AddComponent<Text>();
    return view;
  });
  view->SetImmediate(0);
  auto& pair = Lobby->AddComponentOf<CounterPairComponent>();
  CounterPairAddEvent add;
  add.First = 2;
  add.Second = 5;
  for (int i = 0; i < 2; ++i) Lobby->ScheduleEvent(add);
  EXPECT_EQ(pair.First, 4);
  EXPECT_EQ(view->Value(), 0) << "they are somebody else's";
  Lobby->AddComponentOf<CurrentUserComponent>();
  Lobby->ScheduleEvent(add);
  EXPECT_EQ(view->Value(), 15);
  Engine().ScheduleEventOfType<CounterPairClearEvent>(*Lobby);
  EXPECT_EQ(pair.Second, 0);
}

}  // namespace
