#include "practice/battle/practice_bots.h"

#include <algorithm>

#include "battle/vehicle/bot_brain.h"
#include "practice/practice_arsenal.h"

namespace game {

BATTLE_TOPIC(90, PracticeBots);

std::vector<ComponentPointer> PracticeBots::PartsOf(const PracticeFighter& bot) const {
  return {Make<BotDestination>([&](auto& destination) {
            destination.Active = destination.FollowEntity = true;
            destination.TargetEntity =
                std::make_shared<ServerEntity>(FirstTargetOf(bot).VehicleId());  // only the id is sent
          }),
          Make<BotCombat>([&](auto& combat) {
            combat.Engaged = true;
            combat.Accuracy = AccuracyOf(bot);
          })};
}

/// Weakens a side without people, which would win nearly every battle against a beginner.
float PracticeBots::AccuracyOf(const PracticeFighter& bot) const {
  constexpr float ofEnemies = 0.6f;
  return std::min(0.25f + 0.05f * static_cast<float>(Battle.Level), 0.5f) *
         (Battle.HasPerson(bot.Side) ? 1 : ofEnemies);
}

void PracticeBots::AdjustAccuracy() {
  for (const PracticeFighter& bot : Battle.Fighters()) {
    if (bot.IsPerson() || !bot.IsHere()) continue;
    const float accuracy = AccuracyOf(bot);
    if (bot.VehicleEntity().GetComponentOf<BotCombat>().Accuracy != accuracy)
      Stage.Change<BotCombat>(bot.VehicleEntity(), [=](auto& combat) { combat.Accuracy = accuracy; });
  }
}

/// Returns the first target of a bot. The first person needs time to find the keys, and is only chosen if there is no
/// other enemy.
const PracticeFighter& PracticeBots::FirstTargetOf(const PracticeFighter& bot) const {
  static constexpr int targets[] = {0, 0, 4, 6, 3, 2, 3}, ofEven = 2, ofOdd = 4;
  const int target = bot.Number < std::ssize(targets) ? targets[bot.Number] : bot.Number % 2 == 0 ? ofEven : ofOdd;
  const auto found = std::ranges::find(Battle.Fighters(), target, &PracticeFighter::Number);
  return found == Battle.Fighters().end() ? Battle.Fighters().front() : *found;
}

void PracticeBots::OnStart() {
  constexpr double interval = 0.5;  // seconds
  Later.Every(interval, [this] {
    for (const PracticeFighter& fighter : Battle.Fighters()) {
      if (!fighter.IsPerson() && fighter.IsAlive()) Lead(fighter);
    }
  });
}

void PracticeBots::OnLoss(PracticeFighter& victim) {
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (TargetOf(fighter) == &victim) ChooseTarget(fighter);
  }
}

void PracticeBots::OnCommand(INetCommand& command) {
  auto* change = dynamic_cast<ComponentChangeCommand*>(&command);
  const auto* combat = change ? dynamic_cast<BotCombat*>(change->Component.get()) : nullptr;
  if (!combat || !combat->LineOfFireBlocked) return;
  if (const PracticeFighter* bot = Battle.FighterOf(change->Entity)) ChooseTarget(*bot);
}

PracticeFighter* PracticeBots::TargetOf(const PracticeFighter& bot) const {
  if (bot.IsPerson() || !bot.IsHere()) return nullptr;
  const auto& target = bot.VehicleEntity().GetComponentOf<BotDestination>().TargetEntity;
  return target ? Battle.FighterOf(*target) : nullptr;
}

/// Hunts the nearest enemy. An enemy that another bot hunts counts as farther away. The last target counts as the
/// farthest, because the bot could not hit it.
void PracticeBots::ChooseTarget(const PracticeFighter& bot) {
  if (bot.IsPerson() || !bot.IsHere()) return;
  const auto distanceTo = [&](const PracticeFighter& enemy) {
    constexpr float ofHunted = 100, ofLast = 1000;  // metres, added to the distance
    float distance = Vector3::Distance(bot.Position(), enemy.Position());
    const bool isHunted = std::ranges::any_of(
        Battle.Fighters(), [&](const PracticeFighter& other) { return &other != &bot && TargetOf(other) == &enemy; });
    if (isHunted) distance += ofHunted;
    return distance + (TargetOf(bot) == &enemy ? ofLast : 0);
  };
  const PracticeFighter* target = nullptr;
  for (const PracticeFighter& enemy : Battle.Fighters()) {
    if (enemy.Side == bot.Side || !enemy.IsAlive() || Later.Now < enemy.HiddenUntil) continue;
    if (!target || distanceTo(enemy) < distanceTo(*target)) target = &enemy;
  }
  if (target) Hunt(bot, *target);
}

