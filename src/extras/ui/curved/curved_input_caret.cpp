/*
 * Draws its own caret and selection rectangle while the input field on the same object has focus.
 * The first focused Update creates one image, which serves as both, and makes the field's own
 * colours clear. Each later one sizes and places the image from the field's caret and anchor
 * positions, then blinks it.
 */
#include "extras/ui/curved/curved_input_caret.h"

#include "extras/ui/curved/curved_graphic_warp.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

void CurvedInputCaret::Awake() { field = GetComponent<InputField>(); }
bool CurvedInputCaret::IsFocused() const { return field && field->IsFocused(); }
float CurvedInputCaret::BlinkRate() const { return field->CaretBlinkRate; }
void CurvedInputCaret::SetBlinkRate(float seconds) { field->CaretBlinkRate = seconds; }

void CurvedInputCaret::Update() {
  if (IsFocused()) UpdateCaret();
}

void CurvedInputCaret::CreateCaret() {
  CaretColor = field->CaretColor;
  SelectionColor = field->SelectionColor;
  field->CustomCaretColor = true;
  // The two fields above must be read first: after this line the field holds only clear colours.
  field->CaretColor = field->SelectionColor = Color::Clear;
  auto object = GetGameObject()->Child("Caret", [&](GameObject& made) {
    made.AddComponent<Image>()->SetColor(CaretColor);
    made.AddComponent<CurvedGraphicWarp>();
    made.SetActive(false);
  });
  caret = object->GetComponent<RectTransform>();
  caret->SetAnchoredPosition3D(Vector3::Zero);
  caret->SetPivot({0, 1});
  caret->SetAsFirstSibling();
}

Vector2 CurvedInputCaret::CharacterPosition(int index) const {
  if (!IsFocused()) return {};
  auto text = field->TextComponent;
  auto characters = text->Characters();
  if (characters.empty()) return {};
  // With 5 characters, index 9 becomes 5 and yields the right edge of character 4. Index 0 yields
  // the left edge of character 0, without CaretOffset.
  index = std::min(index, static_cast<int>(characters.size()));
  const TextCharacter& character = characters[std::max(0, index - 1)];
  float x = character.CursorPosition.X, after = 0;
  if (index > 0) {
    x += character.Width;
    after = static_cast<float>(CaretOffset);
  }
  return {x / text->PixelsPerUnit() + after, character.CursorPosition.Y / text->PixelsPerUnit()};
}

void CurvedInputCaret::UpdateCaret() {
  if (!caret) CreateCaret();
  const int position = field->CaretPosition(), anchor = field->SelectionAnchorPosition();
  const float line = field->TextComponent->FontSize();
  Vector2 place = CharacterPosition(position), size{static_cast<float>(field->CaretWidth), line};
  showsSelection = position != anchor;
  if (showsSelection) {
    Vector2 other = CharacterPosition(anchor), way = other - place;
    size = {std::fabs(way.X), line + std::fabs(way.Y)};
    // The pivot is the upper left corner, so the rectangle has to start at the left end. With the
    // caret at 60 and the anchor at 20, it starts at 20 and is 40 wide.
    if (way.X < 0) place = other;
  }
  caret->SetSizeDelta(size);
  caret->SetAnchoredPosition(place);
  caret->GetComponent<Image>()->SetColor(showsSelection ? SelectionColor : CaretColor);
  Blink();
}

void CurvedInputCaret::Blink() {
  blinkTimer += Time::DeltaTime();
  if (blinkTimer < field->CaretBlinkRate) return;
  blinkTimer = 0;
  // A selection stays visible at each tick, while a plain caret toggles.
  caret->GetGameObject()->SetActive(showsSelection || !caret->GetGameObject()->ActiveSelf());
}

}  // namespace game
