/*
 * Joins the localized caption and the argument with a space; each call looks the caption up again.
 */
#include "ui/text/localized_arg_label.h"

#include "platform/ui/text.h"

namespace game {

void LocalizedArgLabel::SetArgument(std::string_view argument) {
  Text->SetContent(FormatText("{0} {1}", Key.Text(), argument));
}

}  // namespace game
