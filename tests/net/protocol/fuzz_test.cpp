/*
 * Feeds the protocol reader with randomly damaged copies of stored inputs, where a fixed seed and
 * a sorted list of files make each run repeat the same damage.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "support/protocol_fuzz.h"

/// Damages known inputs in the same way in each run. The fuzzer of the preset `fuzz` does it for longer.
TEST(Protocol, ReadsAnything) {
  std::set<std::filesystem::path> files;  // sorted
  // Starting from the program's own path makes the test independent of the working directory.
  const auto program = std::filesystem::read_symlink("/proc/self/exe");
  for (auto& file : std::filesystem::directory_iterator(program.parent_path() / "../../tests/fuzz/protocol"))
    files.insert(file.path());
  std::vector<std::vector<std::uint8_t>> inputs;
  for (const auto& file : files) {
    std::ifstream stream(file, std::ios::binary);
    inputs.emplace_back(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>());
  }
  ASSERT_FALSE(inputs.empty());
  std::mt19937 random(1);
  auto below = [&](std::size_t end) { return random() % end; };
  for (int round = 0; round < 15'000; ++round) {
    SCOPED_TRACE(round);
    auto data = inputs[below(inputs.size())];
    // Starting at 0 to 3 gives between four changes and one, fewer if the data runs out. About a
    // quarter remove a byte, and the others overwrite one.
    for (std::size_t i = below(4); i < 4 && !data.empty(); ++i) {
      std::size_t place = below(data.size());
      if (random() % 4 == 0) {
        data.erase(data.begin() + static_cast<std::ptrdiff_t>(place));
      } else {
        data[place] = static_cast<std::uint8_t>(random() % 3 == 0 ? 0xFF : random());
      }
    }
    test::FuzzProtocol(data);
  }
}
