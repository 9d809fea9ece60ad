#pragma once

#include "framework/injected.h"

namespace game {

class ITimeSource;

/// Converts local time (`GameTime`) to the server's time: both are in ms, and differ by an offset.
class IServerClock {
 public:
  virtual ~IServerClock() = default;
  virtual std::int64_t OffsetMs() = 0;  // throws InvalidOperationError before `Start`
  virtual void SetOffset(std::int64_t value) = 0;
  virtual void Start(std::int64_t serverTimeMs) = 0;
  virtual void Correct(std::int64_t targetOffsetMs) = 0;  // changes the offset slowly, by at most 5 s
};

class ServerClock : public IServerClock {
 public:
  static constexpr float SlewRate = 0.1f;  // a correction by 1 s takes 10 s
  static constexpr std::int64_t MaxCorrectionMs = 5000;

  std::int64_t OffsetMs() override;
  void SetOffset(std::int64_t value) override;
  void Start(std::int64_t serverTimeMs) override;
  void Correct(std::int64_t targetOffsetMs) override;

  static std::int64_t Difference(std::int64_t a, std::int64_t b);  // a - b; wraps if it overflows

 private:
  void RequireStart() const;
  void Update();

  std::int64_t targetOffsetMs = 0, currentOffsetMs = 0;
  std::int64_t correctionDeltaMs = 0;
  float correctionStart = 0;  // local time, in seconds
  bool started = false, correcting = false;
  static inline Injected<ITimeSource> clock;
};

}  // namespace game
