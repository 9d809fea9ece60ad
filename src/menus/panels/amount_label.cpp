/*
 * Shows an amount, followed by the total only when the amount is below a positive total: Set(100,
 * 80) gives "80 / 100", Set(100, 100) just "100".
 */
#include "menus/panels/amount_label.h"

#include "platform/ui/text.h"
#include "ui/core/number_text.h"

namespace game {

void AmountLabel::Set(std::int32_t total, std::int32_t amount) {
  Total = total;
  Amount = amount;
  Refresh();
}

void AmountLabel::Refresh() {
  std::string text = NumberText::FormatInt(Amount);
  if (Amount < Total && Total > 0) text += " / " + NumberText::FormatInt(Total);
  Text->SetContent(text);
}

}  // namespace game
