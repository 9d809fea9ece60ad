#include "support/expected_errors.h"

#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/machine/testing.h"

namespace test {
namespace {

int expected = 0;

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

const bool isReady = [] {  // before main, in every test program
  platform::UseScratchFolders();
  testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);
  return true;
}();

}  // namespace

void ExpectErrors(int count) { expected += count; }

}  // namespace test
