#pragma once

#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

std::string MinutesSecondsText(double seconds);  // "2:05"; there are no hours
inline std::string MillisecondsText(double milliseconds) { return MinutesSecondsText(milliseconds / 1000); }

/// Counts down to a moment of the game clock, and calls back once when it has come.
class GameClockCountdown : public Behaviour {
 public:
  Ref<Text> CaptionText, TimerText;
  LocalizedKey CaptionKey, PrefixKey;
  LocalizedKey CompactCaptionKey;  // the compact form has no prefix
  FIELDS(Behaviour, CaptionText, TimerText, CaptionKey, PrefixKey, CompactCaptionKey)

  EngineEvent<> OnFinished;
  GameTime EndTime;
  float Remaining = 0;  // seconds
  bool Running = false, CompactMode = false;

  using Behaviour::Start;
  void Start(GameTime endTime, bool compactMode);
  void Stop() { Running = false; }
  void SetRemaining(float seconds);

  void Update() override;
};

/// Counts up on the wall clock.
class ElapsedTimeLabel : public Behaviour {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  double StartSeconds = 0;
  bool Running = false;

  void Restart();
  void Stop() { Running = false; }
  void ShowSeconds(double seconds);

  void Update() override;
};

}  // namespace game
