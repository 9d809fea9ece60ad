#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// On a panel: the current content and its kind. An OfferTextList on a child object sets both.
class OfferModeHolder : public Behaviour {
 public:
  static constexpr int TextListMode = 5;
  FIELDS(Behaviour)
  int Mode = 0;
  Ref<Component> Content;
};

}  // namespace game
