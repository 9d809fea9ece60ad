#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Shows a list from its top whenever it is opened.
class ScrollToTop : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { Scroll(); }
  void OnEnable() override { Scroll(); }

 private:
  void Scroll();
};

/// Scrolls its own lower edge into the viewport while its animator says that it is selected.
class ScrollIntoViewOnSelect : public Behaviour {
 public:
  Ref<RectTransform> Content, Viewport;
  FIELDS(Behaviour, Content, Viewport)

  void Update() override;
};

}  // namespace game
