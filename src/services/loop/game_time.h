/*
 * Defines the clock interface that services use, its implementation on the platform's clocks, and
 * GameTime, a value type for moments in real time. GameTime::Now asks the injected ClockSource;
 * the other operations work on stored values alone. Replacing the source therefore changes where
 * new times come from, but not how they are compared or combined.
 */
#pragma once

#include "framework/injected.h"

namespace game {

/// Gives services and features access to the engine's clocks.
class ITimeSource {
 public:
  // Lets an implementation be destroyed through a pointer to this interface.
  virtual ~ITimeSource() = default;
  virtual float Time() const = 0;
  virtual float TimeSinceLevelLoad() const = 0;
  virtual float DeltaTime() const = 0;
  virtual float FixedTime() const = 0;
  virtual float UnscaledTime() const = 0;
  virtual float UnscaledDeltaTime() const = 0;
  virtual float FixedDeltaTime() const = 0;
  virtual void SetFixedDeltaTime(float seconds) = 0;
  virtual float MaximumDeltaTime() const = 0;
  virtual void SetMaximumDeltaTime(float seconds) = 0;
  virtual float SmoothDeltaTime() const = 0;
  virtual float TimeScale() const = 0;
  virtual void SetTimeScale(float value) = 0;
  virtual int FrameCount() const = 0;
  virtual int RenderedFrameCount() const = 0;
  virtual float RealtimeSinceStartup() const = 0;
  virtual int CaptureFramerate() const = 0;  // frames per second, 0 for real time
  // Takes frames per second; 0 returns to real time.
  virtual void SetCaptureFramerate(int value) = 0;
};

// Holds no state of its own, so separate instances give the same readings and a setting made
// through one is seen through the others.
class EngineTimeSource final : public ITimeSource {
 public:
  float Time() const override;
  float TimeSinceLevelLoad() const override;
  float DeltaTime() const override;
  float FixedTime() const override;
  float UnscaledTime() const override;
  float UnscaledDeltaTime() const override;
  float FixedDeltaTime() const override;
  void SetFixedDeltaTime(float seconds) override;
  float MaximumDeltaTime() const override;
  void SetMaximumDeltaTime(float seconds) override;
  float SmoothDeltaTime() const override;
  float TimeScale() const override;
  void SetTimeScale(float value) override;
  int FrameCount() const override;
  int RenderedFrameCount() const override;
  float RealtimeSinceStartup() const override;
  int CaptureFramerate() const override;
  void SetCaptureFramerate(int value) override;
};

/// A point in time: real seconds since the program started, neither scaled nor paused.
struct GameTime {
  // A float loses resolution as it grows: from 65536 s, about 18 hours, neighbouring values are
  // 1/128 s apart, so short intervals become coarse.
  float Seconds = 0;

  static GameTime Now();
  GameTime AddSeconds(float seconds) const { return {Seconds + seconds}; }
  // The conversion to float comes before the division, so 250 ms adds 0.25 s; dividing the
  // integers would add 0.
  GameTime AddMilliseconds(std::int64_t ms) const { return {Seconds + static_cast<float>(ms) / 1000}; }
  // Signed: negative when `a` is the earlier time.
  static float Difference(GameTime a, GameTime b) { return a.Seconds - b.Seconds; }
  // Stays at 0 before `from` and at 1 after `to`, provided that `from` is the earlier.
  float Progress(GameTime from, GameTime to) const;  // 0 at `from`, 1 at `to`
  float ProgressOver(GameTime start, float duration) const;
  std::int64_t ToMilliseconds(std::int64_t baseMs) const;       // on a clock that showed `baseMs` at time 0
  static float SecondsBetween(std::int64_t a, std::int64_t b);  // between two results of ToMilliseconds
  int CompareTo(GameTime other) const;                          // NaN is less than all other times
  std::string ToText() const;

  friend GameTime operator+(GameTime time, float seconds) { return {time.Seconds + seconds}; }
  friend GameTime operator-(GameTime time, float seconds) { return {time.Seconds - seconds}; }
  friend float operator-(GameTime a, GameTime b) { return a.Seconds - b.Seconds; }
  // The default also supplies ==. With NaN the operators <, > and == are false, so use CompareTo
  // where a total order is needed, as in sorting.
  friend auto operator<=>(GameTime, GameTime) = default;

  // Must be provided before the first call of Now.
  static inline Injected<ITimeSource> ClockSource;
};

}  // namespace game

// Stands outside `game` because a specialization must be declared in a namespace that encloses its
// template, and in this header so that it is seen before the template is used with GameTime.
template <>
struct platform::KindFor<game::GameTime> : platform::PlainKind<game::GameTime> {};
