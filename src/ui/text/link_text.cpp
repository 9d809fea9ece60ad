/*
 * Fills a mesh text from the localization table when the object starts, unless SetText ran before;
 * its flag makes Start return early and keep the text from code.
 */
#include "ui/text/link_text.h"

#include "platform/ui/mesh_text.h"
#include "ui/text/localization.h"

namespace game {

std::string LinkText::LocalizedText() const { return Localization::Get(Key); }

void LinkText::SetText(std::string_view text) {
  SetByCode = true;
  GetComponent<MeshText>()->SetContent(text);
}

void LinkText::Start() {
  if (SetByCode) return;
  std::string text = LocalizedText();
  auto label = GetComponent<MeshText>();
  // The table writes a line break as a backslash and an n, while SetText passes its text on
  // unchanged.
  if (!text.empty() && label) label->SetContent(ReplaceAll(text, "\\n", "\n"));
}

}  // namespace game
