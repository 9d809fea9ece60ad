/*
 * Gathers whole-number samples into histograms and derives statistics from them on demand.
 * WindowedStats feeds each sample below the limit to a histogram of the whole run and to one of
 * the current time window. A window is closed by the first sample that comes after its time is up,
 * and its mean then updates the lowest and the highest window mean. LatencySamples works apart
 * from this, with a running total and a set of distinct values.
 */
#include "devtools/performance/sample_statistics.h"

#include <algorithm>

#include "services/loop/game_time.h"

namespace game {

void ValueHistogram::AddWeighted(int value, int weight) {
  if (weight <= 0) return;
  // At runs before count changes, so a rejected negative value leaves the histogram as it was.
  At(bins, std::min(value, BinCount() - 1)) += weight;
  count += weight;
  Invalidate();
}

void ValueHistogram::Invalidate() {
  // Real results are never negative, so -1 can mean both "not calculated" and "no samples".
  cachedMode = -1;
  cachedMean = cachedStdDev = -1;
}

float ValueHistogram::Mean() const {
  if (cachedMean >= 0 || count == 0) return cachedMean;
  std::int64_t sum = 0;
  for (int value = 0; value < BinCount(); ++value) sum += std::int64_t{value} * bins[value];
  return cachedMean = static_cast<float>(sum) / static_cast<float>(count);
}

int ValueHistogram::Mode() const {
  if (cachedMode >= 0 || count == 0) return cachedMode;
  return cachedMode = static_cast<int>(std::ranges::max_element(bins) - bins.begin());
}

float ValueHistogram::StdDev() const {
  if (cachedStdDev >= 0 || count == 0) return cachedStdDev;
  const float mean = Mean();
  float squares = 0;
  for (int value = 0; value < BinCount(); ++value) {
    const float distance = static_cast<float>(value) - mean;
    squares += distance * distance * static_cast<float>(bins[value]);
  }
  // Divides by the full count: for the samples 1 and 4 the mean is 2.5, the variance 2.25 and the
  // root 1.5, which is returned as 1.
  const double variance = squares / static_cast<float>(count);
  return cachedStdDev = static_cast<float>(std::trunc(std::sqrt(variance)));
}

WindowedStats::WindowedStats(int limit, int windowSeconds)
    : limit(limit), windowSeconds(windowSeconds), whole(limit), window(limit) {}

void WindowedStats::Add(int value) {
  if (IsOverLimit(value)) {
    ++overLimitCount;
    return;
  }
  whole.Add(value);
  if (IsWindowUnstarted()) StartWindow();
  // Checked before the value is added, so a late sample belongs to the new window. A pause creates
  // no empty windows.
  if (IsWindowElapsed()) {
    CloseWindow();
    StartWindow();
  }
  AddToWindow(value);
}

bool WindowedStats::IsWindowElapsed() const {
  return GameTime::Now().Seconds - windowStart >= static_cast<float>(windowSeconds);
}

void WindowedStats::StartWindow() {
  windowStart = GameTime::Now().Seconds;
  window = ValueHistogram(limit);
}

// Leaves the bins as they are, because the two getters below also call it while the window is
// still filling.
void WindowedStats::CloseWindow() {
  if (window.Count() == 0) return;
  const int mean = TruncToInt32(window.Mean());
  minWindowMean = std::min(minWindowMean, mean);
  maxWindowMean = std::max(maxWindowMean, mean);
}

int WindowedStats::MinWindowMean() {
  CloseWindow();
  return minWindowMean;
}

int WindowedStats::MaxWindowMean() {
  CloseWindow();
  return maxWindowMean;
}

bool LatencySamples::Add(int milliseconds) {
  Total += milliseconds;
  ++Count;
  return Distinct.insert(milliseconds).second;
}

int LatencySamples::Median() const {
  // With an even number of values this takes the upper middle one: 10, 20, 30, 40 gives index 2,
  // so 30.
  return Distinct.empty() ? 0 : *std::next(Distinct.begin(), std::ssize(Distinct) / 2);
}

}  // namespace game
