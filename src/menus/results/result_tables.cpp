/*
 * Looks up a player's record in a battle result, and turns records into the texts of table
 * columns.
 */
#include "menus/results/result_tables.h"

#include <algorithm>

#include "framework/needs/log.h"
#include "services/loop/time_format.h"
#include "ui/numbers/number_text.h"

namespace game {

REGISTER(ResultComponent);
REGISTER(BattlePayComponent);

// Tries the three lists in turn, so callers need not know whether the mode has sides. An id
// without a record, such as a spectator's, leads to the warning. The empty record is static, so
// the returned reference stays valid.
const ResultRecord& IdLookupTables::Find(EntityId id) const {
  for (const auto* list : {&ListA, &ListB, &ListC}) {
    if (auto found = std::ranges::find(*list, id, &ResultRecord::RecordId); found != list->end()) return *found;
  }
  Log::LoggerOf<IdLookupTables>().Format(LogLevel::Warn, "The battle result has no record for player {0}", id);
  static const ResultRecord none;
  return none;
}

std::string IdLookupTables::ToText() const { return "IdLookupTables " + ToJson(*this); }

std::string ScoreColumns::Title(const ResultRecord& record) {
  return FormatText("{0} / {1}", record.Kills, record.Deaths);
}
std::string ScoreColumns::Value(const ResultRecord& record) { return NumberText::FormatInt(record.Priority); }

const ModeEntry& ModeColumns::Entry() {
  return ModeTable::Get(static_cast<std::uint8_t>(BattleModeKind::LastStanding));
}
std::string ModeColumns::Title(const ResultRecord& record) { return ToText(record.Kills); }
// `Priority` holds seconds in this mode, not points.
std::string ModeColumns::Value(const ResultRecord& record) { return TimeText::MinutesSeconds(record.Priority); }

}  // namespace game
