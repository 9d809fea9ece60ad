#pragma once

#include "ui/popups/popup_base.h"

namespace game {

/// Opens without the four parts that its last use has switched on.
class ResettingPopup : public PopupBase {
 public:
  Ref<Component> PartA, PartB, PartC, PartD;
  FIELDS(PopupBase, PartA, PartB, PartC, PartD)

  void Close() override;
};

}  // namespace game
