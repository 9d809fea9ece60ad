/*
 * Builds a list of the battles that other signed-in people fight, and takes the user into one of
 * them on request. Each second, the desk collects the running battles from all accounts, removes
 * entries that have ended and adds or updates the rest. An entry's id is derived from a person's
 * id, so a click on it can be traced back to a fighter without a table.
 */
#include <algorithm>

#include "menus/competitions/timed_entries_panel.h"
#include "menus/players/friend_popup.h"
#include "model/battle/mode_rules.h"
#include "practice/battle/practice_battle.h"
#include "practice/battle/practice_score.h"
#include "practice/practice_players.h"

namespace game {
namespace {

/// Lets the user watch the battles of other players. The list of rooms shows them, too.
class WatchDesk : public PracticeDesk {
 public:
  explicit WatchDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<EntryWatchEvent>([this](auto&, EntityId player) {
      const OtherPlayer* other = PracticeOthers::Of(Player).Find(player);
      // A known player can be signed out, and then there is nobody to watch.
      if (other && other->User()) Player.Watch(*other->User());
    });
    AnswerAbout<TimedEntryActionEvent>([this](auto&, EntityId entry) {  // "Watch" in the list of rooms
      if (const PracticePlayer* fighter = FighterOf(entry)) Player.Watch(*fighter);
    });
  }

  void ShareAccount() override { listed.clear(); }
  void OnSecond() override { ListBattles(); }

 private:
  // A person with the id 7000 gets the entry 7060, and FighterOf finds the person again by the
  // same addition.
  static constexpr EntityId Distance = 60;  // from the id of a person to that of the person's battle

  static const PracticePlayer* FighterOf(EntityId entry) {
    for (const auto& account : PracticeAccount::All()) {
      if (account->User && account->IdForOthers() + Distance == entry) return account->User;
    }
    return nullptr;
  }

  /// Shares one entry for each battle in which other people fight, and keeps it up to date.
  void ListBattles() {
    std::map<EntityId, const PracticeBattle*> running;
    for (const auto& account : PracticeAccount::All()) {
      const PracticePlayer* person = account->User;
      if (!person || person == &Player || !person->CanBeWatched()) continue;
      const auto isSame = [=](auto& other) { return other.second == person->Battle(); };
      // A battle is listed once, under the first of its people in the order of the accounts. If
      // that person leaves, the battle moves to the id of another one, so the old entry disappears
      // and a new one is shared.
      if (std::ranges::none_of(running, isSame)) running[account->IdForOthers() + Distance] = person->Battle();
    }
    // Takes the ids of the last round and leaves the list empty, so that the loop below can fill
    // it again.
    for (EntityId id : std::exchange(listed, {})) {
      if (!running.contains(id)) Client.Unshare(id);
    }
    for (const auto& [id, battle] : running) {
      listed.push_back(id);
      List(id, Describe(*battle));
    }
    Client.Mark<FullPrivilegeMarker>(Player.User(), !listed.empty());  // shows the button to watch
  }
  void List(EntityId id, const NoticeFilter& battle) {
    ServerEntity* known = Client.Find(id);
    if (!known) {
      Player.Share(id, "running battle",
                   {std::make_shared<TimedEntryGroupComponent>(PracticePlayer::RoomSite),
                    std::make_shared<NoticeFilter>(battle)});
      return;
    }
    // The remaining time is left out on purpose: it differs nearly every second and would cause a
    // change each time. It is still updated whenever a name or a score changes.
    const auto newsOf = [](const NoticeFilter& entry) {
      return std::tie(entry.SideOneNames, entry.SideTwoNames, entry.SideOneScore, entry.SideTwoScore);
    };
    if (newsOf(known->GetComponentOf<NoticeFilter>()) != newsOf(battle))
      Client.Change<NoticeFilter>(*known, [&](auto& entry) { entry = battle; });
  }
  static NoticeFilter Describe(const PracticeBattle& battle) {
    constexpr int countdownToEnd = 2;
    NoticeFilter entry;
    entry.Participants = entry.Capacity = battle.CountPlayers();
    entry.ModeText = battle.Rules.HasSides() ? "teams" : std::string(NoticeFilter::NoOwnKey);
    entry.TimerMode = countdownToEnd;
    entry.TimerSeconds = static_cast<int>(battle.TimeLeft());
    // Without sides, everybody goes into the first list. Otherwise the side that plays as team 2
    // comes first, whichever number it has, and its names and score stay together.
    const auto isLeft = [&](int side) { return !battle.Rules.HasSides() || battle.TeamOf(side) == 2; };
    for (const PracticeFighter& fighter : battle.Fighters()) {
      if (!fighter.HasLeft)
        (isLeft(fighter.Side) ? entry.SideOneNames : entry.SideTwoNames).push_back(fighter.Result.Name);
    }
    // Without sides the loop doesn't run, and the scores keep their defaults.
    for (int side = 1; battle.Rules.HasSides() && side <= 2; ++side)
      (isLeft(side) ? entry.SideOneScore : entry.SideTwoScore) = battle.Topic<PracticeScore>().Of(side);
    return entry;
  }

  std::vector<EntityId> listed;  // entries of the running battles
};
PRACTICE_DESK(20, WatchDesk);

}  // namespace
}  // namespace game
