#pragma once

#include <string_view>
#include <utility>

#include "framework/framework.h"

namespace game {

/// A part of an object's rectangle. It begins as the whole; strips are cut off its edges until each child has a place:
///
///   UiArea rest;
///   const UiArea bar = rest.CutTop(64, Gap::Groups);  // 64 high; the gap goes from the rest as well
///   rest = rest.Inset(Gap::Edge, 0);
///   const auto [left, right] = rest.Halves(Gap::Groups);
class UiArea {
 public:
  UiArea CutTop(float height, float gap = 0);
  UiArea CutBottom(float height, float gap = 0);
  UiArea CutLeft(float width, float gap = 0);
  UiArea CutRight(float width, float gap = 0);

  UiArea Inset(float sides, float ends) const;  // smaller by this at left and right, and above and below
  UiArea Inset(float all) const { return Inset(all, all); }
  std::pair<UiArea, UiArea> SplitAt(float part, float gap = 0) const;  // side by side, by a part of the width
  std::pair<UiArea, UiArea> Halves(float gap = 0) const { return SplitAt(0.5f, gap); }
  UiArea Middle(float width) const;  // as high, and in the middle

  GameObject& Add(GameObject& parent, std::string_view name) const;  // a child that fills it
  void Place(GameObject& child) const;

 private:
  // Anchors, in fractions of the parent, and the way from them to the corners.
  Vector2 anchorMin{0, 0}, anchorMax{1, 1}, offsetMin, offsetMax;
};

}  // namespace game
