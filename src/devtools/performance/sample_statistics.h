#pragma once

#include "framework/framework.h"

namespace game {

/// Counts how often each whole number from 0 on has come. Those beyond the last bin count as the last.
class ValueHistogram {
 public:
  explicit ValueHistogram(int binCount = 1) : bins(std::max(binCount, 1)) {}

  int BinCount() const { return static_cast<int>(bins.size()); }
  int Count() const { return count; }
  void Add(int value) { AddWeighted(value, 1); }
  void AddWeighted(int value, int weight);  // IndexError for a negative value
  ValueHistogram Clone() const { return *this; }
  void Invalidate();

  // All are -1 without a sample.
  float Mean() const;
  int Mode() const;      // the lowest of the most frequent values
  float StdDev() const;  // a whole number

 private:
  std::vector<int> bins;
  int count = 0;
  mutable int cachedMode = -1;
  mutable float cachedMean = -1, cachedStdDev = -1;
};

/// The statistics of a whole run, with the means of its best and its worst stretch of time.
class WindowedStats {
 public:
  WindowedStats() = default;
  WindowedStats(int limit, int windowSeconds);

  void Add(int value);  // one that is not below the limit is only counted
  void AddToWindow(int value) { window.Add(value); }
  bool IsWindowElapsed() const;
  bool IsWindowUnstarted() const { return std::isnan(windowStart); }
  bool IsOverLimit(int value) const { return value >= limit; }

  int RoundedMean() const { return Mathf::RoundToInt(whole.Mean()); }
  int Mode() const { return whole.Mode(); }
  int StdDev() const { return TruncToInt32(whole.StdDev()); }
  int OverLimitCount() const { return overLimitCount; }
  // The open window counts too.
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

/// Times of round trips, in milliseconds.
struct LatencySamples {
  std::int64_t Total = 0, Count = 0;
  std::set<int> Distinct;

  bool Add(int milliseconds);  // whether this value is new
  std::int64_t Mean() const { return Count > 0 ? Total / Count : 0; }
  int Median() const;  // of the distinct values
};

}  // namespace game
