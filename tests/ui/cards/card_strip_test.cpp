/*
 * Checks the card strip's arrows, animated paging, dragging and keyboard selection. Each test
 * makes a strip of a chosen width, adds cards and lets the world run. The offset is zero or
 * negative and moves by one pitch, the card width plus a gap of 10, for each card passed.
 */
#include "ui/building/entity_not_held.h"
#include "ui/cards/card_strip_world.h"
#include "ui/lists/selection_events.h"

namespace {

TEST_F(CardStrip, ArrowsAppearOnlyWhenThreeCardsDoNotFit) {
  for (float width : {320.0f, 319.0f}) {
    MakeStrip(width);
    auto cards = AddCards(4);
    EXPECT_EQ(Strip->AllFit, width == 320);
    EXPECT_EQ(static_cast<bool>(Strip->RightArrow), width == 319);
    EXPECT_EQ(Strip->CardObject(*cards[3])->GetTransform()->Parent(),
              Strip->CardObject(*cards[0])->GetTransform()->Parent());
    for (IEntity* card : cards) Strip->RemoveCard(*card);
    EXPECT_EQ(Strip->CardWidth, 0);
    // The card is no longer in the strip, so removing it a second time must fail loudly.
    EXPECT_THROW(Strip->RemoveCard(*cards[0]), EntityNotHeldError);
    World.Frames(2);
    EXPECT_FALSE(Strip->RightArrow);
  }
}

TEST_F(CardStrip, ArrowsAnimateAndDragsSnapInTheirDirection) {
  MakeStrip(290);  // 210 for the cards and 80 for the arrows
  AddCards(9);
  const float pitch = Strip->CardWidth + 10.0f;
  EXPECT_FALSE(IsShown(Strip->LeftArrow));
  Strip->RightArrow->GetComponent<Button>()->OnClick.Invoke();
  World.Run(0.15f);
  // Half a pitch after 0.15 seconds means a step takes 0.3. The content takes no clicks while it
  // moves.
  EXPECT_NEAR(Strip->Offset, -pitch / 2, 1);
  EXPECT_FALSE(Strip->Content->GetComponent<CanvasGroup>()->BlocksRaycasts);
  World.Run(0.2f);
  EXPECT_EQ(PlaceOf(Strip->Content).X, -pitch);
  EXPECT_TRUE(Strip->Content->GetComponent<CanvasGroup>()->BlocksRaycasts && IsShown(Strip->LeftArrow));

  // The direction decides, not the nearest card. From card 1 a drag of -1.2 ends at 2.2 and snaps
  // on to 3. From there 0.2 back gives 2.8, which snaps to 2.
  for (auto [way, index] : {std::pair(-1.2f, 3), std::pair(0.2f, 2)}) {
    PointerEventData drag;
    drag.Delta = {way * pitch, 0};
    Strip->OnBeginDrag(&drag);
    Strip->OnDrag(&drag);
    Strip->OnEndDrag(&drag);
    World.Run(0.5f);
    EXPECT_EQ(Strip->Offset, -pitch * index);
  }
  Strip->OnBeginDrag(nullptr);
  for (bool isShown : {false, true}) Strip->GetGameObject()->SetActive(isShown);  // ends the drag without OnEndDrag
  Strip->RightArrow->GetComponent<Button>()->OnClick.Invoke();
  World.Run(0.5f);
  EXPECT_EQ(Strip->Offset, -pitch * 3);
}

TEST_F(CardStrip, TheLastPageCanEndBetweenTwoCards) {
  MakeStrip(290);
  AddCards(9);
  Strip->CardWidth = 80;  // the strip is 800 wide, so the last page begins at card 6.6
  // More steps than there are pages, so the offset has to stop at the end, 210 - 800 = -590.
  for (int i = 0; i < 9; ++i) Strip->NextPage();
  World.Run(3);
  EXPECT_EQ(Strip->Offset, 210 - 800);
  EXPECT_FALSE(Strip->Animating);
}

TEST_F(CardStrip, ArrowKeysSelectTheNextCard) {
  MakeStrip(290);
  Strip->FocusCard(*AddCards(4)[2]);
  // The first press goes from card 2 to 3, and the second stays there, as it is the last.
  for (int i = 0; i < 2; ++i) World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(Names(), "012[3]");
  World.TapKey(KeyCode::LeftArrow);
  EXPECT_EQ(Names(), "01[2]3");
}

}  // namespace
