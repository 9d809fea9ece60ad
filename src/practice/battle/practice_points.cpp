#include <algorithm>

#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/score_feed.h"
#include "model/groups.h"
#include "practice/battle/practice_deeds.h"
#include "practice/battle/practice_news.h"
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
    Later.Every(WatchInterval, [this] { WatchPoints(); });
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
  static constexpr int PointsOfATakenOne = 50;

  struct Point {
    Vector3 Place;
    int Side = 0;  // 0: neutral
  };

  EntityId PointId(int point) const { return Battle.IdOf(50 + point); }
  EntityId MarkId(int point) const { return Battle.IdOf(60 + point); }

  /// Shares a control point and its marker. While the point is neutral, each of them has a group of its own.
  void SharePoint(int point) {
    constexpr float height = 4;  // m
    const auto& [place, side] = points[point];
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

  /// Gives a control point to the side that has reached it. That is only possible while no enemy is there.
  void WatchPoints() {
    for (int point = 0; point < std::ssize(points); ++point) {
      std::vector<PracticeFighter*> present;
      for (PracticeFighter& fighter : Battle.Fighters()) {
        if (fighter.IsAlive() && Vector3::Distance(fighter.Position(), points[point].Place) < Reach)
          present.push_back(&fighter);
      }
      if (present.empty()) continue;
      const int side = present[0]->Side;
      const bool isContested = std::ranges::any_of(present, [&](auto* each) { return each->Side != side; });
      if (side != points[point].Side && !isContested) Take(point, *present[0]);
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
      if (score.Of(point.Side) >= score.ToWin()) return;
    }
  }

  std::array<Point, 3> points{{{{-65, 0, 0}}, {{0, 0, 0}}, {{65, 0, 0}}}};
};
BATTLE_TOPIC(80, PracticePoints);

}  // namespace
}  // namespace game
