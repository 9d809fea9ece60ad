#pragma once

#include "framework/framework.h"

namespace platform {
class CanvasGroup;
}

namespace game {

/// Shows and hides all graphics of a canvas group.
class FadeGroup : public Behaviour {
 public:
  Ref<CanvasGroup> Group;
  FIELDS(Behaviour, Group)

  void SetVisible(bool visible);
};

/// Hides an element of a list without deactivating it. A hidden element is transparent and takes no space.
struct CanvasFader {
  static void Show(const Component& element);
  static void Hide(const Component& element);
};

class CanvasGroupAlpha : public Behaviour {
 public:
  FIELDS(Behaviour)
  float Alpha() const;
  void SetAlpha(float value);
};

}  // namespace game
