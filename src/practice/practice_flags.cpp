// Two sides, two flags: whoever brings the other one to his own has a point for his side.

#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/score_feed.h"
#include "battle/world/bots/bot_brain.h"
#include "framework/make.h"
#include "model/groups.h"
#include "practice/practice_battle.h"

namespace game {

static constexpr float Reach = 6, SizeOfHome = 10;          // m
static constexpr double Interval = 0.05, TimeInField = 20;  // seconds
static constexpr int PointsOfAFlag = 150;

void PracticeBattle::ShareFlags() {
  for (const int side : {1, 2}) {
    // Place holds the same position as the flag's component. MoveFlag keeps the two equal.
    flags[side].Place = HomeOf(side);
    client.Share(FlagId(side),
                 {std::make_shared<TeamGroupComponent>(SideId(side)),
                  Make<ObjectivePositionComponent>([&](auto& flag) { flag.Position = HomeOf(side); }),
                  Make<BasePositionComponent>([&](auto& home) { home.Position = HomeOf(side); })},
                 "flag");
  }
  // The mark has to exist before ShowGoal, which reads its present position.
  client.Share(GoalMarkId(), {Make<MarkerPointComponent>()}, "goal");
  ShowGoal();
  timeline.Every(Interval, [this] { MoveFlags(); });
}

// Runs 20 times a second. A flag without a carrier waits for one, a flag whose carrier is
// destroyed falls, and any other follows its carrier and may be delivered. Carrier 0 means nobody.
void PracticeBattle::MoveFlags() {
  for (const int side : {1, 2}) {
    const int carrier = flags[side].Carrier;
    if (carrier == 0) {
      AwaitCarrier(side);
    } else if (!IsAlive(carrier)) {
      DropFlag(side);
    } else {
      constexpr Vector3 atTheRear{0, -0.6f, -2.6f};  // low: whoever carries it looks past it
      MoveFlag(side, PresentPlaceOf(carrier) + HeadingOf(carrier) * atTheRear);
      const int own = SideOf(carrier);
      // Here "side" owns the carried flag and "own" is the carrier's side. He scores only while
      // his own flag is at home; otherwise he has to wait there with the other one.
      if (!flags[own].IsHome || Vector3::Distance(PositionOf(carrier), HomeOf(own)) > SizeOfHome) continue;
      client.Send(Make<PlayerDeliveredObjectiveEvent>(), {&client.Get(PlayerId(carrier))});
      ++fighters[carrier].Result.Objectives;
      Reward<ObjectiveScoreEvent>(carrier, PointsOfAFlag);
      // Clears the carrier, so the next round does not count the same delivery again.
      BringHome(side, Make<ObjectiveDeliveredEvent>());
      AddPoint(own);
    }
  }
  ShowGoal();
}

void PracticeBattle::MoveFlag(int side, const Vector3& place) {
  // A flag that lies still causes no changes to send, although this is called in each round.
  if (flags[side].Place == place) return;
  flags[side].Place = place;
  client.Change<ObjectivePositionComponent>(client.Get(FlagId(side)), [&](auto& flag) { flag.Position = place; });
}

/// The others take it with them; his own side brings it back.
void PracticeBattle::AwaitCarrier(int side) {
  // The first in the list who is near decides. If a defender stands before an opponent in it, a
  // fallen flag goes home. At home the flag ignores its defenders, and the search goes on to the
  // opponents.
  for (const int number : numbers) {
    if (!IsAlive(number) || Vector3::Distance(PositionOf(number), flags[side].Place) > Reach) continue;
    if (SideOf(number) != side) return TakeFlag(side, number);
    if (!flags[side].IsHome) return BringHome(side, Make<ObjectiveReturnedEvent>());
  }
}

void PracticeBattle::TakeFlag(int side, int number) {
  ServerEntity &flag = client.Get(FlagId(side)), &concerned = client.Get(SideId(side));
  flags[side].Carrier = number;
  flags[side].IsHome = false;
  // A fallen flag keeps this component until it is home. As only the other side can take a flag,
  // the side in it is still right when another player picks it up.
  if (!flag.HasComponentOf<ObjectiveHolderComponent>())
    client.Add(flag, Make<ObjectiveHolderComponent>([&](auto& holder) { holder.Side = SideId(SideOf(number)); }));
  // Ends the countdown that began when the flag fell.
  if (concerned.HasComponentOf<TeamActionComponent>()) client.Remove<TeamActionComponent>(concerned);
  client.Send(Make<ObjectiveTakenEvent>(), {&flag});
  client.Send(Make<PlayerTookObjectiveEvent>(), {&client.Get(PlayerId(number))});
}

/// For a while both sides can get it.
void PracticeBattle::DropFlag(int side) {
  flags[side].Carrier = 0;
  // The flag is put on the ground, since it was carried at another height.
  MoveFlag(side, {flags[side].Place.X, 0, flags[side].Place.Z});
  client.Send(Make<ObjectiveDroppedEvent>(), {&client.Get(FlagId(side))});
  // There is none left from an earlier fall, because TakeFlag has removed it.
  client.Add(client.Get(SideId(side)), Make<TeamActionComponent>([&](auto& action) {
               // 3 - side is the opposite side: 1 becomes 2, and 2 becomes 1.
               action.ActingTeam = static_cast<std::uint8_t>(TeamOf(3 - side));
               action.End = MomentOf(timeline.Now + TimeInField);
             }));
  // The number of the fall ties the timers to this one. If the flag falls at 0 s, is taken, and
  // falls again at 15 s, the timer at 20 s finds another number and does nothing; the flag goes
  // home at 35 s.
  const auto stillLies = [=, this, fall = ++flags[side].Falls] {
    const Flag& flag = flags[side];
    return fall == flag.Falls && flag.Carrier == 0 && !flag.IsHome;
  };
  timeline.After(TimeInField / 2, [=, this] {
    if (stillLies()) client.Send(Make<TeamActionMovedEvent>(), {&client.Get(SideId(side))});
  });
  timeline.After(TimeInField, [=, this] {
    if (stillLies()) BringHome(side, Make<ObjectiveResetEvent>());
  });
}

// The one way home for a delivered, a returned and a forgotten flag; the event tells which. A
// delivered flag has a holder but no countdown, a fallen one has both, hence the checks.
void PracticeBattle::BringHome(int side, const std::shared_ptr<EcsEvent>& how) {
  ServerEntity &flag = client.Get(FlagId(side)), &concerned = client.Get(SideId(side));
  flags[side].Carrier = 0;
  flags[side].IsHome = true;
  MoveFlag(side, HomeOf(side));
  if (flag.HasComponentOf<ObjectiveHolderComponent>()) client.Remove<ObjectiveHolderComponent>(flag);
  if (concerned.HasComponentOf<TeamActionComponent>()) client.Remove<TeamActionComponent>(concerned);
  client.Send(how, {&flag});
}

/// Where the person is needed: at their flag, and once his side has it, at his own.
void PracticeBattle::ShowGoal() {
  constexpr float height = 4;                 // m
  const bool isOurs = flags[2].Carrier != 0;  // only his side can take it
  const Vector3 goal = flags[isOurs ? 1 : 2].Place;
  ServerEntity& mark = client.Get(GoalMarkId());
  const auto& shown = mark.GetComponentOf<MarkerPointComponent>();
  // Without a move along the ground nothing is sent, though this is called in each round.
  if (shown.X == goal.X && shown.Z == goal.Z) return;
  client.Change<MarkerPointComponent>(
      mark, [&](auto& point) { point.X = goal.X, point.Y = goal.Y + height, point.Z = goal.Z; });
}

/// He shoots at whom he meets. Whoever carries a flag while his own is away fetches that one first.
void PracticeBattle::LeadRunner(int number) {
  const int own = SideOf(number), other = 3 - own;
  // The place of his own flag serves a carrier in both cases: at home it is where he scores, and
  // elsewhere it is where the flag can be won back.
  const Vector3 goal = flags[flags[other].Carrier == number ? own : other].Place;
  // He stops 3 m from the goal, well within the 6 m at which a flag is taken.
  DriveTo(number, goal, Vector3::Distance(PositionOf(number), goal) < Reach / 2);
}

/// Whoever has run into something first drives back.
void PracticeBattle::DriveTo(int number, Vector3 goal, bool isThere) {
  constexpr double patience = 3, wayBack = 2;  // seconds
  Fighter& fighter = fighters[number];
  if (timeline.Now < fighter.BacksUntil) return;
  const Vector3 place = PositionOf(number);
  const auto& destination = Vehicle(number).GetComponentOf<BotDestination>();
  // Rest is the place he has not left by more than 2 m since RestSince. Arriving renews it too, or
  // a bot that waits at its goal would count as stuck.
  if (isThere || Vector3::Distance(place, fighter.Rest) > 2) fighter.Rest = place, fighter.RestSince = timeline.Now;
  if (timeline.Now - fighter.RestSince > patience) {
    // RestSince lies in the future, so his patience starts only after the way back: stuck at 10 s,
    // he backs until 12 s and is not taken for stuck again before 15 s.
    fighter.RestSince = fighter.BacksUntil = timeline.Now + wayBack;
    goal = place + HeadingOf(number) * Vector3(0, 0, -15);
  }
  const bool isOnHisWay = !destination.FollowEntity && Vector3::Distance(destination.Point, goal) < 1;
  // Nothing is sent while he already drives to within 1 m of this goal, or already stands still
  // there as he should.
  if (isOnHisWay && destination.Active != isThere) return;
  client.Change<BotDestination>(Vehicle(number), [&](auto& value) {
    value.FollowEntity = false;
    value.Active = !isThere;
    value.Point = goal;
  });
}

// Aims the bot at whoever carries the flag of its own side. Without a carrier the present target
// stays, and a target that is already right is not sent again.
void PracticeBattle::HuntCarrier(int bot) {
  const int carrier = flags[SideOf(bot)].Carrier;
  const auto& target = Vehicle(bot).GetComponentOf<BotDestination>().TargetEntity;
  if (carrier == 0 || (target && (*target)->Id() == VehicleId(carrier))) return;
  client.Change<BotDestination>(Vehicle(bot), [&](auto& value) { value.TargetEntity = Vehicle(carrier).Share(); });
}

}  // namespace game
