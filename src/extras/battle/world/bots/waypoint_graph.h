#pragma once

#include "framework/framework.h"

namespace game {

/// Stores the next waypoint on the path between any two waypoints.
class WaypointGraph : public Behaviour {
 public:
  static constexpr float CellSize = 1;  // metres
  static constexpr int CellModulus = 1000;

  std::vector<Vector3> Points;
  std::vector<int> NextHop;  // [from * count + to]; -1 means directly to the destination
  FIELDS(Behaviour, Points, NextHop)
  std::unordered_map<std::int64_t, int> CellCache;  // cached nearest point for each cell

  void Build(const Ref<GameObject>& root);  // creates a waypoint at each child of `root`

  int Nearest(const Vector3& point) const;  // -1 if there are no points
  static std::int64_t CellKey(const Vector3& point);
  int NearestCached(const Vector3& point);  // returns the same point for all positions in a cell

  Vector3 NextPoint(const Vector3& from, const Vector3& to);
  void Walk(Vector3& from, const Vector3& to);  // moves `from` along the path to `to`, for at most a thousand steps
  bool SetNextHop(const Vector3& from, const Vector3& to, const Vector3& via);
};

}  // namespace game
