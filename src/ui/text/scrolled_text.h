#pragma once

#include "framework/framework.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Scrollbar;
class Text;
}  // namespace platform

namespace game {

/// A long text in a scroll view: at the top while it can be scrolled, else at the bottom.
class AutoSizedLabel : public UIBehaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;  // may be none
  FIELDS(UIBehaviour, Scrollbar)
  std::string Text() const;
  void SetTextAndRebuild(std::string_view text);
  void PinToScrollbar();
  void Update() override { PinToScrollbar(); }
};

}  // namespace game
