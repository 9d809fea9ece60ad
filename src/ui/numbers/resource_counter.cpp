/*
 * Shows either a formatted value or a default text, each with its own tooltip, and a price badge
 * that is set separately.
 */
#include "ui/numbers/resource_counter.h"

#include "platform/ui/text.h"
#include "ui/numbers/number_labels.h"
#include "ui/numbers/prices.h"

namespace game {

void ResourceCounterView::SetValue(std::int64_t value) {
  Value = value;
  ValueText->SetContent(DecimalText(value));
  Hint->Text = HintKey.Text();
}

void ResourceCounterView::SetAmount(std::int32_t amount) {
  // Switches the parent object, so that everything in the badge disappears with the number.
  Amount->GetTransform()->Parent()->GetGameObject()->SetActive(amount > 0);
  // A total of 0 keeps the label from adding a full price.
  Amount->Set(0, amount);
}

// Leaves the stored Value as it is.
void ResourceCounterView::ShowDefault() {
  ValueText->SetContent(DefaultValueKey.Text());
  Hint->Text = DefaultHintKey.Text();
}

}  // namespace game
