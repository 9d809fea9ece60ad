// Measures the cloning of an object with serialized fields.

#include "platform/core/fields.h"

#include <benchmark/benchmark.h>

namespace {

struct Horn : platform::Described {
  float Volume = 1, Pitch = 2;
  std::string Sound = "a name that needs memory of its own";
  std::vector<int> Tones = {1, 2, 3, 4};
  FIELDS(Described, Volume, Pitch, Sound, Tones)
};

void CopiesAuthoredFields(benchmark::State& state) {
  Horn from, to;
  for (auto _ : state) {
    platform::CopyFields(to, from);
    benchmark::DoNotOptimize(to);
  }
}
BENCHMARK(CopiesAuthoredFields);

}  // namespace
