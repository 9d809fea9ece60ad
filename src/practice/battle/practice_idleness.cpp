/*
 * Measures how long each person has given no sign, warns after 60 s and ends the battle for that
 * person after 75 s. Joining and activity pings renew the time in `idleSince`, and a check once a
 * second compares it with the present.
 */
#include "battle/hud/messages/battle_messages.h"
#include "battle/world/player_activity.h"
#include "practice/battle/practice_news.h"
#include "practice/practice_player.h"

namespace game {
namespace {

/// Ends the battle for a person who does nothing while other people fight, so that a bot can take over.
class PracticeIdleness : public BattleTopic {
 public:
  explicit PracticeIdleness(PracticeBattle& battle) : BattleTopic(battle) {
    Answer<ActivityPingEvent>([this](auto&, auto&) { idleSince[Battle.Speaker] = Later.Now; });
  }

  void OnJoin(PracticeFighter& person) override { idleSince[person.Client] = Later.Now; }
  void OnStart() override {
    Later.Every(1, [this] { Check(); });
  }

 private:
  static constexpr int PingInterval = 10, Patience = 60, TimeToAnswer = 15;  // seconds

  bool BlocksAPlace(const PracticeFighter& fighter) const {
    // In battles with one life, a person who has died no longer takes a place from others, and so
    // is neither counted nor watched.
    return fighter.IsPerson() && !(Rules.HasOneLife() && fighter.Result.Deaths > 0);
  }

  void Check() {
    int people = 0;
    for (const PracticeFighter& fighter : Battle.Fighters()) people += BlocksAPlace(fighter);
    for (const PracticeFighter& fighter : Battle.Fighters()) {
      if (!BlocksAPlace(fighter)) continue;
      double& since = idleSince[fighter.Client];
      // Time alone does not count. After five minutes alone, a person still has the full 60 s once
      // somebody joins.
      if (people < 2) since = Later.Now;
      const PracticeStage::Member* member = Stage.MemberOf(*fighter.Client);
      if (people >= 2 && member && member->KnowsBattle) Watch(fighter, member->Client, Later.Now - since);
    }
  }

  void Watch(const PracticeFighter& person, ServerClient& client, double idleTime) {
    ServerEntity& user = client.Get(PracticePlayer::UserId);
    if (!user.HasComponentOf<ActivityPingSettings>())
      client.Add(user, Make<ActivityPingSettings>([](auto& ping) { ping.IntervalSeconds = PingInterval; }));
    if (idleTime >= Patience + TimeToAnswer) return Battle.Quit(client);
    // The window is as long as the interval between checks, so the warning comes once: a check at
    // 60.4 s warns, the next at 61.4 s does not.
    if (idleTime < Patience || idleTime >= Patience + 1) return;
    client.Send(Make<IdleWarningEvent>([](auto& warning) { warning.SecondsLeft = TimeToAnswer; }), {&user});
    Battle.Topic<PracticeNews>().PostTo<BattleWarningText>(person, "Are you there? A bot takes over soon");
  }

  std::map<const ServerClient*, double> idleSince;  // seconds: the last sign of each person
};
BATTLE_TOPIC(180, PracticeIdleness);

}  // namespace
}  // namespace game
