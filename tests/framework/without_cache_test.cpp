// Runs all tests of this program a second time without the cache of prepared calls. The results must be the same.

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "framework/engine/invocation_cache.h"

namespace {

constexpr const char* Switch = "FRAMEWORK_WITHOUT_CACHE";
const bool isSwitched = game::InvocationCache::IsSwitchedOff = std::getenv(Switch) != nullptr;

}  // namespace

TEST(PreparedCalls, AllTestsPassWithoutTheCache) {
  if (isSwitched) return;
  std::string program = std::filesystem::read_symlink("/proc/self/exe");
  EXPECT_EQ(std::system((std::string(Switch) + "=1 '" + program + "' --gtest_brief=1").c_str()), 0);
}
