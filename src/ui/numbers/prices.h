#pragma once

#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

std::string UsualPrice(std::string_view price);  // rich text that stands behind a reduced one
std::string DiscountText(float fraction);        // "-12.5%"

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
  static void RefreshAll();                                      // those that are enabled
  void CompareWith(Currencies currency, bool isOnMain = false);  // for prefabs: red, or like other texts

  void OnEnable() override;
  void OnDisable() override;

 private:
  static PerRun<OrderedSet<Ref<AmountLabel>>> Registry;
};

/// A number of things, and their price.
class CountedAmountRow : public Behaviour {
 public:
  LocalizedKey CaptionKey;
  Ref<Text> CaptionText;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, CaptionKey, CaptionText, Amount)
  int Number = 0, StoredAmount = 0;

  void Set(int number, int total, int amount);  // the full price, and the one to pay
};

class PricePairView : public Behaviour {
 public:
  Ref<AmountLabel> FullPriceLabel, PriceLabel;  // only the first says whether the player can pay; the other may be none
  FIELDS(Behaviour, FullPriceLabel, PriceLabel)

  void Set(int fullPrice, int price);
};

}  // namespace game
