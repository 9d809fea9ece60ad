#pragma once

#include "framework/injected.h"

namespace game {

class ITimeSource;

/// The server's time in ms is the local time (`GameTime`) in ms plus an offset.
class IServerClock {
 public:
  virtual ~IServerClock() = default;
  virtual std::int64_t OffsetMs() = 0;  // InvalidOperationError before Start
  virtual void SetOffset(std::int64_t value) = 0;
  virtual void Start(std::int64_t serverTimeMs) = 0;
  virtual void Correct(std::int64_t targetOffsetMs) = 0;  // moves there slowly, by 5 s at most
};

class ServerClock : public IServerClock {
 public:
  static constexpr float SlewRate = 0.1f;  // a correction takes ten times its own size
  static constexpr std::int64_t MaxCorrectionMs = 5000;

  std::int64_t OffsetMs() override;
  void SetOffset(std::int64_t value) override;
  void Start(std::int64_t serverTimeMs) override;
  void Correct(std::int64_t targetOffsetMs) override;

  static std::int64_t Difference(std::int64_t a, std::int64_t b);  // wraps: times come from outside

 private:
  void RequireStart() const;
  void Update();

  std::int64_t targetOffsetMs = 0, currentOffsetMs = 0;
  std::int64_t correctionDeltaMs = 0;
  float correctionStart = 0;  // local seconds
  bool started = false, correcting = false;
  static inline Injected<ITimeSource> clock;
};

}  // namespace game
