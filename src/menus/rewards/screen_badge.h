#pragma once

#include "framework/component.h"

namespace game {

/// A mark that the animator on its object shows while something is counted.
class ScreenBadge : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view BadgeFlag = "Badge";

  FIELDS(Behaviour)
  std::int32_t BadgeCount = 0;

  void Show();
  void Hide();
};

}  // namespace game
