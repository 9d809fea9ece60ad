/*
 * Formats the numbers of a record as one line of text; the record itself stays unchanged.
 */
#include "extras/account/login/value_record.h"

#include "platform/core/text.h"

namespace game {

std::string ValueRecord::ToString() const {
  return platform::FormatText("record {0}, count {1}: {2} of {3} from {4}, {5} per second", Index, Count, Value, Limit,
                              Start, Speed);
}

}  // namespace game
