#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Shows a price in few characters, in red if the player cannot pay it.
class CompactAmountLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ThousandsSuffix = "K";

  Color ShortageColor = Color::Red;
  Ref<GameObject> TotalObject;  // shows TotalText, the full price, while the price is reduced; both are optional
  Ref<Text> TotalText;
  bool IsSecondary = false;  // whether the price is in the second currency
  FIELDS(Behaviour, ShortageColor, TotalObject, TotalText, IsSecondary)
  Color NormalColor = Color::White;
  std::int64_t Value = 0, Total = 0;

  static std::string FormatCompact(std::int64_t amount);  // amounts below ten million keep all digits
  static std::string FormatThousands(std::int64_t amount);
  void Show(std::int64_t value, std::int64_t total, std::int64_t balance);
  void SetTotalVisible(bool isVisible) const;
  void SetTotalText(std::string_view text) const;
  void SetColor(const Color& color);  // does not change the red of a price that the player cannot pay
  void Awake() override;
};

}  // namespace game
