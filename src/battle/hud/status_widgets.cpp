/*
 * Puts results, status texts, layout sizes and colours into the display's widgets, and starts
 * their animations by trigger.
 */
#include "battle/hud/status_widgets.h"

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {

void OutcomeBanner::ShowResult(int result, const LocalizedKey& text) {
  Label->SetColor(At(Colors, result));
  Label->SetContent(text.Text());
  Reveal(*this);
}

// Alpha starts at 0 so that the banner stays invisible until the triggered clip raises it.
void OutcomeBanner::Reveal(const Component& component) {
  component.GetGameObject()->SetActive(true);
  component.GetComponent<CanvasGroup>()->Alpha = 0;
  component.GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

// CurrentText has no value at first, so even an empty first text is written. After Clear, the
// previous text counts as a change again.
void HudStatusLabel::SetText(std::string_view text) {
  if (CurrentText == text) return;
  GetComponent<Text>()->SetContent(text);
  CurrentText = text;
  GetComponent<Animator>()->SetTrigger(ChangeTrigger);
}

void HudStatusLabel::Clear() {
  CurrentText = "";
  GetComponent<Text>()->SetContent("");
}

void HudLayoutPresets::Apply(float size, float height, float overhang) {
  SizeTarget->SetPreferredWidth(size);
  GetComponent<RectTransform>()->SetAnchoredPosition({0, height});
  RightPart->SetOffsetMax({overhang, 0});
  LeftPart->SetOffsetMin({-overhang, 0});
}

// Colour i goes to target i; surplus colours are ignored.
void GraphicColorSets::Apply(const std::vector<Color>& colours) {
  for (int i = 0; i < static_cast<int>(Targets.size()); ++i) Targets[i]->SetColor(At(colours, i));
}

}  // namespace game
