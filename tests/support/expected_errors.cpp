#include "support/expected_errors.h"

#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/machine/testing.h"

namespace test {
namespace {

int expected = 0;

/// Resets the static values of the engine, as a new Runtime does: not every test has one.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { platform::ResetPerRun(); }
};

class ErrorWatch : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    expected = 0;
    platform::TakeLoggedErrors();
  }
  void OnTestEnd(const testing::TestInfo&) override {
    auto errors = platform::TakeLoggedErrors();
    if (static_cast<int>(errors.size()) == expected) return;
    std::string list;
    for (auto& error : errors) list += "\n  " + error;
    ADD_FAILURE() << "expected " << expected << " logged errors, got " << errors.size() << list;
  }
};

/// Fails a test if objects of the engine still exist after the test.
class LeakWatch : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { before = platform::LiveObjects<platform::Object>(); }
  void OnTestEnd(const testing::TestInfo&) override {
    if (platform::LiveObjects<platform::Object>() <= before) return;
    std::string list;
    for (unsigned i = 0; i < platform::ClassCount(); ++i) {
      const platform::ClassInfo& type = platform::ClassAt(i);
      if (auto count = platform::LiveObjects(type)) list += platform::FormatText("\n  {0} {1}", count, type.Name);
    }
    ADD_FAILURE() << "objects have outlived the test:" << list;
  }

  std::size_t before = 0;  // objects that an earlier, failed test has left
};

const bool isReady = [] {  // runs before main in every test program
  platform::UseScratchFolders();
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
  testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);
  testing::UnitTest::GetInstance()->listeners().Append(new LeakWatch);
  return true;
}();

}  // namespace

void ExpectErrors(int count) { expected += count; }

}  // namespace test
