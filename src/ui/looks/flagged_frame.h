#pragma once

#include "framework/component.h"
#include "platform/core/color.h"

namespace platform {
class Graphic;
}

namespace game {

/// Shows a frame with five parts and a badge. The frame is animated by a flag of its animator.
class AnimatorFlagView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view FlagParameter = "Flag";

  Ref<Graphic> Frame;
  Ref<GameObject> Part1, Part2, Part3, Part4, Part5, Badge;
  Color HighlightColor = Color::Yellow;
  FIELDS(Behaviour, Frame, Part1, Part2, Part3, Part4, Part5, Badge, HighlightColor)

  void SetFlagOn() { SetFlag(true); }
  void SetFlagOff() { SetFlag(false); }
  void SetHighlight(bool value);
  void HideAll();
  void SetBadgeVisible(bool value) { Badge->SetActive(value); }

 private:
  void SetFlag(bool value);
};

}  // namespace game
