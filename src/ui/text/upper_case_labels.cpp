/*
 * Writes capitals by the rules of the current culture, which matters for letters such as the
 * Turkish i. UpperCaseLabel converts the text present at the call, so a text set later needs
 * another Apply.
 */
#include "ui/text/upper_case_labels.h"

#include "platform/core/text.h"
#include "platform/ui/text.h"

namespace game {

void UpperCaseLabel::Apply() {
  auto label = GetComponent<Text>();
  label->SetContent(ToUpper(label->Content(), Culture::Current()));
}

void UpperCaseTextPanel::SetText(int label, std::string_view text) {
  At(Labels, label - 1)->SetContent(ToUpper(text, Culture::Current()));
}

}  // namespace game
