/*
 * Fills a row from an index that starts at 0.
 */
#include "ui/looks/number_pictures.h"

#include "content/pictures/number_icons.h"
#include "platform/ui/text.h"

namespace game {

void NumberedIconRow::Set(int index, std::string_view text) {
  Label->SetContent(text);
  // Widened before the addition, so the largest int cannot overflow.
  ShowNumberIcon(*Icon, std::int64_t{index} + 1);
}

}  // namespace game
