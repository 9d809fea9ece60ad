/*
 * Fills labels with text and, for the reveal and the pair of lines, activates their objects too.
 * An empty text also activates them, and the panel of a pair is switched separately.
 */
#include "extras/ui/text/text_lines.h"

#include "platform/ui/text.h"

namespace game {
namespace {

void ShowLine(GameObject& line, std::string_view text) {
  // Set before activation, so the line does not appear with its former text.
  line.GetComponent<Text>()->SetContent(text);
  line.SetActive(true);
}

}  // namespace

void TwinLabelView::SetText(std::string_view text) {
  FirstLabel->SetContent(text);
  SecondLabel->SetContent(text);
}

void TextReveal::Show(std::string_view text) {
  GetGameObject()->SetActive(true);
  Label->SetContent(text);
}

std::string InfoPairView::First() const { return FirstLine->GetComponent<Text>()->Content(); }
void InfoPairView::SetFirst(std::string_view text) { ShowLine(*FirstLine, text); }
std::string InfoPairView::Second() const { return SecondLine->GetComponent<Text>()->Content(); }
void InfoPairView::SetSecond(std::string_view text) { ShowLine(*SecondLine, text); }

}  // namespace game
