#include "account/chat/chat_text_box.h"

#include "platform/ui/canvas.h"
#include "platform/ui/layout_element.h"

namespace game {

REGISTER(ChatTextBox);

void ChatTextBox::SetText(std::string_view name) const {
  Text->SetContent(name);
  Canvas::ForceUpdateCanvases();
  const Ref<LayoutElement> place = Text->GetComponent<LayoutElement>();
  place->SetPreferredWidth(Text->PreferredWidth());
  place->SetMinWidth(Text->PreferredWidth());  // so that a long message wraps, instead of narrowing the name
}

}  // namespace game
