#pragma once

#include "framework/framework.h"

namespace game {

/// Counts how often each whole number from 0 on was added. Larger numbers than the last bin are counted there.
class ValueHistogram {
 public:
  explicit ValueHistogram(int binCount = 1) : bins(std::max(binCount, 1)) {}

  int BinCount() const { return static_cast<int>(bins.size()); }
  int Count() const { return count; }
  void Add(int value) { AddWeighted(value, 1); }
  void AddWeighted(int value, int weight);  // throws IndexError for a negative value
  ValueHistogram Clone() const { return *this; }
  void Invalidate();

  // Return -1 without samples.
  float Mean() const;
  int Mode() const;      // the lowest of the most frequent values
  float StdDev() const;  // rounded down to a whole number

 private:
  std::vector<int> bins;
  int count = 0;
  mutable int cachedMode = -1;
  mutable float cachedMean = -1, cachedStdDev = -1;
};

/// Calculates statistics of all samples, and the averages of the best and the worst time window.
class WindowedStats {
 public:
  WindowedStats() = default;
  WindowedStats(int limit, int windowSeconds);

  void Add(int value);  // values at or above the limit are only counted
  void AddToWindow(int value) { window.Add(value); }
  bool IsWindowElapsed() const;
  bool IsWindowUnstarted() const { return std::isnan(windowStart); }
  bool IsOverLimit(int value) const { return value >= limit; }

  int RoundedMean() const { return Mathf::RoundToInt(whole.Mean()); }
  int Mode() const { return whole.Mode(); }
  int StdDev() const { return TruncToInt32(whole.StdDev()); }
  int OverLimitCount() const { return overLimitCount; }
  // Both functions include the unfinished window.
  int MinWindowMean();
  int MaxWindowMean();

 private:
  void StartWindow();
  void CloseWindow();

  int limit = 0, windowSeconds = 0;
  ValueHistogram whole, window;
  float windowStart = std::numeric_limits<float>::quiet_NaN();
  int overLimitCount = 0;
  int minWindowMean = std::numeric_limits<int>::max(), maxWindowMean = std::numeric_limits<int>::min();
};

/// Holds the durations of round trips, in milliseconds.
struct LatencySamples {
  std::int64_t Total = 0, Count = 0;
  std::set<int> Distinct;

  bool Add(int milliseconds);  // true if the value is new
  std::int64_t Mean() const { return Count > 0 ? Total / Count : 0; }
  int Median() const;  // of the distinct values
};

}  // namespace game
