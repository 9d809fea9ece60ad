/*
 * Checks WallClock::Local against Now in several time zones, with one moment stored in
 * Clocks().Wall.
 */
#include "platform/core/time.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/core/per_run.h"

using namespace platform;

TEST(WallClock, FollowsTheTimeZone) {
  constexpr std::int64_t hour = 36'000'000'000;  // in ticks
  const char* zone = std::getenv("TZ");
  // Copies the old value, because setenv may invalidate the pointer from getenv.
  ScopeExit restore([before = std::string(zone ? zone : ""), isSet = zone != nullptr] {
    isSet ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
    Clocks().Wall = 0;
  });
  Clocks().Wall = WallClock::Now();
  // POSIX reverses the sign: "UTC-3" is three hours ahead of UTC.
  for (const auto& [name, hours] : {std::pair("UTC-3", 3), {"UTC+5", -5}, {"UTC", 0}}) {
    setenv("TZ", name, 1);
    EXPECT_EQ(WallClock::Local() - WallClock::Now(), hours * hour) << name;
  }
}
