#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// A price, with the full one beside it when it is reduced.
class AmountLabel : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  std::int32_t Total = 0, Amount = 0;

  void Set(std::int32_t total, std::int32_t amount);
  void Refresh();
};

}  // namespace game
