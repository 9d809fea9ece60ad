#pragma once

#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class LayoutElement;
class Selectable;
class Text;
}  // namespace platform

namespace game {

/// Keeps a button locked for some seconds of the wall clock, and says how many are left.
class TimeLeftLabel : public Behaviour {
 public:
  static constexpr std::string_view TemplateKey = "timeLeft", Placeholder = "{seconds}";

  Ref<LayoutElement> Display;  // higher while it counts
  Ref<Text> Label;
  Ref<Selectable> Button;
  std::int64_t Duration = 60;  // seconds
  FIELDS(Behaviour, Display, Label, Button, Duration)

  void Begin(std::int64_t duration);
  void Hide();
  void Refresh();
  std::int64_t Remaining() const { return remaining; }
  void SetRemaining(std::int64_t seconds);

  void Update() override { Refresh(); }

 private:
  std::int64_t startTime = 0;  // ticks
  std::int64_t remaining = 0;
};

/// Counts seconds of the game down, and tells when they are over.
class CountdownText : public Behaviour {
 public:
  float Duration = 0;
  EngineEvent<> OnFinished;
  LocalizedKey Format;  // with one placeholder
  Ref<Text> Label;      // may be none
  FIELDS(Behaviour, Duration, OnFinished, Format, Label)

  float Remaining = 0;

  void Begin() { Remaining = std::max(Remaining, Duration); }
  void Tick();

  void OnEnable() override { Begin(); }
  void Update() override { Tick(); }
};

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
