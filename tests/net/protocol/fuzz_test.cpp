#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

#include "support/protocol_fuzz.h"

/// Damages known inputs for a moment. The fuzzer of the preset `fuzz` does it for longer.
TEST(Protocol, ReadsAnything) {
  std::vector<std::vector<std::uint8_t>> inputs;
  const auto program = std::filesystem::read_symlink("/proc/self/exe");
  for (auto& file : std::filesystem::directory_iterator(program.parent_path() / "../../tests/fuzz/protocol")) {
    std::ifstream stream(file.path(), std::ios::binary);
    inputs.emplace_back(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>());
  }
  ASSERT_FALSE(inputs.empty());
  std::mt19937 random(1);
  auto below = [&](std::size_t end) { return random() % end; };
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
  while (std::chrono::steady_clock::now() < end) {
    auto data = inputs[below(inputs.size())];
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
