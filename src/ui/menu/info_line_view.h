#pragma once

#include "framework/framework.h"

namespace game {

/// A line with a text, 50 units high.
class InfoLineView : public Behaviour {
 public:
  FIELDS(Behaviour)
  static void ShowText(const Ref<Component>& line, std::string_view text);
  void Hide();
};

}  // namespace game
