#pragma once

#include "ui/popups/popup_base.h"

namespace game {

/// Hides four of its parts when it opens, because its last use can have shown them.
class ResettingPopup : public PopupBase {
 public:
  Ref<Component> PartA, PartB, PartC, PartD;
  FIELDS(PopupBase, PartA, PartB, PartC, PartD)

  void Close() override;
};

}  // namespace game
