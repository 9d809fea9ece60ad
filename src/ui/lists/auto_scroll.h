#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Scrolls a list to the top each time the list is opened.
class ScrollToTop : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { Scroll(); }
  void OnEnable() override { Scroll(); }

 private:
  void Scroll();
};

/// Scrolls its object into view while the object is selected.
class ScrollIntoViewOnSelect : public Behaviour {
 public:
  Ref<RectTransform> Content, Viewport;
  FIELDS(Behaviour, Content, Viewport)

  void Update() override;
};

}  // namespace game
