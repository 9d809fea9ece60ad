/*
 * Puts numbers on screen, either by an animation that starts from -1 or at once as formatted text.
 */
#include "extras/ui/text/counter_text.h"

#include "platform/ui/text.h"
#include "ui/numbers/animated_counter_text.h"

namespace game {

void CounterPanel::Show(std::int64_t value) {
  Counter->SetImmediate(-1);
  Counter->AnimateTo(value);
}

void CounterText::SetValue(std::int64_t value) { At(Texts, 0)->SetContent(FormatNumber(value)); }

}  // namespace game
