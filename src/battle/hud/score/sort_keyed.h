#pragma once

namespace game {

/// An entry with a key, by which lists of the battle display are sorted.
struct SortKeyed {
  int Key = 0;
  int CompareTo(const SortKeyed& other) const { return Key < other.Key ? -1 : Key > other.Key; }
};

}  // namespace game
