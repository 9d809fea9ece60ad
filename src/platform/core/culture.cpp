/*
 * Builds the number and date conventions of a language from ICU's data and holds the culture in
 * use. Culture::For loads a language at its first request and serves later ones from a map that is
 * never emptied. SetCurrent stores a copy of a culture, which Current returns; before that,
 * Current falls back to the fixed English names of Invariant.
 */
#include "platform/core/culture.h"

#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>
#include <unicode/dtptngen.h>
#include <unicode/locid.h>

#include <map>
#include <memory>
#include <optional>

#include "platform/core/errors.h"
#include "platform/core/per_run.h"

namespace platform {
namespace {

PerRun<std::optional<Culture>> current;

std::string Utf8(const icu::UnicodeString& text) {
  std::string result;
  return text.toUTF8String(result);
}

// Copies exactly N strings, so `from` must point to at least that many.
template <std::size_t N>
void Take(std::array<std::string, N>& names, const icu::UnicodeString* from) {
  for (std::size_t i = 0; i < N; ++i) names[i] = Utf8(from[i]);
}

/// Returns how the language orders the parts of a date or time, as a format for FormatDate. `parts` has ICU's letters.
std::string Pattern(icu::DateTimePatternGenerator& patterns, const char* parts) {
  UErrorCode status = U_ZERO_ERROR;
  icu::UnicodeString pattern = patterns.getBestPattern(parts, status);
  // FormatDate knows "tt" for the half of the day, not ICU's "a", and a narrow no-break space
  // (U+202F) becomes a plain one. So "h:mm a" turns into "h:mm tt".
  return Utf8(pattern.findAndReplace("a", "tt").findAndReplace(icu::UnicodeString(char16_t{0x202F}), " "));
}

Culture Load(std::string_view code) {
  UErrorCode status = U_ZERO_ERROR;
  auto locale = icu::Locale::forLanguageTag(icu::StringPiece(code.data(), static_cast<int>(code.size())), status);
  // A well-formed tag can still name an unknown language. Such a locale has no three-letter code,
  // so an empty code is refused as well.
  if (U_FAILURE(status) || *locale.getISO3Language() == '\0') {
    throw ArgumentError("'" + std::string(code.substr(0, 40)) + "' is not a language code");
  }
  icu::DecimalFormatSymbols symbols(locale, status);
  icu::DateFormatSymbols dates(locale, status);
  std::unique_ptr<icu::DateTimePatternGenerator> patterns(
      icu::DateTimePatternGenerator::createInstance(locale, status));
  // ICU calls do nothing once `status` holds a failure, so one check covers the three objects
  // above. It must come before `patterns` is used, which may be null after a failure.
  if (U_FAILURE(status)) throw InvalidOperationError("no data for the language " + std::string(code));

  Culture culture;
  culture.Name = code;
  culture.Language = locale.getLanguage();
  culture.Decimal = Utf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
  culture.Group = Utf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
  culture.DatePattern = Pattern(*patterns, "yyyyMMdd");
  // The letter j asks ICU for the hour cycle that the locale prefers, such as H, or h with a half
  // of the day.
  culture.TimePattern = Pattern(*patterns, "jjmmss");
  int count;
  using Symbols = icu::DateFormatSymbols;
  Take(culture.Months, dates.getMonths(count, Symbols::FORMAT, Symbols::WIDE));
  Take(culture.ShortMonths, dates.getMonths(count, Symbols::FORMAT, Symbols::ABBREVIATED));
  Take(culture.Days, dates.getWeekdays(count, Symbols::FORMAT, Symbols::WIDE) + 1);  // ICU's first day is empty
  Take(culture.ShortDays, dates.getWeekdays(count, Symbols::FORMAT, Symbols::ABBREVIATED) + 1);
  return culture;
}

}  // namespace

const Culture& Culture::Invariant() {
  static const auto& invariant =
      *new Culture{.Months = {"January", "February", "March", "April", "May", "June", "July", "August", "September",
                              "October", "November", "December"},
                   .ShortMonths = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"},
                   .Days = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"},
                   .ShortDays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"}};
  return invariant;
}

const Culture& Culture::Current() { return *current ? **current : Invariant(); }

void Culture::SetCurrent(const Culture& culture) { *current = culture; }

const Culture& Culture::For(std::string_view code) {
  static auto& known = *new std::map<std::string, Culture, std::less<>>;
  auto found = known.find(code);
  // Load runs before the insertion, so a code that throws leaves no entry behind. Adding to a map
  // does not move its other entries, so references returned earlier stay valid.
  if (found == known.end()) found = known.emplace(code, Load(code)).first;
  return found->second;
}

}  // namespace platform
