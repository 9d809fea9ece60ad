/*
 * Registers component and event types of the daily rewards and implements two lookups: from a key
 * to its row in a table of ranges, and from a count to a word form. Data that does not fit leads
 * to a fallback, not to a failure.
 */
#include "menus/daily/daily_entries.h"

#include "framework/needs/log.h"
#include "services/math/int_range.h"
#include "ui/lists/entry_value_event.h"
#include "ui/text/plural_forms.h"

namespace game {

REGISTER(EntryValueEvent);
REGISTER(DailyEntryMarker);
REGISTER(EntryRevealedMarker);
REGISTER(EntryAlternateMarker);
REGISTER(EntryReplacedMarker);
REGISTER(EntryHighlightMarker);
REGISTER(EntryKeyComponent);
REGISTER(EntryLevelComponent);
REGISTER(EntryProgressComponent);
REGISTER(EntryRewardComponent);
REGISTER(EntryRewardItemsComponent);
REGISTER(EntryRewardKindComponent);
REGISTER(EntryLabelsComponent);
REGISTER(EntryStateComponent);
REGISTER(EntryTimeComponent);
REGISTER(ClockComponent);
REGISTER(EntryRangeTableComponent);
REGISTER(EntryTextComponent);
REGISTER(EntryCountComponent);
REGISTER(EntryPluralComponent);
REGISTER(EntryViewRequestEvent);
REGISTER(EntryRelayEvent);
REGISTER(EntryGroupComponent);
REGISTER(EntryCardData);
REGISTER(EntryCardItemMarker);
REGISTER(EntryCardContainerMarker);

// Where ranges overlap, the earlier row wins: with "1-5" before "3-7", key 4 gets "1-5". The error
// is caught inside the loop, so a malformed range costs only its own row.
const EntryRangeRow* EntryRangeTableComponent::RowOf(int key) const {
  ILog& log = Log::LoggerOf<EntryRangeTableComponent>();
  for (const EntryRangeRow& row : Rows) {
    try {
      if (IntRange::Parse(row.Range).Contains(key)) return &row;
    } catch (const Error& error) {
      log.Format(LogLevel::Warn, "Row of a reward table skipped, \"{0}\" is not a range of keys: {1}", row.Range,
                 error.Message());
    }
  }
  log.Format(LogLevel::Warn, "The reward table has no row for the key {0}", key);
  return nullptr;
}

// A form index past the end falls back to the first form.
std::string EntryPluralComponent::PluralWord(float count) const {
  if (Forms.empty()) return {};
  const auto form = static_cast<std::size_t>(PluralForms::FormFor(TruncToInt32(count)));
  return Forms[form < Forms.size() ? form : 0];
}

}  // namespace game
