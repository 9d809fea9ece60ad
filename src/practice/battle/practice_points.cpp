#include <algorithm>

#include "battle/hud/gauges/value_gauge.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/score_feed.h"
#include "model/groups.h"
#include "practice/battle/practice_deeds.h"
#include "practice/battle/practice_news.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_score.h"

namespace game {
namespace {

/// Lets two sides fight for three control points. A point belongs to the side that took it last, and brings score to
/// that side.
class PracticePoints : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnReady() override {
    if (!Rules.HasPoints()) return;
    for (int point = 0; point < std::ssize(points); ++point) SharePoint(point);
    Later.Every(WatchInterval, [this] {
      WatchPoints();
      ShowGauges();
    });
    Later.Every(PointInterval, [this] { CountPoints(); });
  }

  /// Sends a bot to a control point that its side does not have. If there is none, the bot guards a point.
  std::optional<BotGoal> GoalOf(const PracticeFighter& bot) override {
    if (!Rules.HasPoints()) return {};
    auto order = points;
    std::ranges::rotate(order, order.begin() + bot.Number % std::ssize(order));
    const auto* goal = std::ranges::find_if(order, [&](const Point& point) { return point.Side != bot.Side; });
    if (goal == order.end()) goal = order.begin();
    return BotGoal{goal->Place, Vector3::Distance(bot.Position(), goal->Place) < Reach / 2};
  }

 private:
  static constexpr float Reach = 8;                                 // m
  static constexpr double WatchInterval = 0.25, PointInterval = 4;  // seconds
  static constexpr float TimeToTake = 3;                            // seconds
  static constexpr int PointsOfATakenOne = 50;

  struct Point {
    Vector3 Place;
    int Side = 0;     // 0: neutral
    int Taker = 0;    // side that is taking the point; 0 without one
    float Taken = 0;  // share of the time that it takes, from 0 to 1
  };

  EntityId PointId(int point) const { return Battle.IdOf(50 + point); }
  EntityId MarkId(int point) const { return Battle.IdOf(60 + point); }

  /// Shares a control point and its marker. While the point is neutral, each of them has a group of its own.
  void SharePoint(int point) {
    constexpr float height = 4;  // m
    const Vector3 place = points[point].Place;
    const int side = points[point].Side;
    const auto owned = [&](EntityId id) {
      return std::make_shared<TeamGroupComponent>(side == 0 ? id : Battle.SideId(side));
    };
    Stage.Share(PointId(point),
                {owned(PointId(point)), Make<ObjectivePositionComponent>([&](auto& flag) { flag.Position = place; })},
                "point");
    Stage.Share(MarkId(point), {owned(MarkId(point)), Make<MarkerPointComponent>([&](auto& mark) {
                                  mark.X = place.X, mark.Y = height, mark.Z = place.Z;
                                })},
                "mark of a point");
  }

  /// Gives a control point to a side that stays there for some time. That is only possible while no enemy is there.
  void WatchPoints() {
    takers.clear();
    for (int number = 0; number < std::ssize(points); ++number) {
      Point& point = points[number];
      std::vector<PracticeFighter*> present;
      for (PracticeFighter& fighter : Battle.Fighters()) {
        if (fighter.IsAlive() && Vector3::Distance(fighter.Position(), point.Place) < Reach)
          present.push_back(&fighter);
      }
      const int side = present.empty() ? 0 : present[0]->Side;
      const bool isContested = std::ranges::any_of(present, [&](auto* each) { return each->Side != side; });
      const int taker = isContested || side == point.Side ? 0 : side;
      if (std::exchange(point.Taker, taker) != taker || taker == 0) point.Taken = 0;
      if (taker == 0) continue;
      point.Taken += static_cast<float>(WatchInterval) / TimeToTake;
      for (const PracticeFighter* fighter : present) takers[fighter->PlayerId()] = point.Taken;
      if (point.Taken >= 1) Take(number, *present[0]);
    }
  }

  /// Shows each person who takes a control point how much of it is taken.
  void ShowGauges() {
    std::erase_if(gauges, [this](const auto& gauge) {
      const bool isOver = !takers.contains(gauge.first) || takers[gauge.first] >= 1;
      if (isOver) Stage.Unshare(gauge.second);
      return isOver;
    });
    for (const auto& [player, taken] : takers) {
      const PracticeFighter* person = Battle.FighterOf(Stage.Get(player).Share());
      if (!person->IsPerson() || taken >= 1) continue;
      const auto write = [taken](GaugeValueComponent& gauge) { gauge.Value = taken; };
      const auto shown = gauges.find(player);
      if (shown == gauges.end()) {
        gauges[player] =
            Battle.Topic<PracticeObjects>().Share({Make<GaugeValueComponent>(write)}, "gauge", player).Id();
        continue;
      }
      ServerEntity& gauge = Stage.Get(shown->second);
      Stage.Change<GaugeValueComponent>(gauge, write);
      Stage.Send(Make<GaugeValueChangedEvent>(), {&gauge});
    }
  }

  void Take(int point, PracticeFighter& fighter) {
    points[point].Side = fighter.Side;
    for (const EntityId shown : {PointId(point), MarkId(point)}) Stage.Unshare(shown);
    SharePoint(point);
    ++fighter.Result.Objectives;
    Stage.Send(Make<PlayerTookObjectiveEvent>(), {&fighter.PlayerEntity()});
    Battle.Topic<PracticeDeeds>().Reward<ObjectiveScoreEvent>(fighter, PointsOfATakenOne);
    if (!std::ranges::all_of(points, [&](const Point& each) { return each.Side == fighter.Side; })) return;
    for (const PracticeFighter& each : Battle.Fighters())
      Battle.Topic<PracticeNews>().PostTo<BattleNoticeText>(
          each, each.Side == fighter.Side ? "We hold all control points" : "They hold all control points");
  }

  void CountPoints() {
    PracticeScore& score = Battle.Topic<PracticeScore>();
    for (const Point& point : points) {
      if (point.Side == 0) continue;
      score.AddPoint(point.Side);
      if (score.Of(point.Side) == score.ToWin() / 2) AnnounceHalf(point.Side);
      if (score.Of(point.Side) >= score.ToWin()) return;
    }
  }

  void AnnounceHalf(int side) {
    const auto half =
        Make<HudCodedAnnouncementEvent>([&](auto& news) { news.Value = Battle.Topic<PracticeScore>().ToWin() / 2; });
    for (const PracticeFighter& fighter : Battle.Fighters()) {
      if (fighter.Side == side && fighter.IsPerson())
        Stage.SendTo(fighter.PlayerId(), half, {&Stage.Get(Battle.SideId(side))});
    }
  }

  std::map<EntityId, float> takers;     // share of the control point that a player has taken, by the player's id
  std::map<EntityId, EntityId> gauges;  // entities that show the share, by the player's id
  std::array<Point, 3> points{{{{-65, 0, 0}}, {{0, 0, 0}}, {{65, 0, 0}}}};
};
BATTLE_TOPIC(80, PracticePoints);

}  // namespace
}  // namespace game
