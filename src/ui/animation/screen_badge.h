#pragma once

#include "framework/component.h"

namespace game {

/// Shows a badge with the animator on the same object while `BadgeCount` is above 0.
class ScreenBadge : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view BadgeFlag = "Badge";

  FIELDS(Behaviour)
  std::int32_t BadgeCount = 0;

  void Show();
  void Hide();
};

}  // namespace game
