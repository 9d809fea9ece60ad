/*
 * Converts between a colour and the digits in a field, which are stored without the leading "#".
 * Text that does not parse reads as white and is overwritten when editing ends.
 */
#include "extras/ui/text_input/colour_input.h"

#include "platform/ui/input_field.h"

namespace game {

void HtmlColourInput::Start() { Field->OnEndEdit.AddListener(this, &HtmlColourInput::OnEdited); }

Color HtmlColourInput::Colour() const {
  Color parsed;
  return ColorUtility::TryParseHtmlString("#" + Field->Text(), parsed) ? parsed : Color::White;
}

// Alpha is not written. White becomes "ffffff".
void HtmlColourInput::SetColour(const Color& colour) { Field->SetText(ToLower(ColorUtility::ToHtmlStringRGB(colour))); }

void HtmlColourInput::OnEdited() {
  Color parsed;
  if (!ColorUtility::TryParseHtmlString("#" + Field->Text(), parsed)) SetColour(Color::White);
}

}  // namespace game
