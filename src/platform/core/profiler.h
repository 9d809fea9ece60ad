/*
 * Declares heap counters and a scope timer that share one switch.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace platform {

struct Profiler {
  static bool Enabled;
  static std::int64_t TotalReservedMemory();
  static std::int64_t TotalAllocatedMemory();
  static std::int64_t ManagedMemory();

  /// Measures its scope while the profiler is enabled.
  class [[nodiscard]] Sample {
   public:
    explicit Sample(std::string_view name);
    ~Sample();
    Sample(const Sample&) = delete;
    Sample& operator=(const Sample&) = delete;

   private:
    // Only a view: the characters must outlive the sample, because the destructor reads them for
    // the log line.
    std::string_view name;
    std::int64_t start;
  };
};

}  // namespace platform
