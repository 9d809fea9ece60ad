#pragma once

#include "ui/popups/popup_base.h"

namespace game {

/// Hides four of its parts when it closes, so that they are hidden when it opens again.
class ResettingPopup : public PopupBase {
 public:
  Ref<Component> PartA, PartB, PartC, PartD;
  FIELDS(PopupBase, PartA, PartB, PartC, PartD)

  void Close() override;
};

}  // namespace game
