// Two sides, three flags that stay where they are: each brings points to the side that has reached it last.

#include <algorithm>

#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/score/score_feed.h"
#include "framework/make.h"
#include "model/groups.h"
#include "practice/practice_battle.h"

namespace game {

// Shares the flags with the client, then lets two repeating timers run the mode: one gives a flag
// to a side that stands near it alone, the other scores for the flags held. Both work on `points`,
// where a `Side` of 0 means that nobody has taken the flag yet. The steering of the fighters reads
// the same field to choose a goal.
static constexpr float Reach = 8;                                 // m
static constexpr double WatchInterval = 0.25, PointInterval = 4;  // seconds
static constexpr int PointsOfATakenOne = 50;

void PracticeBattle::SharePoints() {
  for (int point = 0; point < std::ssize(points); ++point) SharePoint(point);
  timeline.Every(WatchInterval, [this] { WatchPoints(); });
  timeline.Every(PointInterval, [this] { CountPoints(); });
}

/// Nobody's belongs to itself.
void PracticeBattle::SharePoint(int point) {
  constexpr float height = 4;  // m
  const auto& [place, side] = points[point];
  const auto owned = [&](EntityId id) { return std::make_shared<TeamGroupComponent>(side == 0 ? id : SideId(side)); };
  client.Share(PointId(point),
               {owned(PointId(point)), Make<ObjectivePositionComponent>([&](auto& flag) { flag.Position = place; })},
               "point");
  client.Share(PointMarkId(point), {owned(PointMarkId(point)), Make<MarkerPointComponent>([&](auto& mark) {
                                      mark.X = place.X, mark.Y = height, mark.Z = place.Z;
                                    })},
               "mark of a point");
}

/// Whose enemies are there, too, takes nothing.
void PracticeBattle::WatchPoints() {
  for (int point = 0; point < std::ssize(points); ++point) {
    std::vector<int> present;
    for (const int number : numbers) {
      if (IsAlive(number) && Vector3::Distance(PositionOf(number), points[point].Place) < Reach)
        present.push_back(number);
    }
    // An abandoned flag keeps its side.
    if (present.empty()) continue;
    const int side = SideOf(present[0]);
    // The order of `present` doesn't matter: at a flag of side 1, sides 1, 2 stop at the first
    // test and sides 2, 1 at the second.
    if (side == points[point].Side || std::ranges::any_of(present, [&](int each) { return SideOf(each) != side; }))
      continue;
    // Must come before `SharePoint`, which reads the side to choose the group of the new entities.
    points[point].Side = side;
    for (const EntityId shown : {PointId(point), PointMarkId(point)}) client.Unshare(shown);
    SharePoint(point);
    // Only the first fighter in the order of `numbers` gets the credit, even if several arrive
    // together.
    ++fighters[present[0]].Result.Objectives;
    Reward<ObjectiveScoreEvent>(present[0], PointsOfATakenOne);
    // Reached only after a flag has changed hands, so the notice isn't repeated while a side keeps
    // them all.
    if (std::ranges::all_of(points, [=](const Point& each) { return each.Side == side; }))
      Post<BattleNoticeText>(side == 1 ? "We hold all flags" : "They hold all flags");
  }
}

void PracticeBattle::CountPoints() {
  for (const Point& point : points) {
    if (point.Side == 0) continue;
    AddPoint(point.Side);
    // Once a side has enough, the remaining flags must not score in this round.
    if (Score(point.Side) >= ScoreToWin()) return;
  }
}

/// Each begins with another one.
void PracticeBattle::LeadToPoint(int number) {
  const Vector3 place = PositionOf(number);
  const Point* goal = nullptr;
  for (int i = 0; i < std::ssize(points) && !goal; ++i) {
    // With three flags, number 4 tries the indices 1, 2, 0.
    const Point& point = points[(number + i) % points.size()];
    if (point.Side != SideOf(number)) goal = &point;
  }
  if (!goal) goal = &points[number % points.size()];  // guards it
  DriveTo(number, goal->Place, Vector3::Distance(place, goal->Place) < Reach / 2);
}

}  // namespace game
