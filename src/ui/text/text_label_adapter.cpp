/*
 * Sends reading and writing of text and colour to one component, chosen at each call, and tells
 * listeners after SetText. The page methods work on the mesh text alone and log a warning without
 * one.
 */
#include "ui/text/text_label_adapter.h"

#include "platform/core/debug.h"
#include "platform/ui/mesh_text.h"

namespace game {

// One of the two must be set, since the callers use the result without a check.
Ref<Text> TextLabelAdapter::Label() const { return Primary ? Primary : Ref<platform::Text>(Tmp); }

std::string TextLabelAdapter::Text() const { return Label()->Content(); }
void TextLabelAdapter::SetText(std::string_view text) {
  Label()->SetContent(text);
  // Comes after the change, so listeners read the new text; it is also invoked when the text is
  // the same.
  OnTextChanged.Invoke();
}
Color TextLabelAdapter::Color() const { return Label()->Color(); }
void TextLabelAdapter::SetColor(const platform::Color& color) { Label()->SetColor(color); }

int TextLabelAdapter::TmpOption() const {
  if (Tmp) return Tmp->PageToDisplay();
  Debug::LogWarning("The label " + Name() + " has no pages");
  return 0;
}
void TextLabelAdapter::SetTmpOption(int value) {
  if (!Tmp) return Debug::LogWarning("The label " + Name() + " has no pages");
  if (Tmp->PageToDisplay() != value) Tmp->SetPageToDisplay(value);
}
// Empties the mesh text even if `Primary` is the one in use, and does not invoke OnTextChanged.
void TextLabelAdapter::ClearTmpText() {
  if (Tmp) Tmp->SetContent("");
}

}  // namespace game
