/*
 * Checks that a parallel loop runs each index exactly once, even for no work, and rethrows an
 * error to its caller.
 */
#include "platform/machine/workers.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>
#include <vector>

using platform::Workers;

TEST(Workers, ShareTheWorkAndPassErrorsOn) {
  for (int count : {0, 1, 1000}) {
    std::vector<int> done(static_cast<std::size_t>(count));
    Workers::ForEach(count, [&](int i) { ++done[static_cast<std::size_t>(i)]; });
    EXPECT_EQ(done, std::vector<int>(static_cast<std::size_t>(count), 1));
  }
  std::atomic<int> begun = 0;
  auto failing = [&](int i) {
    ++begun;
    if (i == 7) throw std::runtime_error("the seventh");
  };
  EXPECT_THROW(Workers::ForEach(100, failing), std::runtime_error);
  // Indices start at 0, so index 7 is the eighth to begin.
  EXPECT_GE(begun, 8);
}
