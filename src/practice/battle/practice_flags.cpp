#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/score_feed.h"
#include "battle/weapons/targeting/hit_weights.h"
#include "fx/vehicle_model/carried_part.h"
#include "model/groups.h"
#include "practice/battle/practice_deeds.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_score.h"

namespace game {
namespace {

/// Lets two sides capture flags: a player who brings the enemy's flag to their own base wins a point.
class PracticeFlags : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnReady() override {
    if (!Rules.HasFlags()) return;
    for (const int side : {1, 2}) {
      flags[side].Place = HomeOf(side);
      Stage.Share(FlagId(side),
                  {std::make_shared<TeamGroupComponent>(Battle.SideId(side)),
                   Make<ObjectivePositionComponent>([&](auto& flag) { flag.Position = HomeOf(side); }),
                   Make<BasePositionComponent>([&](auto& home) { home.Position = HomeOf(side); })},
                  "flag");
      Raise(side);
    }
    Later.Every(Interval, [this] { MoveFlags(); });
  }

  void OnJoin(PracticeFighter& person) override {
    if (!Rules.HasFlags()) return;
    constexpr int id = 45;
    goals[person.Number] =
        Battle.Topic<PracticeObjects>().ShareOwn(person, id, {Make<MarkerPointComponent>()}, "goal").Id();
    ShowGoal(person);
  }

  void OnGone(PracticeFighter& left) override { BeforeLoss(left); }

  /// Drops the flag before the loss is announced. Otherwise the message about the flag would replace the countdown to
  /// the player's return.
  void BeforeLoss(PracticeFighter& victim) override {
    for (const int side : {1, 2}) {
      if (flags[side].Carrier == &victim) Drop(side);
    }
  }

  /// Sends every third bot to the flags. A bot that carries a flag while its own flag is away fetches the own flag
  /// first.
  std::optional<BotGoal> GoalOf(const PracticeFighter& bot) override {
    const bool isRunner = bot.Number % 3 == 2 || Battle.CountPlayers() == 2;
    if (!Rules.HasFlags() || !isRunner) return {};
    const int own = bot.Side, other = 3 - own;
    const Vector3 goal = flags[flags[other].Carrier == &bot ? own : other].Place;
    return BotGoal{goal, Vector3::Distance(bot.Position(), goal) < Reach / 2};
  }
  PracticeFighter* PreyOf(const PracticeFighter& bot) override {
    return Rules.HasFlags() ? flags[bot.Side].Carrier : nullptr;
  }

 private:
  static constexpr float Reach = 6, SizeOfHome = 10;         // m
  static constexpr double Interval = 0.2, TimeInField = 20;  // seconds
  static constexpr int PointsOfAFlag = 150;

  struct Flag {
    Vector3 Place;
    EntityId Cloth = 0;  // entity of the visible flag
    PracticeFighter* Carrier = nullptr;
    bool IsHome = true;
    int Falls = 0;
  };

  EntityId FlagId(int side) const { return Battle.IdOf(40 + side); }
  Vector3 HomeOf(int side) const { return Vector3(15, 0, 55) * Battle.SignOfBase(side); }  // leaves room to turn around

  void MoveFlags() {
    for (const int side : {1, 2}) {
      const PracticeFighter* carrier = flags[side].Carrier;
      if (!carrier) {
        AwaitCarrier(side);
      } else if (!carrier->IsAlive()) {
        Drop(side);
      } else {
        Move(side, carrier->PresentPosition());  // each game attaches the visible flag to its carrier
        const int own = carrier->Side;
        if (flags[own].IsHome && Vector3::Distance(carrier->Position(), HomeOf(own)) <= SizeOfHome) Deliver(side);
      }
    }
    for (const PracticeFighter& fighter : Battle.Fighters()) ShowGoal(fighter);
  }

  /// Shares a visible flag at its base. Vehicles of its own side cannot carry it.
  void Raise(int side) {
    flags[side].Cloth =
        Battle.Topic<PracticeObjects>()
            .Share({std::make_shared<TeamGroupComponent>(Battle.SideId(side)), Make<PartOwnerLink>([&](auto& link) {
                      link.Owner = std::make_shared<ServerEntity>(Battle.SideId(side));  // only the id is sent
                    }),
                    Make<DropPointComponent>([&](auto& place) { place.Position = HomeOf(side); }),
                    Make<CarriedPartModel>([](auto& model) { model.Name = "PracticeFlag"; })},
                   "cloth")
            .Id();
  }
  /// Puts the visible flag on the ground.
  void Plant(int side, const Vector3& place) {
    ServerEntity& cloth = Stage.Get(flags[side].Cloth);
    Stage.Change<DropPointComponent>(cloth, [&](auto& point) { point.Position = place; });
    Stage.Remove<VehicleGroupComponent>(cloth);
  }

  void Move(int side, const Vector3& place) {
    if (flags[side].Place == place) return;
    flags[side].Place = place;
    Stage.Change<ObjectivePositionComponent>(Stage.Get(FlagId(side)), [&](auto& flag) { flag.Position = place; });
  }

