/*
 * Turns the time left on a countdown into text. A label that gets a `CountdownFormat` also
 * receives a `CountdownResult`, which it needs to match `LabelNode`. From then on each frame
 * formats the remaining time and stores the finished text in the result.
 */
#include "extras/ui/text/duration_text.h"

#include "framework/needs/log.h"
#include "framework/system.h"

namespace game {

REGISTER(DurationText);
REGISTER(CountdownFormat);
REGISTER(CountdownEnd);

std::string DurationText::TwoDigits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

// Fractions of a second are dropped, and minutes are not split into hours. With the default units,
// 125.9 gives 2 and 5, so "2 min. 05 s", while 9 gives "09 s".
std::string DurationText::Format(float seconds) const {
  int whole = TruncToInt32(seconds);
  int minutes = whole / 60;
  std::string rest = TwoDigits(whole % 60) + Suffix;
  return minutes > 0 ? std::to_string(minutes) + MinuteUnit + " " + rest : rest;
}

namespace {

/// Updates the texts of countdowns in every frame.
class CountdownLabelSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<CountdownFormat> Format;
  };
  struct LabelNode : Node {
    Has<CountdownFormat> Format;
    Has<CountdownResult> Result;
    Has<CountdownEnd> Timer;
    Has<DurationText> Wording;
  };
  CountdownLabelSystem() {
    On<&CountdownLabelSystem::OnAdded>();
    On<&CountdownLabelSystem::OnUpdate>();
  }
  void OnAdded(ComponentAddedEvent&, NewNode& label) { label.Entity->AddComponentIfAbsent<CountdownResult>(); }
  void OnUpdate(FrameEvent&, LabelNode& label) {
    // Clamped at zero, so an expired countdown stays at "00" and no negative number reaches the
    // formatting.
    float remaining = std::max(0.0f, label.Timer->End - GameTime::Now());
    const std::string time = label.Wording->Format(remaining);
    try {
      label.Result->Text = FormatText(label.Format->Format, time);
    } catch (const FormatError& error) {
      Log::LoggerOf<CountdownLabelSystem>().Warn("Invalid countdown format: " + error.Message());
      // Replacing the bad format keeps the same warning from being logged again in the next frame.
      label.Format->Format = "{0}";
      label.Result->Text = time;
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, CountdownLabelSystem);

}  // namespace game
