/*
 * Stamps the record at the moment of serialising, replacing any earlier stamp.
 */
#include "extras/framework/timestamped_record.h"

namespace game {

std::string TimestampedRecord::ToJson() {
  Timestamp = FormatDate(WallClock::Local(), "yyyy-MM-dd HH:mm:ss");
  return platform::ToJson(*this);
}

}  // namespace game