  /// Waits for a player to reach the flag. Enemies take it with them; a player of its own side returns it to the base.
  void AwaitCarrier(int side) {
    for (PracticeFighter& fighter : Battle.Fighters()) {
      if (!fighter.IsAlive() || Vector3::Distance(fighter.Position(), flags[side].Place) > Reach) continue;
      if (fighter.Side != side) return Take(side, fighter);
      if (!flags[side].IsHome) return BringHome(side, Make<ObjectiveReturnedEvent>());
    }
  }

  void Take(int side, PracticeFighter& carrier) {
    ServerEntity &flag = Stage.Get(FlagId(side)), &concerned = Stage.Get(Battle.SideId(side));
    flags[side].Carrier = &carrier;
    constexpr float preference = 50;  // half as much as guns prefer their last target
    Stage.Add(carrier.VehicleEntity(), Make<TargetPriorityValue>([](auto& target) { target.Value = preference; }));
    flags[side].IsHome = false;
    Stage.Add(Stage.Get(flags[side].Cloth), std::make_shared<VehicleGroupComponent>(carrier.VehicleId()));
    Stage.Mark<ObjectiveHolderComponent>(flag, true, [&](auto& holder) { holder.Side = Battle.SideId(carrier.Side); });
    Stage.Remove<TeamActionComponent>(concerned);
    Stage.Send(Make<ObjectiveTakenEvent>(), {&flag});
    Stage.Send(Make<PlayerTookObjectiveEvent>(), {&carrier.PlayerEntity()});
  }

  void Deliver(int side) {
    PracticeFighter& carrier = *flags[side].Carrier;
    Stage.Send(Make<PlayerDeliveredObjectiveEvent>(), {&carrier.PlayerEntity()});
    ++carrier.Result.Objectives;
    Battle.Topic<PracticeDeeds>().Reward<ObjectiveScoreEvent>(carrier, PointsOfAFlag);
    BringHome(side, Make<ObjectiveDeliveredEvent>());
    Battle.Topic<PracticeScore>().AddPoint(carrier.Side);
  }

  /// Takes the flag from its carrier, if there is one.
  void Release(int side) {
    const PracticeFighter* carrier = std::exchange(flags[side].Carrier, nullptr);
    ServerEntity* vehicle = carrier ? Stage.Find(carrier->VehicleId()) : nullptr;
    if (vehicle) Stage.Remove<TargetPriorityValue>(*vehicle);
  }

  /// Drops the flag. For a while, players of both sides can get it.
  void Drop(int side) {
    Release(side);
    Move(side, {flags[side].Place.X, 0, flags[side].Place.Z});
    Plant(side, flags[side].Place);
    Stage.Send(Make<ObjectiveDroppedEvent>(), {&Stage.Get(FlagId(side))});
    Stage.Add(Stage.Get(Battle.SideId(side)), Make<TeamActionComponent>([&](auto& action) {
                action.ActingTeam = static_cast<std::uint8_t>(Battle.TeamOf(3 - side));
                action.End = Later.In(TimeInField);
              }));
    const auto stillLies = [this, side, fall = ++flags[side].Falls] {
      const Flag& flag = flags[side];
      return fall == flag.Falls && !flag.Carrier && !flag.IsHome;
    };
    Later.After(TimeInField / 2, [=, this] {
      if (stillLies()) Stage.Send(Make<TeamActionMovedEvent>(), {&Stage.Get(Battle.SideId(side))});
    });
    Later.After(TimeInField, [=, this] {
      if (!stillLies()) return;
      Battle.Topic<PracticeObjects>().Vanish(flags[side].Cloth);
      Raise(side);
      BringHome(side, Make<ObjectiveResetEvent>());
    });
  }

  void BringHome(int side, const std::shared_ptr<EcsEvent>& how) {
    Release(side);
    ServerEntity &flag = Stage.Get(FlagId(side)), &concerned = Stage.Get(Battle.SideId(side));
    flags[side].IsHome = true;
    Move(side, HomeOf(side));
    Plant(side, HomeOf(side));
    Stage.Remove<ObjectiveHolderComponent>(flag);
    Stage.Remove<TeamActionComponent>(concerned);
    Stage.Send(how, {&flag});
  }

  /// Marks the flag that a person should go to: the enemy's flag or, while the person's side carries it, the flag of
  /// the person's side.
  void ShowGoal(const PracticeFighter& person) {
    constexpr float height = 4;  // m
    const auto found = goals.find(person.Number);
    ServerEntity* mark = found == goals.end() ? nullptr : Stage.Find(found->second);
    if (!mark) return;
    const int own = person.Side, other = 3 - own;
    const Vector3 goal = flags[flags[other].Carrier ? own : other].Place;
    const auto& shown = mark->GetComponentOf<MarkerPointComponent>();
    if (shown.X == goal.X && shown.Z == goal.Z) return;
    Stage.Change<MarkerPointComponent>(
        *mark, [&](auto& point) { point.X = goal.X, point.Y = goal.Y + height, point.Z = goal.Z; });
  }

  std::array<Flag, 3> flags;      // by side; the first one is unused
  std::map<int, EntityId> goals;  // marks of people, by the number of the person
};
BATTLE_TOPIC(70, PracticeFlags);

}  // namespace
}  // namespace game
