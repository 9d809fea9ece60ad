#pragma once

#include "platform/core/ref.h"

namespace platform {

class RectTransform;

struct LayoutSizes {
  float Min = 0, Preferred = 0, Flexible = 0;
};

/// What the elements on an object say together. An object without an element has the size 0.
struct LayoutUtility {
  static LayoutSizes GetSizes(const Ref<RectTransform>& rect, int axis);  // 0 widths, 1 heights

  static float GetMinWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Min; }
  static float GetPreferredWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Preferred; }
  static float GetFlexibleWidth(const Ref<RectTransform>& rect) { return GetSizes(rect, 0).Flexible; }
  static float GetMinHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Min; }
  static float GetPreferredHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Preferred; }
  static float GetFlexibleHeight(const Ref<RectTransform>& rect) { return GetSizes(rect, 1).Flexible; }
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
