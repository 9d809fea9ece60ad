/*
 * Unboxes a string and hands it to the text component.
 */
#include "extras/ui/text/text_value_view.h"

#include "platform/ui/text.h"

namespace game {

void TextValueView::SetValue(const Boxed& value) { Text->SetContent(value.As<std::string>()); }

}  // namespace game
