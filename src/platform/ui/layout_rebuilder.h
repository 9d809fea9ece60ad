#pragma once

#include "platform/core/ref.h"

namespace platform {

class RectTransform;

/// What the elements on an object say together. An object without an element has the size 0.
struct LayoutUtility {
  static float GetMinWidth(const Ref<RectTransform>& rect) { return GetMinSize(rect, 0); }
  static float GetPreferredWidth(const Ref<RectTransform>& rect) { return GetPreferredSize(rect, 0); }
  static float GetFlexibleWidth(const Ref<RectTransform>& rect) { return GetFlexibleSize(rect, 0); }
  static float GetMinHeight(const Ref<RectTransform>& rect) { return GetMinSize(rect, 1); }
  static float GetPreferredHeight(const Ref<RectTransform>& rect) { return GetPreferredSize(rect, 1); }
  static float GetFlexibleHeight(const Ref<RectTransform>& rect) { return GetFlexibleSize(rect, 1); }

  // Axis 0 is the width, 1 the height.
  static float GetMinSize(const Ref<RectTransform>& rect, int axis);
  static float GetPreferredSize(const Ref<RectTransform>& rect, int axis);  // at least the minimum
  static float GetFlexibleSize(const Ref<RectTransform>& rect, int axis);
};

/// Lays out a tree in four passes: widths asked for, children first; widths given, parents first; then the heights.
struct LayoutRebuilder {
  /// In the next canvas update, from the topmost layout group that the change can reach.
  static void MarkLayoutForRebuild(const Ref<RectTransform>& rect);
  static void ForceRebuildLayoutImmediate(const Ref<RectTransform>& rect);  // this one and below, inside the call

  static bool IsGroup(const RectTransform& rect);  // an enabled layout group stands on its object
  static bool IsRunning();                         // sizes that change now are the layout's own doing
};

}  // namespace platform
