#pragma once

namespace game {

/// An object with a key, by which lists of the display are sorted.
struct SortKeyed {
  int Key = 0;
  int CompareTo(const SortKeyed& other) const { return Key < other.Key ? -1 : Key > other.Key; }
};

}  // namespace game
