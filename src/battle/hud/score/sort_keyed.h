#pragma once

namespace game {

/// What lists of displays are sorted by.
struct SortKeyed {
  int Key = 0;
  int CompareTo(const SortKeyed& other) const { return Key < other.Key ? -1 : Key > other.Key; }
};

}  // namespace game
