/*
 * Shows Current minus Base and redraws when either is set, so they may arrive in any order: 150
 * and 120 show 30.
 */
#include "menus/panels/delta_counter_view.h"

#include "ui/core/number_text.h"

namespace game {

void DeltaCounterView::SetValue(std::int64_t value) {
  Current = value;
  UpdateLabel();
}
void DeltaCounterView::SetBase(std::int64_t value) {
  Base = value;
  UpdateLabel();
}
void DeltaCounterView::UpdateLabel() { Label->SetContent(NumberText::FormatLong(Current - Base)); }

}  // namespace game
