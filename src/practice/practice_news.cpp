// What a battle tells in the feeds of the display, and counts down to.

#include <algorithm>

#include "app/maps/practice_map.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/timers/element_countdown.h"
#include "framework/make.h"
#include "practice/practice_battle.h"
#include "practice/practice_words.h"

namespace game {

// Shows a text for five seconds as an entity of its own; the component type T says what kind of
// text it is. Translation comes before sharing, so it works on the components that are then
// shared. The id is captured by value, as it is needed after this call has returned.
template <class T>
void PracticeBattle::Post(const std::string& text) {
  constexpr double time = 5;  // seconds: it stays in the feed
  const std::vector<ComponentPointer> news{Make<T>([&](auto& shown) { shown.Text = text; })};
  PracticeWords::Translate(client, news);
  const EntityId id = NextObjectId();
  client.Share(id, news, "news");
  timeline.After(time, [=, this] { client.Unshare(id); });
}
// The body of the template is in this .cpp, so a text type posted from another .cpp needs its line
// here, or the linker will not find it.
template void PracticeBattle::Post<BattleWarningText>(const std::string&);
template void PracticeBattle::Post<BattleNewsComponent>(const std::string&);
template void PracticeBattle::Post<BattleNoticeText>(const std::string&);
template void PracticeBattle::Post<HudTextComponent>(const std::string&);
template void PracticeBattle::Post<StatusTextComponent>(const std::string&);

void PracticeBattle::TellRules() {
  timeline.After(1, [this] {  // the feed begins anew with the battle
    if (HasFlags()) Post<BattleHintText>("Bring their flag to yours three times to win");
    if (HasPoints()) Post<BattleHintText>("Each flag you hold brings points: the first side with 100 wins");
    if (HasOneLife()) Post<BattleHintText>("You have one life: the last one wins");
    if (rules.Mode == BattleModeKind::FreeForAll) Post<BattleHintText>("Free for all: the first with ten kills wins");
  });
}

void PracticeBattle::TellLoss(int victim, const std::shared_ptr<EcsEvent>& cause) {
  client.Send(cause, {&client.Get(PlayerId(victim))});
}

/// Nothing but a new vehicle helps who lies on his back, or has jumped over the border.
void PracticeBattle::EndOverturned() {
  constexpr double patience = 5;  // seconds
  for (const int number : numbers) {
    Fighter& fighter = fighters[number];
    // The Y of the turned up vector is 1 for a level vehicle, 0 on its side and -1 on its back;
    // 0.3 is a tilt of about 73 degrees. A fighter who is dead or has no movement counts as
    // upright, which keeps renewing UprightAt, so the wait starts afresh with the next life.
    const bool isUpright =
        !IsAlive(number) || !fighter.Movement || (fighter.Movement->Orientation * Vector3::Up).Y > 0.3f;
    if (isUpright) fighter.UprightAt = timeline.Now;
    const Vector3 place = PositionOf(number);
    // The border is a square around the origin, so the larger of the two distances decides.
    const bool isOutside = IsAlive(number) && std::max(std::abs(place.X), std::abs(place.Z)) > PracticeWalls::Border;
    // Patience is for overturned vehicles; outside the border the loss comes at once.
    if (!isOutside && timeline.Now - fighter.UprightAt < patience) continue;
    SetHealth(number, 0);
    Destroy(number);
    TellLoss(number, Make<FallLossEvent>());
  }
}

void PracticeBattle::TellStreak(int number) {
  constexpr int step = 3, points = 50;
  // Streak must be raised before this call: a streak of 0 would also pass the test for a reward
  // below. With a step of 3, the rewards come at 3, 6, 9 and so on.
  const int streak = fighters[number].Streak;
  ServerEntity& player = client.Get(PlayerId(number));
  const auto write = [=](StreakComponent& value) { value.Count = streak; };
  if (player.HasComponentOf<StreakComponent>()) {
    client.Change<StreakComponent>(player, write);
  } else {
    client.Add(player, Make<StreakComponent>(write));
  }
  // The event carries no number, so the component is written first.
  client.Send(Make<StreakChangedEvent>(), {&player});
  if (streak % step != 0) return;
  Reward<StreakScoreEvent>(number, points, [&](auto& award) {
    award.Name = fighters[number].Result.Name;
    award.Value = streak;
  });
}

/// Who has destroyed more than all others.
void PracticeBattle::TellLeader() {
  const auto killsOf = [this](int number) { return fighters[number].Result.Kills; };
  // `numbers` must not be empty, as the result is dereferenced. In a tie nobody new is named: with
  // 3, 3 and 1 kills the count is 2, and the earlier leader stays.
  const int first = *std::ranges::max_element(numbers, {}, killsOf);
  if (first == leader || std::ranges::count(numbers, killsOf(first), killsOf) > 1) return;
  leader = first;
  if (ServerEntity* person = client.Find(PlayerId(Person)))
    client.Send(Make<BattleLeaderEvent>([&](auto& news) { news.Name = fighters[first].Result.Name; }), {person});
}

/// For each minute of a life.
void PracticeBattle::RewardSurvival(int number) {
  constexpr double time = 60;  // seconds
  constexpr int points = 20;
  // Remembers the life it began in, so a chain from an earlier life stops instead of paying for
  // the new one. It renews itself and must be started once per life: 150 seconds alive bring two
  // rewards, 40 points.
  timeline.After(time, [=, this, life = fighters[number].Life] {
    if (life != fighters[number].Life || !IsAlive(number)) return;
    Reward<SurvivalScoreEvent>(number, points);
    RewardSurvival(number);
  });
}

void PracticeBattle::ShowNextCrate(double pause) {
  constexpr int seconds = 15;
  // The clock fills the last 15 seconds of the pause: with a pause of 60 it appears at 45 and goes
  // at 60. A pause below 15 would make this delay negative.
  timeline.After(pause - seconds, [this] {
    const EntityId clock = NextObjectId();
    client.Share(clock,
                 {Make<HudElementComponent>([](auto& element) { element.Kind = HudElementKind::Box; }),
                  Make<ElementIconComponent>([](auto& icon) { icon.Key = "crate"; }),
                  Make<ElementDurationComponent>([](auto& time) { time.Duration = seconds * 1000; }),
                  Make<ElementStartComponent>([&](auto& time) { time.Start = MomentOf(timeline.Now); })},
                 "next crate");
    timeline.After(seconds, [=, this] { client.Unshare(clock); });
  });
}

}  // namespace game
