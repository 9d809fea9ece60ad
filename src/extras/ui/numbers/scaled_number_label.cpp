/*
 * Scales the number that Awake reads from the text once, so repeated Apply calls do not compound
 * the factor.
 */
#include "extras/ui/numbers/scaled_number_label.h"

#include "platform/ui/text.h"
#include "ui/numbers/number_text.h"

namespace game {

void ScaledNumberLabel::Awake() {
  text = GetComponent<Text>();
  BaseValue = ParseInt32(text->Content());
}

void ScaledNumberLabel::Apply() {
  text->SetContent(NumberText::FormatInt(TruncToInt32(static_cast<float>(BaseValue) * Factor)));
}

}  // namespace game
