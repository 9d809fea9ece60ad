#pragma once

#include "framework/framework.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Scrollbar;
class Text;
}  // namespace platform

namespace game {

/// Aligns a text in a scroll view: at the top if the text is long enough to scroll, otherwise at the bottom.
class AutoSizedLabel : public UIBehaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;  // optional
  FIELDS(UIBehaviour, Scrollbar)
  std::string Text() const;
  void SetTextAndRebuild(std::string_view text);
  void PinToScrollbar();
  void Update() override { PinToScrollbar(); }
};

}  // namespace game
