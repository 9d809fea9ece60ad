#pragma once

#include "framework/component.h"
#include "platform/core/color.h"

namespace platform {
class Graphic;
}

namespace game {

class SpriteByKeyImage;

/// An icon with a number and a level.
class IconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon, NumberIcon, LevelIcon;
  bool ShowsUserLevel = false;  // that of the person at this machine, whenever it appears
  FIELDS(Behaviour, Icon, NumberIcon, LevelIcon, ShowsUserLevel)

  void SetSpriteKey(std::string_view key);
  void ShowUserLevel();
  void SetLevel(int level);
  void SetNumber(int number);
  void OnEnable() override;
};

class StateIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon, StateIcon;  // the state's may be none
  Color ColourNormal = Color::White, ColourMarked = Color::White;
  bool ShowIcon = false;
  FIELDS(Behaviour, Icon, StateIcon, ColourNormal, ColourMarked, ShowIcon)

  void SetActiveIcon(bool value);
  void SetAlternateIcon(bool value);  // off changes nothing
};

/// A frame with five parts and a badge, moved by a flag of its animator.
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
