#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>

namespace test {

/// Writes sound to a WAV file. Samples are between -1 and 1; the channels alternate.
inline void WriteWave(const std::filesystem::path& path, std::span<const float> samples, int sides, int rate) {
  std::ofstream file(path, std::ios::binary);
  auto put = [&](std::int64_t value, int bytes) {
    for (; bytes > 0; --bytes, value >>= 8) file.put(static_cast<char>(value));
  };
  const auto size = static_cast<std::int64_t>(samples.size() * 2);
  file << "RIFF", put(36 + size, 4), file << "WAVEfmt ", put(16, 4), put(1, 2), put(sides, 2), put(rate, 4);
  put(rate * 2 * sides, 4), put(2 * sides, 2), put(16, 2), file << "data", put(size, 4);
  for (float sample : samples) put(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767), 2);
}

}  // namespace test
