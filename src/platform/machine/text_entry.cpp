/*
 * Keeps one pointer, compared but never followed, to the writer that began last; null means none.
 */
#include "platform/machine/text_entry.h"

namespace platform {

static PerRun<const void*> current;

void TextEntry::Begin(const void* writer) { current = writer; }
void TextEntry::End(const void* writer) {
  if (*current == writer) current = nullptr;
}
bool TextEntry::IsOpen() { return *current != nullptr; }

}  // namespace platform
