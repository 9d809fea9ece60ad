#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/needs/log.h"
#include "framework/system.h"
#include "net/protocol/shared_marker.h"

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

/// What the server sends first: its time.
struct ServerTimeValue : Described, SharedMarker {
  std::int64_t Milliseconds = 0;
  FIELDS(Described, Milliseconds)
};

class ServerClock : public IServerClock {
 public:
  static constexpr float SlewRate = 0.1f;  // a correction takes ten times its own size
  static constexpr std::int64_t MaxCorrectionMs = 5000;

  std::int64_t OffsetMs() override;
  void SetOffset(std::int64_t value) override;
  void Start(std::int64_t serverTimeMs) override;
  void Correct(std::int64_t targetOffsetMs) override;

 private:
  void RequireStart() const;
  void Update();

  std::int64_t targetOffsetMs = 0, currentOffsetMs = 0;
  std::int64_t correctionDeltaMs = 0;
  float correctionStart = 0;  // local seconds
  bool started = false, correcting = false;
  static inline Injected<ITimeSource> clock;
};

/// Of the entity over which the server compares clocks.
struct TimeSyncState : PlainComponent, SharedMarker {
  std::int64_t LastServerTimeMs = 0;
  float LastLocalTime = 0;
  FIELDS(PlainComponent, LastServerTimeMs, LastLocalTime)
};
struct TimeSyncRequestEvent : EcsEvent, SharedMarker {  // from the server
  std::int64_t ServerTimeMs = 0;
  std::int32_t Tag = 0;
  FIELDS(EcsEvent, ServerTimeMs, Tag)
};
struct TimeSyncReplyEvent : EcsEvent, SharedMarker {
  float ClientTime = 0;
  std::int32_t Tag = 0;  // that of the request
  FIELDS(EcsEvent, ClientTime, Tag)
};
struct TimeSyncResultEvent : EcsEvent, SharedMarker {  // from the server
  std::int64_t ServerTimeMs = 0;
  FIELDS(EcsEvent, ServerTimeMs)
};

/// Answers the server's requests and keeps the clock at what comes of them.
class ServerTimeSyncSystem : public EntityLookup {
 public:
  struct SyncNode : Node {
    Has<TimeSyncState> State;
  };

  ServerTimeSyncSystem();
  void OnTimeSyncRequest(TimeSyncRequestEvent& request, SyncNode& node);
  void OnTimeSyncResult(TimeSyncResultEvent& result, SyncNode& node);

  static inline Injected<ITimeSource> Clock;
  static inline Injected<IServerClock> ServerClock;
};

}  // namespace game
