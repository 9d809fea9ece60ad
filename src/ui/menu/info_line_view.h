#pragma once

#include "framework/framework.h"

namespace game {

/// Shows a line of text with a height of 50 units.
class InfoLineView : public Behaviour {
 public:
  FIELDS(Behaviour)
  static void ShowText(const Ref<Component>& line, std::string_view text);
  void Hide();
};

}  // namespace game
