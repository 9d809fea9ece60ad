#pragma once

#include "framework/framework.h"

namespace game {

/// Knows for every pair of waypoints where to go next.
class WaypointGraph : public Behaviour {
 public:
  static constexpr float CellSize = 1;  // metres
  static constexpr int CellModulus = 1000;

  std::vector<Vector3> Points;
  std::vector<int> NextHop;  // [from * count + to]; -1: straight to the destination
  FIELDS(Behaviour, Points, NextHop)
  std::unordered_map<std::int64_t, int> CellCache;  // nearest point of each cell that was asked for

  void Build(const Ref<GameObject>& root);  // from the places of its children

  int Nearest(const Vector3& point) const;  // -1 without points
  static std::int64_t CellKey(const Vector3& point);
  int NearestCached(const Vector3& point);  // the same for all points of a cell

  Vector3 NextPoint(const Vector3& from, const Vector3& to);
  void Walk(Vector3& from, const Vector3& to);  // to its end, or a thousand steps
  bool SetNextHop(const Vector3& from, const Vector3& to, const Vector3& via);
};

}  // namespace game
