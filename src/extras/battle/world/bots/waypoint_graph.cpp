/*
 * Finds a route between two positions by snapping each to its nearest waypoint and looking up the
 * next hop in a table. Build sizes the table, SetNextHop fills it pair by pair in one direction,
 * and NextPoint and Walk read it. The lookups share CellCache, whose values are indices into
 * Points, so Build clears it together with the points.
 */
#include "extras/battle/world/bots/waypoint_graph.h"

namespace game {

void WaypointGraph::Build(const Ref<GameObject>& root) {
  Points.clear();
  for (const Ref<Transform>& child : root->GetTransform()->Children()) Points.push_back(child->Position());
  NextHop.assign(Points.size() * Points.size(), 0);
  CellCache.clear();
}

int WaypointGraph::Nearest(const Vector3& point) const {
  int nearest = -1;
  float distance = 0;
  for (int i = 0; i < static_cast<int>(Points.size()); ++i) {
    float next = (Points[i] - point).SqrMagnitude();
    if (nearest < 0 || next < distance) {
      nearest = i;
      distance = next;
    }
  }
  return nearest;
}

/// Returns the key of the point's cell in `CellCache`. The remainder of a negative coordinate is negative, so each
/// coordinate can have nearly 2 * CellModulus values.
std::int64_t WaypointGraph::CellKey(const Vector3& point) {
  // The cells of x = 2.5, y = 0, z = -3.5 are 2, 0 and -3, which gives the key 2 + 2000 * -3 =
  // -5998.
  auto cell = [](float x) { return std::int64_t{TruncToInt32(x / CellSize) % CellModulus}; };
  constexpr std::int64_t stride = 2 * CellModulus;
  return cell(point.X) + stride * cell(point.Z) + stride * stride * cell(point.Y);
}

int WaypointGraph::NearestCached(const Vector3& point) {
  auto [place, isNew] = CellCache.try_emplace(CellKey(point));
  // The first position asked for in a cell decides the answer for the whole cell.
  if (isNew) place->second = Nearest(point);
  return place->second;
}

Vector3 WaypointGraph::NextPoint(const Vector3& from, const Vector3& to) {
  int start = NearestCached(from), end = NearestCached(to);
  if (start < 0 || end < 0 || start == end) return to;
  int next = At(NextHop, start * static_cast<int>(Points.size()) + end);
  // If the next hop is already the last waypoint, it is skipped and the path leads straight to
  // `to`.
  return next >= 0 && next != end ? At(Points, next) : to;
}

void WaypointGraph::Walk(Vector3& from, const Vector3& to) {
  // The step limit ends the walk if the hops form a cycle.
  for (int step = 0; step < 1000 && !(from == to); ++step) from = NextPoint(from, to);
}

bool WaypointGraph::SetNextHop(const Vector3& from, const Vector3& to, const Vector3& via) {
  int start = NearestCached(from), end = NearestCached(to), next = NearestCached(via);
  if (start < 0 || end < 0) return false;
  At(NextHop, start * static_cast<int>(Points.size()) + end) = next;
  return true;
}

}  // namespace game
