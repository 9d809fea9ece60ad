#pragma once

#include "battle/hud/score/sort_keyed.h"
#include "framework/entity.h"

namespace game {

// Compare an entity with others. `Visit` is called once for each other entity, with its value. The highest value leads,
// in all battles.

/// Whether another entity has a similar value, and whether no other entity is ahead.
struct NearStanding {
  const IEntity* Self;
  int Own, Range;
  bool Near = false, Leading = true;
  void Visit(const IEntity& entity, int value);
};
/// Whether all entities have the same value, and whether no other entity is ahead.
struct TieStanding {
  const IEntity* Self;
  int Own;
  bool AllEqual = true, Leading = true;
  void Visit(const IEntity& entity, int value);
};

/// Returns the sort key of a score. The highest score comes first.
constexpr int LeaderFirst(int score) { return ~score; }  // not -score, which could overflow

/// Orders nodes by their sort keys.
struct CompareByKey {
  int operator()(const SortKeyed& a, const SortKeyed& b) const { return a.CompareTo(b); }
};

}  // namespace game
