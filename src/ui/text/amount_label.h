#pragma once

#include "ui/looks/color_palette.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// A price, with the full one beside it when it is reduced, in a colour that says whether the user can pay it.
class AmountLabel : public Behaviour {
 public:
  enum Currencies { Secondary = 0, Primary = 1, NoCurrency = 2 };

  Ref<platform::Text> Text;  // the one on its own object unless it is set
  bool Colorize = true;
  PaletteColorRef ShortColor, EnoughColor;
  std::int32_t CurrencyKind = NoCurrency;
  FIELDS(Behaviour, Text, Colorize, ShortColor, EnoughColor, CurrencyKind)

  std::int32_t Total = 0, Amount = 0;

  void Set(std::int32_t total, std::int32_t amount);
  void Refresh();
  static void RefreshAll();               // those that are enabled
  void CompareWith(Currencies currency);  // for prefabs: red or white

  void OnEnable() override;
  void OnDisable() override;

 private:
  static PerRun<OrderedSet<Ref<AmountLabel>>> Registry;
};

}  // namespace game
