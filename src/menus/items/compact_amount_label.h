#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// A price in few characters, on the text of its object; red when the player cannot pay it.
class CompactAmountLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ThousandsSuffix = "K";

  Color ShortageColor = Color::Red;
  Ref<GameObject> TotalObject;  // the price before a reduction; both may be none
  Ref<Text> TotalText;
  bool IsSecondary = false;  // its currency
  FIELDS(Behaviour, ShortageColor, TotalObject, TotalText, IsSecondary)
  Color NormalColor = Color::White;
  std::int64_t Value = 0, Total = 0;

  static std::string FormatCompact(std::int64_t amount);  // in full below ten million
  static std::string FormatThousands(std::int64_t amount);
  void Show(std::int64_t value, std::int64_t total, std::int64_t balance);
  void SetTotalVisible(bool isVisible) const;
  void SetTotalText(std::string_view text) const;
  void SetColor(const Color& color);  // a warning stays
  void Awake() override;
};

}  // namespace game