void PracticeBots::Hunt(const PracticeFighter& bot, const PracticeFighter& target) {
  Stage.Change<BotDestination>(bot.VehicleEntity(),
                               [&](auto& value) { value.TargetEntity = target.VehicleEntity().Share(); });
}

/// Lets the bots that hunt a hidden player choose another target. Without one, they search where the player vanished.
void PracticeBots::Lose(const PracticeFighter& hidden, double seconds) {
  const auto search = [this](const PracticeFighter& bot, bool isSearching, const Vector3& place) {
    Stage.Change<BotCombat>(bot.VehicleEntity(), [=](auto& combat) { combat.Engaged = !isSearching; });
    Stage.Change<BotDestination>(bot.VehicleEntity(),
                                 [&](auto& way) { way.FollowEntity = !isSearching, way.Point = place; });
  };
  for (const PracticeFighter& bot : Battle.Fighters()) {
    if (TargetOf(bot) != &hidden) continue;
    ChooseTarget(bot);
    if (TargetOf(bot) != &hidden) continue;
    search(bot, true, hidden.Position());
    Later.After(seconds, [=, &bot] {
      if (bot.IsHere()) search(bot, false, {});
    });
  }
}

void PracticeBots::Lead(const PracticeFighter& bot) {
  const PracticeFighter* target = TargetOf(bot);
  if (!target || !target->IsHere()) ChooseTarget(bot);  // the target has left the battle
  if (const auto goal = Battle.Ask(&BattleTopic::GoalOf, bot)) return DriveTo(bot, *goal);
  const PracticeFighter* prey = Battle.Ask(&BattleTopic::PreyOf, bot);
  if (prey && TargetOf(bot) != prey) Hunt(bot, *prey);
  FollowTarget(bot);
}

/// Drives to the target, and stops before the bot runs into it.
void PracticeBots::FollowTarget(const PracticeFighter& bot) {
  const auto& destination = bot.VehicleEntity().GetComponentOf<BotDestination>();
  const PracticeFighter* target = TargetOf(bot);
  const bool isFar =
      !target || Vector3::Distance(bot.Position(), target->Position()) > PracticeGun::Of(bot.Vehicle.Gun).Near;
  AvoidObstacle(bot);
  const bool shouldDrive = isFar || !destination.FollowEntity;
  if (shouldDrive == destination.Active) return;
  Stage.Change<BotDestination>(bot.VehicleEntity(), [=](auto& value) { value.Active = shouldDrive; });
}

/// Drives ahead for a moment if the bot has not moved for a while. Bots find no way around other vehicles, or around a
/// wall behind them.
void PracticeBots::AvoidObstacle(const PracticeFighter& bot) {
  constexpr float patience = 2.5f, detour = 3;  // seconds
  Progress& own = progress[bot.Number];
  const Vector3 place = bot.Position();
  if (Vector3::Distance(place, own.Place) > 2) own.Place = place, own.PlaceSince = Later.Now;
  if (!bot.HasMoved() || Later.Now - own.PlaceSince < patience) return;
  own.PlaceSince = Later.Now;
  const auto lead = [this, &bot](bool follows, const Vector3& point) {
    Stage.Change<BotDestination>(bot.VehicleEntity(),
                                 [&](auto& value) { value.FollowEntity = follows, value.Point = point; });
  };
  lead(false, place + bot.Movement().Orientation * Vector3(7, 0, 8));
  Later.After(detour, [lead, &bot] {
    if (bot.IsHere()) lead(true, {});
  });
}

/// Drives to a goal. A bot that is stuck drives backwards for a moment.
void PracticeBots::DriveTo(const PracticeFighter& bot, BotGoal goal) {
  constexpr double patience = 3, wayBack = 2;  // seconds
  Progress& own = progress[bot.Number];
  if (Later.Now < own.BacksUntil) return;
  const Vector3 place = bot.Position();
  const auto& destination = bot.VehicleEntity().GetComponentOf<BotDestination>();
  if (goal.IsThere || Vector3::Distance(place, own.Place) > 2) own.Place = place, own.PlaceSince = Later.Now;
  if (Later.Now - own.PlaceSince > patience) {
    own.PlaceSince = own.BacksUntil = Later.Now + wayBack;
    goal.Place = place + bot.Heading() * Vector3(0, 0, -15);
  }
  const bool isOnItsWay = !destination.FollowEntity && Vector3::Distance(destination.Point, goal.Place) < 1;
  if (isOnItsWay && destination.Active != goal.IsThere) return;
  Stage.Change<BotDestination>(bot.VehicleEntity(), [&](auto& value) {
    value.FollowEntity = false;
    value.Active = !goal.IsThere;
    value.Point = goal.Place;
  });
}

}  // namespace game
