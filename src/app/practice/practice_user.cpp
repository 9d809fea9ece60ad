#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

/// The player himself.
class UserDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    NamedComponents user;
    user.Join("PlayerGroupComponent", PracticePlayer::UserId)
        .Add("CurrentUserComponent")
        .Add("NameTextComponent", {Player.Login});
    user.Add("PointsComponent", {"1200"}).Add("LevelComponent", {"3"});
    user.Add("LevelTableComponent", {"0,200,500,1000,2000,4000"}).Add("UserProgressComponent", {"3"});
    user.Add("PrimaryBalanceComponent", {"5000"}).Add("SecondaryBalanceComponent", {"300"});
    user.Add("SourceLevelComponent", {"3"}).Add("SourceBalanceComponent").Add("SourceModeComponent", {"1"});
    user.Add("BlockListComponent").Add("TutorialStepNamesComponent");
    Player.Share(PracticePlayer::UserId, "user", user.List);
  }
};
PRACTICE_DESK(1, UserDesk);

}  // namespace
}  // namespace game
