#pragma once

#include "framework/component.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/gauges/clamped_fill_bar.h"

namespace game {

class BundleLoadProgress;

/// Holds the progress of a download. `StartTime` is real time in seconds.
struct DownloadProgress {
  static constexpr float MiB = 1048576;
  float StartTime = 0;
  float DownloadedBytes = 0, TotalBytes = 0;
  int Pending = 0;                              // files that are not loaded yet
  float CachedBytes = 0, CachedTotalBytes = 0;  // bytes of bundles that were cached before the download
  RECORD(StartTime, DownloadedBytes, TotalBytes, Pending, CachedBytes, CachedTotalBytes)

  int LoadedMiB() const { return TruncToInt32((DownloadedBytes - CachedBytes) / MiB); }
  int TotalMiB() const { return TruncToInt32((TotalBytes - CachedTotalBytes) / MiB); }
};

/// Shows a bar. A marker and a percentage move along with the end of the filled part.
class ProgressBarView : public Behaviour {
 public:
  static constexpr std::string_view CompleteFlag = "Complete";  // flag of the label's animator
  Ref<ClampedFillBar> Bar;
  Ref<RectTransform> Marker;
  Ref<Text> Label;  // optional
  FIELDS(Behaviour, Bar, Marker, Label)

  float Value() const { return Bar->Fill(); }
  void SetValue(float value) const;
  void Refresh() const;
  void ShowPercent(float fraction) const;
  void MoveToX(float x, RectTransform& target, float halfWidth) const;  // stays inside the bar
};

/// Shows a download. The bar already moves before the first bytes arrive, and is only full when all files are loaded.
class TimedFillBar : public Behaviour {
 public:
  static constexpr float MaxFill = 0.95f;
  float Duration = 2;                  // seconds
  float Gain = DownloadProgress::MiB;  // bytes that the bar pretends to have loaded after `Duration`
  Ref<ProgressBarView> Bar;
  FIELDS(Behaviour, Duration, Gain, Bar)

  static Ref<TimedFillBar> Build(GameObject& parent);
  void Tick(const DownloadProgress& state) const;
  void Reset() const { Bar->SetValue(0); }
};

/// Reports the progress of a download to its listeners.
class DownloadProgressSource : public Behaviour, public IComponent {
 public:
  EngineEvent<const DownloadProgress&> Progressed;
  FIELDS(Behaviour, Progressed)
  float StartTime = 0;

  void Report(const BundleLoadProgress& bundles);
  void OnEnable() override { StartTime = Time::RealtimeSinceStartup(); }
};

/// Updates `Bar` with the progress from the DownloadProgressSource on the same object.
class TimedFillRelay : public Behaviour {
 public:
  Ref<TimedFillBar> Bar;
  FIELDS(Behaviour, Bar)
  void Start() override;
  void Pass(const DownloadProgress& progress) const { Bar->Tick(progress); }
};

}  // namespace game
