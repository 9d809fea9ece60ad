/*
 * Accesses the text through its object. `FitBox` makes the box 270 wide and 30 higher than the
 * text's rectangle.
 */
#include "extras/ui/text/text_box.h"

#include "platform/ui/text.h"

namespace game {

std::string TextFieldLink::Text() const { return TextObject->GetComponent<platform::Text>()->Content(); }
void TextFieldLink::SetText(std::string_view text) { TextObject->GetComponent<platform::Text>()->SetContent(text); }
void TextFieldLink::FitBox() { Box->SetSizeDelta({270, TextObject->Rect().Height + 30}); }

}  // namespace game
