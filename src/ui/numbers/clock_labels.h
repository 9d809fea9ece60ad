#pragma once

#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class LayoutElement;
class Selectable;
class Text;
}  // namespace platform

namespace game {

/// Disables a button for some seconds, and shows how many seconds are left.
class TimeLeftLabel : public Behaviour {
 public:
  static constexpr std::string_view TemplateKey = "timeLeft", Placeholder = "{seconds}";

  Ref<LayoutElement> Display;  // taller during the countdown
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
  std::int64_t startTime = 0;  // local time in units of 100 ns
  std::int64_t remaining = 0;
};

/// Counts down in game time. Calls `OnFinished` at the end.
class CountdownText : public Behaviour {
 public:
  float Duration = 0;
  EngineEvent<> OnFinished;
  LocalizedKey Format;  // text with a placeholder for the seconds
  Ref<Text> Label;      // optional
  FIELDS(Behaviour, Duration, OnFinished, Format, Label)

  float Remaining = 0;

  void Begin() { Remaining = std::max(Remaining, Duration); }
  void Tick();

  void OnEnable() override { Begin(); }
  void Update() override { Tick(); }
};

std::string MinutesSecondsText(double seconds);  // as in "2:05"; hours are added to the minutes
inline std::string MillisecondsText(double milliseconds) { return MinutesSecondsText(milliseconds / 1000); }

/// Counts down to a GameTime, then calls `OnFinished` once.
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

/// Shows the real time since `Restart`.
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
