#pragma once

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "platform/core/color.h"
#include "platform/ui/button.h"
#include "ui/numbers/prices.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

class IconValueLabel : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<platform::Text> Text;
  int Value = 0;
  std::string Format = "{0}";
  FIELDS(Behaviour, Icon, Text, Value, Format)
  const std::string& IconKey() const;
  void SetIconKey(std::string_view key);
  void SetValue(int value);
};

/// Shows an icon with a number and a level.
class IconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon, NumberIcon, LevelIcon;
  bool ShowsUserLevel = false;  // shows the user's own level each time the view appears
  FIELDS(Behaviour, Icon, NumberIcon, LevelIcon, ShowsUserLevel)

  void SetSpriteKey(std::string_view key);
  void ShowUserLevel();
  void SetLevel(int level);
  void SetNumber(int number);
  void OnEnable() override;
};

class StateIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon, StateIcon;  // `StateIcon` is optional
  Color ColourNormal = Color::White, ColourMarked = Color::White;
  bool ShowIcon = false;
  FIELDS(Behaviour, Icon, StateIcon, ColourNormal, ColourMarked, ShowIcon)

  void AddStateIcon();  // for prefabs: adds a small icon at the corner of `Icon`
  void SetActiveIcon(bool value);
  void SetAlternateIcon(bool value);  // does nothing for false
};

/// Shows an icon with an amount.
class QueryRowView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, Icon, Amount)

  /// Shows the full amount and the reduced amount. Returns false if the icon has not changed.
  bool Set(std::int64_t amount, std::string_view iconKey, std::int64_t second) {
    Amount->Set(Shown(amount), Shown(second));
    return Icon->SetKey(iconKey);
  }
  static void PressButton(const Component& component) { component.GetComponent<Button>()->OnClick.Invoke(); }

 private:
  static std::int32_t Shown(std::int64_t amount) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(amount, INT32_MIN, INT32_MAX));
  }
};

}  // namespace game
