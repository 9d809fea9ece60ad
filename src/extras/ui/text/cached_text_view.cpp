/*
 * Looks up the text component on first use and keeps the reference, so later reads and writes skip
 * the lookup.
 */
#include "extras/ui/text/cached_text_view.h"

#include "platform/ui/text.h"

namespace game {

const Ref<platform::Text>& CachedTextView::Label() {
  if (!label) label = GetComponent<platform::Text>();
  return label;
}

std::string CachedTextView::Text() { return Label()->Content(); }
void CachedTextView::SetText(std::string value) { Label()->SetContent(value); }

}  // namespace game
