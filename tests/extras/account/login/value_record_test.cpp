/*
 * Checks four yes-or-no answers of a record against a table of field values.
 */
#include "extras/account/login/value_record.h"

#include <gtest/gtest.h>

using game::ValueRecord;

TEST(ValueRecord, ReportsIfItIsFilledOrEmpty) {
  struct Case {
    ValueRecord Record;
    bool Filled, AtStart, Zero, Empty;
  };
  // A value that reaches its limit is filled, and zero below a limit is empty. With all defaults
  // the limit is 0 too, and the record is neither.
  for (const Case& c : {Case{{.Start = 2, .Value = 2, .Limit = 2}, true, true, false, false},
                        {{.Count = 3, .Limit = 1}, false, true, true, true},
                        {{.Start = 1, .Value = 0.5f}, false, false, false, false},
                        {{}, false, true, true, false}}) {
    EXPECT_EQ(std::tuple(c.Record.IsFilled(), c.Record.IsAtStart(), c.Record.IsZero(), c.Record.IsEmptyWithCapacity()),
              std::tuple(c.Filled, c.AtStart, c.Zero, c.Empty))
        << c.Record.ToString();
  }
}
