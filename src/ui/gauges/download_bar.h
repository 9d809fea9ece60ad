#pragma once

#include "framework/component.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/gauges/clamped_fill_bar.h"

namespace game {

class BundleLoadProgress;

/// How far a download is. `StartTime` is real time in seconds.
struct DownloadProgress {
  static constexpr float MiB = 1048576;
  float StartTime = 0;
  float DownloadedBytes = 0, TotalBytes = 0;
  int Pending = 0;                              // files that are still to come
  float CachedBytes = 0, CachedTotalBytes = 0;  // the part of both that is on this machine already
  RECORD(StartTime, DownloadedBytes, TotalBytes, Pending, CachedBytes, CachedTotalBytes)

  int LoadedMiB() const { return TruncToInt32((DownloadedBytes - CachedBytes) / MiB); }
  int TotalMiB() const { return TruncToInt32((TotalBytes - CachedTotalBytes) / MiB); }
};

/// A bar with a marker and a percentage that ride along it.
class ProgressBarView : public Behaviour {
 public:
  static constexpr std::string_view CompleteFlag = "Complete";  // of the label's animator
  Ref<ClampedFillBar> Bar;
  Ref<RectTransform> Marker;
  Ref<Text> Label;  // may be none
  FIELDS(Behaviour, Bar, Marker, Label)

  float Value() const { return Bar->Fill(); }
  void SetValue(float value) const;
  void Refresh() const;
  void ShowPercent(float fraction) const;
  void MoveToX(float x, RectTransform& target, float halfWidth) const;  // but not past the bar's ends
};

/// A bar that moves before the first bytes arrive and stops short of its end until everything is there.
class TimedFillBar : public Behaviour {
 public:
  static constexpr float MaxFill = 0.95f;
  float Duration = 2;                  // seconds
  float Gain = DownloadProgress::MiB;  // bytes that the time counts for
  Ref<ProgressBarView> Bar;
  FIELDS(Behaviour, Duration, Gain, Bar)

  static Ref<TimedFillBar> Build(GameObject& parent);
  void Tick(const DownloadProgress& state) const;
  void Reset() const { Bar->SetValue(0); }
};

/// Beside a panel of a download: reports the progress.
class DownloadProgressSource : public Behaviour, public IComponent {
 public:
  EngineEvent<const DownloadProgress&> Progressed;
  FIELDS(Behaviour, Progressed)
  float StartTime = 0;

  void Report(const BundleLoadProgress& bundles);
  void OnEnable() override { StartTime = Time::RealtimeSinceStartup(); }
};

/// Moves its bar with the download beside it.
class TimedFillRelay : public Behaviour {
 public:
  Ref<TimedFillBar> Bar;
  FIELDS(Behaviour, Bar)
  void Start() override;
  void Pass(const DownloadProgress& progress) const { Bar->Tick(progress); }
};

}  // namespace game
