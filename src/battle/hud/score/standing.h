#pragma once

#include "battle/hud/score/sort_keyed.h"
#include "framework/entity.h"

namespace game {

// How an entity stands among others: each of them is visited once with its value. The highest one leads, in all
// battles.

/// Whether somebody is close, and whether nobody is ahead.
struct NearStanding {
  const IEntity* Self;
  int Own, Range;
  bool Near = false, Leading = true;
  void Visit(const IEntity& entity, int value);
};
/// Whether all have the same, and whether nobody is ahead.
struct TieStanding {
  const IEntity* Self;
  int Own;
  bool AllEqual = true, Leading = true;
  void Visit(const IEntity& entity, int value);
};

/// The sort key of a score. Keys differ by as much as their scores do.
constexpr int LeaderFirst(int score) { return ~score; }  // -score would overflow

/// Orders nodes by their sort keys.
struct CompareByKey {
  int operator()(const SortKeyed& a, const SortKeyed& b) const { return a.CompareTo(b); }
};

}  // namespace game
