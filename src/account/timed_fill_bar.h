#pragma once

#include "framework/framework.h"
#include "platform/ui/slider.h"

namespace game {

/// How far a download is. `StartTime` is real time in seconds.
struct DownloadProgress {
  float StartTime = 0;
  float DownloadedBytes = 0, TotalBytes = 0;
  int Pending = 0;  // files that are still to come
  RECORD(StartTime, DownloadedBytes, TotalBytes, Pending)
};

/// A bar that moves before the first bytes arrive and stops short of its end until everything is there.
class TimedFillBar : public Behaviour {
 public:
  static constexpr float MaxFill = 0.95f;
  float Duration = 2;    // seconds
  float Gain = 1048576;  // bytes that the time counts for
  Ref<Slider> Bar;
  FIELDS(Behaviour, Duration, Gain, Bar)

  void Tick(const DownloadProgress& state) const;
  void Reset() const { Bar->SetValue(0); }
};

/// Beside it: reports the progress.
class DownloadProgressSource : public Behaviour {
 public:
  EngineEvent<const DownloadProgress&> Progressed;
  FIELDS(Behaviour, Progressed)
};

}  // namespace game
