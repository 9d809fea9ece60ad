#pragma once

#include "framework/framework.h"

namespace game {

/// A record with the time at which it was written.
struct TimestampedRecord : Described {
  std::string Timestamp;  // local date and time
  FIELDS(Described, Timestamp)

  std::string ToJson();
};

}  // namespace game
