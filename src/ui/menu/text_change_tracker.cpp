/*
 * Turns each ScreenEvent into a readable screen name and, if the name differs from the last one,
 * schedules a TextChangedEvent on the same node. The last name and its time are kept for the run,
 * and Reset clears them so that the next screen counts as the first.
 */
#include "ui/menu/text_change_tracker.h"

#include "framework/system.h"
#include "platform/core/pattern.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

struct LastText {
  std::string Text;
  float Time = 0;  // in seconds of real time
};
PerRun<LastText> last;

class TextChangeSystem : public EntityLookup {
 public:
  TextChangeSystem() { On<&TextChangeSystem::Track>(); }
  void Track(ScreenEvent& screen, Node& shared) {
    std::string text = TextChangeTracker::Normalize(platform::ToText(static_cast<ScreenCode>(screen.Code)));
    if (text == last->Text) return;
    TextChangedEvent event;
    event.Previous = std::exchange(last->Text, text);
    event.Current = text;
    float now = Time::RealtimeSinceStartup();
    // Previous is empty for the first screen, so Elapsed stays 0. A gap of 2.3456 s becomes
    // 234.56, then 235, then 2.35.
    if (!event.Previous.empty()) event.Elapsed = std::nearbyint((now - last->Time) * 100.0) / 100;
    last->Time = now;
    ScheduleEventOnNode(event, shared);
  }
};
INSTALL("MenuFlowInstaller.Install", 500, TextChangeSystem);

}  // namespace

std::string TextChangeTracker::Normalize(std::string_view text) {
  // Splits only between a lower-case and an upper-case letter: "StoreSixthTab" becomes "Store
  // Sixth Tab", while a run of capitals stays together.
  static const TextPattern wordStart("([a-z])([A-Z])");
  return Trim(wordStart.Replace(text, "$1 $2"));
}

void TextChangeTracker::Reset() { last = LastText{"", Time::RealtimeSinceStartup()}; }

}  // namespace game
