#pragma once

#include "platform/core/ref.h"

namespace platform {

class RectTransform;

struct LayoutSizes {
  float Min = 0, Preferred = 0, Flexible = 0;
};

/// Combines the layout elements of an object. Without an element, the size is 0.
struct LayoutUtility {
  static LayoutSizes GetSizes(const Ref<RectTransform>& rect, int axis);  // `axis` is 0 for widths and 1 for heights

  static float GetMinWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Min; }
  static float GetPreferredWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Preferred; }
  static float GetFlexibleWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Flexible; }
  static float GetMinHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Min; }
  static float GetPreferredHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Preferred; }
  static float GetFlexibleHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Flexible; }
};

/// Updates the layout of a tree in four passes. The first two calculate the widths, children first, and set them,
/// parents first. The other two do this for the heights.
struct LayoutRebuilder {
  /// Updates the layout in the next canvas update, starting at the topmost layout group that the change can affect.
  static void MarkLayoutForRebuild(const Ref<RectTransform>& rect);
  /// Updates `rect` and everything below it at once.
  static void ForceRebuildLayoutImmediate(const Ref<RectTransform>& rect);

  static bool IsGroup(const RectTransform& rect);  // whether the object has an enabled layout group
  /// Whether a layout is being updated; size changes then come from the layout itself.
  static bool IsRunning();
};

}  // namespace platform
