#include <algorithm>

#include "menus/competitions/timed_entries_panel.h"
#include "menus/players/friend_popup.h"
#include "model/battle/mode_rules.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_players.h"

namespace game {
namespace {

/// Lets the user watch the battles of other players. The list of rooms shows them, too.
class WatchDesk : public PracticeDesk {
 public:
  explicit WatchDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<EntryWatchEvent>([this](auto&, EntityId player) {
      const OtherPlayer* other = PracticeOthers::Of(Player).Find(player);
      if (other && other->User()) Player.Watch(*other->User());
    });
    AnswerAbout<TimedEntryActionEvent>([this](auto&, EntityId entry) {  // "Watch" in the list of rooms
      if (const PracticePlayer* fighter = FighterOf(entry)) Player.Watch(*fighter);
    });
  }

  void ShareAccount() override { listed.clear(); }
  void OnSecond() override { ListBattles(); }

 private:
  static constexpr EntityId Distance = 60;  // from the id of a person to that of the person's battle

  static const PracticePlayer* FighterOf(EntityId entry) {
    for (const auto& account : PracticeAccount::All()) {
      if (account->User && account->IdForOthers() + Distance == entry) return account->User;
    }
    return nullptr;
  }

  /// Shares one entry for each battle in which other people fight.
  void ListBattles() {
    std::map<EntityId, const PracticeBattle*> running;
    for (const auto& account : PracticeAccount::All()) {
      const PracticePlayer* person = account->User;
      if (!person || person == &Player || !person->CanBeWatched()) continue;
      const auto isSame = [=](auto& other) { return other.second == person->Battle(); };
      if (std::ranges::none_of(running, isSame)) running[account->IdForOthers() + Distance] = person->Battle();
    }
    if (running == listed) return;
    for (const auto& [id, battle] : std::exchange(listed, running)) {
      if (!running.contains(id) || running[id] != battle) Client.Unshare(id);
    }
    Client.Mark<FullPrivilegeMarker>(Player.User(), !listed.empty());  // shows the button to watch
    for (const auto& [id, battle] : listed) {
      if (!Client.Find(id)) Share(id, *battle);
    }
  }
  void Share(EntityId id, const PracticeBattle& battle) {
    constexpr int countdownToEnd = 2;
    Player.Share(id, "running battle",
                 {std::make_shared<TimedEntryGroupComponent>(PracticePlayer::RoomSite),
                  Make<NoticeFilter>([&](NoticeFilter& entry) {
                    entry.Participants = entry.Capacity = battle.CountPlayers();
                    entry.ModeText = battle.Rules.HasSides() ? "teams" : std::string(NoticeFilter::NoOwnKey);
                    entry.TimerMode = countdownToEnd;
                    entry.TimerSeconds = static_cast<int>(battle.TimeLeft());
                    for (const PracticeFighter& fighter : battle.Fighters()) {
                      const bool isLeft = !battle.Rules.HasSides() || battle.TeamOf(fighter.Side) == 2;
                      if (!fighter.HasLeft)
                        (isLeft ? entry.SideOneNames : entry.SideTwoNames).push_back(fighter.Result.Name);
                    }
                  })});
  }

  std::map<EntityId, const PracticeBattle*> listed;  // battles by the id of their entry
};
PRACTICE_DESK(20, WatchDesk);

}  // namespace
}  // namespace game
