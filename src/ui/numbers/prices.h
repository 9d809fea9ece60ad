#pragma once

#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

/// Returns the full price as rich text, to be shown after a reduced price.
std::string UsualPrice(std::string_view price);
std::string DiscountText(float fraction);  // "-12.5%"

/// Shows a price. If the price is reduced, the full price follows. The colour shows whether the user can pay.
class AmountLabel : public Behaviour {
 public:
  enum Currencies { Secondary = 0, Primary = 1, NoCurrency = 2 };

  Ref<platform::Text> Text;  // default: the text on the same object
  bool Colorize = true;
  PaletteColorRef ShortColor, EnoughColor;
  std::int32_t CurrencyKind = NoCurrency;
  FIELDS(Behaviour, Text, Colorize, ShortColor, EnoughColor, CurrencyKind)

  std::int32_t Total = 0, Amount = 0;

  void Set(std::int32_t total, std::int32_t amount);
  void Refresh();
  static void RefreshAll();  // refreshes all enabled labels
  /// Sets the currency and the colours. The price is red if the user cannot pay.
  void CompareWith(Currencies currency, bool isOnMain = false);

  void OnEnable() override;
  void OnDisable() override;

 private:
  static PerRun<OrderedSet<Ref<AmountLabel>>> Registry;
};

/// Shows a number of things and their price.
class CountedAmountRow : public Behaviour {
 public:
  LocalizedKey CaptionKey;
  Ref<Text> CaptionText;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, CaptionKey, CaptionText, Amount)
  int Number = 0, StoredAmount = 0;

  void Set(int number, int total, int amount);  // `total` is the full price, `amount` the price to pay
};

class PricePairView : public Behaviour {
 public:
  /// Only `FullPriceLabel` shows whether the user can pay; `PriceLabel` is optional.
  Ref<AmountLabel> FullPriceLabel, PriceLabel;
  FIELDS(Behaviour, FullPriceLabel, PriceLabel)

  void Set(int fullPrice, int price);
};

}  // namespace game
