#pragma once

#include <array>
#include <string>
#include <string_view>

namespace platform {

/// How one language and region writes numbers and dates.
struct Culture {
  std::string Name;      // "de-DE"; empty for the invariant culture
  std::string Language;  // "de"
  std::string Decimal = ".", Group = ",";
  std::string DatePattern = "MM/dd/yyyy", TimePattern = "HH:mm:ss";
  std::array<std::string, 12> Months, ShortMonths;
  std::array<std::string, 7> Days, ShortDays;  // from Sunday on

  static const Culture& Invariant();
  static const Culture& Current();  // the invariant culture until SetCurrent is called
  static void SetCurrent(const Culture& culture);
  static const Culture& For(std::string_view code);  // "de" or "de-DE"; throws ArgumentError for any other text
};

}  // namespace platform
