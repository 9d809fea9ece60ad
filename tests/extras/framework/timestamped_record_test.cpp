/*
 * Writes a derived record as JSON under a fixed clock and reads it back.
 */
#include "extras/framework/timestamped_record.h"

#include <gtest/gtest.h>

using namespace game;

TEST(TimestampedRecord, ContainsTheTimeOfWriting) {
  struct Report : TimestampedRecord {
    int Score = 7;
    FIELDS(TimestampedRecord, Score)
  } report;
  Clocks().Wall = 638'000'000'000'000'000;
  std::string json = report.ToJson();
  std::int64_t written = 0;
  EXPECT_TRUE(TryParseDate(report.Timestamp, "yyyy-MM-dd HH:mm:ss", written));
  EXPECT_EQ(written, WallClock::Local());
  Clocks() = {};

  Report read;
  // Cleared first, because the default of 7 would hide a score that was not read.
  read.Score = 0;
  FromJson(json, read);
  EXPECT_EQ(read.Timestamp, report.Timestamp);
  EXPECT_EQ(read.Score, 7);
}
