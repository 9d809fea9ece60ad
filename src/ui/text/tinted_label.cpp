/*
 * Colours a label white or in its palette colour, and adds the suffix to each text set.
 */
#include "ui/text/tinted_label.h"

#include "platform/ui/text.h"

namespace game {

void TintedLabel::SetHighlighted(bool on) { Label->SetColor(on ? Color::White : NormalColour.Color()); }
void TintedLabel::SetText(std::string_view value) { Label->SetContent(std::string(value).append(Suffix)); }

}  // namespace game
