#include <algorithm>

#include "account/chat/chat_message.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/messages/player_news.h"
#include "battle/world/activity_pings.h"
#include "practice/battle/practice_objects.h"
#include "practice/practice_player.h"
#include "practice/practice_words.h"

namespace game {
namespace {

/// Ends the battle for people who do nothing while others need their place. A person who is alone can take a break.
class PracticeIdle : public BattleTopic {
 public:
  explicit PracticeIdle(PracticeBattle& battle) : BattleTopic(battle) {
    Answer<ActivityPingEvent>([this](auto&, auto&) {
      const PracticeFighter* person = Battle.FighterOf(*Battle.Speaker);
      if (!person) return;
      Withdraw(people[person->Number]);
      people[person->Number] = {Later.Now};
    });
  }

  void OnReady() override {
    Later.Every(1, [this] { WatchPeople(); });
  }

 private:
  static constexpr double Patience = 60, TimeToAnswer = 15;  // seconds

  struct State {
    double ActiveAt = 0;   // seconds
    EntityId Warning = 0;  // entity with the warning; 0 without one
  };

  void WatchPeople() {
    const bool areSeveral = std::ranges::count_if(Battle.Fighters(), &PracticeFighter::IsPerson) > 1;
    if (!areSeveral) {
      for (const auto& [number, state] : people) Withdraw(state);
      return people.clear();
    }
    for (const PracticeStage::Member& member : Stage.Members()) {
      const PracticeFighter* person = Battle.FighterOf(member.Client);
      const bool needsPlace = person && !(Rules.HasOneLife() && person->Result.Deaths > 0);
      if (needsPlace) Watch(member.Client, *person);
    }
  }

  void Watch(ServerClient& client, const PracticeFighter& person) {
    constexpr int interval = 10;  // seconds between two messages of an active player
    ServerEntity& user = client.Get(PracticePlayer::UserId);
    client.Mark<ActivityPingSettings>(user, true, [](auto& pings) { pings.IntervalSeconds = interval; });
    State& state = people.try_emplace(person.Number, State{Later.Now}).first->second;
    const double idle = Later.Now - state.ActiveAt;
    if (idle >= Patience + TimeToAnswer) return End(client);
    if (idle < Patience || state.Warning != 0) return;
    client.Send(Make<IdleWarningEvent>([](auto& warning) { warning.SecondsLeft = TimeToAnswer; }), {&user});
    // On the status line, where the text stays until the person answers. Other news would push it out of the feed.
    const auto text = Make<StatusTextComponent>(
        [&](auto& status) { status.Text = PracticeWords::Translated(client, "Press a key to stay in the battle"); });
    state.Warning = Battle.Topic<PracticeObjects>().ShareFor(TimeToAnswer, {text}, "warning", person.PlayerId()).Id();
    Stage.Send(Make<PlayerAwayEvent>(), {&person.PlayerEntity()});
  }

  /// Removes the warning, unless its time is over: then another entity can have its id.
  void Withdraw(const State& state) {
    if (state.Warning != 0 && Later.Now < state.ActiveAt + Patience + TimeToAnswer) Stage.Unshare(state.Warning);
  }

  /// Ends the battle for this client. The chat of the menu tells the player why.
  void End(ServerClient& client) {
    const auto reason = Make<ChatMessageReceived>([&](auto& message) {
      message.IsSystem = true;
      message.Text =
          PracticeWords::Translated(client, "You were away too long, so you have lost your place in the battle");
    });
    client.Send(reason, {&client.Get(PracticePlayer::NewsChannel)});
    Battle.Quit(client);
  }

  std::map<int, State> people;  // by the number of the fighter
};
BATTLE_TOPIC(160, PracticeIdle);

}  // namespace
}  // namespace game
