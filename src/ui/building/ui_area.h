#pragma once

#include <string_view>
#include <utility>

#include "framework/framework.h"

namespace game {

/// Represents a part of an object's rectangle. Cut strips off the edges until each child has a place:
///
///   UiArea rest;
///   const UiArea bar = rest.CutTop(64, Gap::Groups);  // 64 high; the rest also loses the gap
///   rest = rest.Inset(Gap::Edge, 0);
///   const auto [left, right] = rest.Halves(Gap::Groups);
class UiArea {
 public:
  UiArea CutTop(float height, float gap = 0);
  UiArea CutBottom(float height, float gap = 0);
  UiArea CutLeft(float width, float gap = 0);
  UiArea CutRight(float width, float gap = 0);

  UiArea Inset(float sides, float ends) const;  // cuts `sides` off left and right, `ends` off top and bottom
  UiArea Inset(float all) const { return Inset(all, all); }
  /// Returns the left and the right part. `part` is the left part's share of the width.
  std::pair<UiArea, UiArea> SplitAt(float part, float gap = 0) const;
  std::pair<UiArea, UiArea> Halves(float gap = 0) const { return SplitAt(0.5f, gap); }
  UiArea Middle(float width) const;  // a column of this width in the middle, at full height

  GameObject& Add(GameObject& parent, std::string_view name) const;  // adds a child that fills the area
  void Place(GameObject& child) const;

 private:
  // Anchors are fractions of the parent. Offsets lead from the anchors to the corners of the area.
  Vector2 anchorMin{0, 0}, anchorMax{1, 1}, offsetMin, offsetMax;
};

}  // namespace game
