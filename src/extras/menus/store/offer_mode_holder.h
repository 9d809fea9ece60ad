#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// A panel that shows one of several contents.
class OfferModeHolder : public Behaviour {
 public:
  static constexpr int TextListMode = 5;
  FIELDS(Behaviour)
  int Mode = 0;
  Ref<Component> Content;
};

}  // namespace game
