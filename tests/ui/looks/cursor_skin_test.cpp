/*
 * Checks which texture the cursor shows when the pointer goes over UI objects with a HoverCursor.
 * A default and a button texture are set up first. The pointer is then moved away and onto an
 * object, a frame apart, and the shared Cursor is read back.
 */
#include "ui/looks/cursor_skin.h"

#include "platform/graphics/texture.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct CursorSkins : MenuViews {};

// The handler is empty because its presence on the card is enough to turn the arrow into the hand.
class ClickedCard : public Behaviour, public IPointerClickHandler {
 public:
  FIELDS(Behaviour)
  void OnPointerClick(PointerEventData*) override {}
};

TEST_F(CursorSkins, TheCursorChangesOnlyOverClickableControls) {
  auto arrow = New<Texture2D>(8, 8), hand = New<Texture2D>(8, 8);
  CursorSkin::SetDefault(arrow, {});
  CursorSkin::Register(CursorKind::Button, hand, {2, 1});
  CursorSkin::Reset();
  auto button = world.Add("Button", [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<Button>();
    object.AddComponent<HoverCursor>();
  });
  auto over = [&](bool isInteractable) {
    button->GetComponent<Button>()->SetInteractable(isInteractable);
    // Leaving first, with a frame in between, makes the next move a new entry that meets the
    // changed button.
    MovePointer(1, 1);
    world.Frame();
    MoveTo(button);
    world.Frame();
    return Cursor::Texture();
  };
  world.Frame();
  EXPECT_EQ(over(false), arrow);
  EXPECT_EQ(over(true), hand);
  EXPECT_EQ(Cursor::Hotspot(), Vector2(2, 1));
  // Hiding the object under the pointer must bring the arrow back at once, so no frame runs before
  // the check.
  button->SetActive(false);
  EXPECT_EQ(Cursor::Texture(), arrow);

  const auto card = world.Add("Card", [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<HoverCursor>();
  });
  for (const bool isClicked : {false, true}) {
    if (isClicked) card->AddComponent<ClickedCard>();
    MovePointer(1, 1);
    world.Frame();
    MoveTo(card);
    world.Frame();
    EXPECT_EQ(Cursor::Texture(), isClicked ? hand : arrow);
  }
}

}  // namespace
}  // namespace game
