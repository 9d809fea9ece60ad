/*
 * Finds a caption and turns each written backslash-n in it into a real line break.
 */
#include "extras/ui/text/caption_table.h"

namespace game {

std::string CaptionTable::Lookup(std::string_view key) const {
  const std::string* caption = Captions.Find(key);
  return caption ? ReplaceAll(*caption, "\\n", "\n") : "";
}

}  // namespace game
