#include "extras/menus/rewards/follow_up_swap.h"

#include "menus/upgrades/module_fixture.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/building/ui_tree.h"

namespace {

struct FollowUps : ModuleFixture {
  FollowUps() : ModuleFixture({"FollowUpSystem"}) { User.AddComponentOf<CurrentUserComponent>(); }
  IEntity& User = World.Entity("user");
};

TEST_F(FollowUps, ActionRunsAfterDelay) {
  int runs = 0;
  auto swap = World.Make<FollowUpSwap>([&](FollowUpSwap& made, GameObject& object) {
    made.Waiting = Ui::Hidden(object, "Waiting"), made.Done = Ui::Child(object, "Done");
    made.Delay = 1;
    made.Action = [&] { ++runs; };
    Ui::OwnEntity(object);
  });
  World.Run(0.8f);
  EXPECT_TRUE(IsShown(swap->Waiting) && !IsShown(swap->Done) && runs == 0);
  World.Run(0.4f);
  EXPECT_TRUE(!IsShown(swap->Waiting) && IsShown(swap->Done) && runs == 1);

  User.AddComponentOf<PrimaryBalanceComponent>();
  auto& balance = User.AddComponentOf<SecondaryBalanceComponent>();
  for (int amount : {0, 1}) {
    balance.Amount = amount;
    World.Engine().ScheduleEventOfType<FollowUpDecideFollowUpEvent>(*WidgetTree::EntityAround(*swap));
    EXPECT_EQ(std::pair(World.Count("FollowUpRefusedEvent"), World.Count("FollowUpRequestedEvent")),
              std::pair(1, amount));
  }
}

}  // namespace
