/*
 * Covers how an announcement becomes a visible popup: a code on the source entity selects which
 * popup appears, and a plain text event fills the detail text. Alpha tells whether a popup is
 * visible, and it is read only after a run that gives the fade time to finish.
 */
#include "battle/hud/messages/message_popup.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "framework/scene/entity_behaviour.h"

namespace game {
namespace {

class MessagePopupTest : public HudTest {
 protected:
  HudMessagePopup& popup = Widget<HudMessagePopup>();
  float Alpha() const { return popup.GetComponent<CanvasGroup>()->Alpha; }
  void Announce(int code, int value) {
    IEntity& source = Entity<>();
    source.AddComponentOf<AnnouncementCodeComponent>([&](auto& component) { component.Code = code; });
    HudCodedAnnouncementEvent event;
    event.Value = value;
    Send(source, event);
    Run(0.5f);
  }
};

TEST_F(MessagePopupTest, CodesSelectThePopup) {
  auto other = Object::Instantiate(popup.GetGameObject(), popup.GetTransform()->Parent());
  auto table = GameObject::Create("Table", [&](GameObject& object) {
    // Only code 7 is listed, and it leads to the copy, so the two popups can be told apart by
    // their alpha.
    object.AddComponent<PopupTableComponent>()->Entries = {{7, other}};
    object.AddComponent<EntityBehaviour>()->EnableScoped = true;
  });
  Announce(40, 1);
  EXPECT_EQ(Alpha(), 0);
  Announce(41, 12);
  EXPECT_EQ(Alpha(), 1);
  EXPECT_EQ(popup.Counter->Text->Content(), "12");
  Announce(7, 3);
  EXPECT_EQ(Alpha(), 0);  // hidden, because only one popup is visible at a time
  EXPECT_EQ(other->GetComponent<CanvasGroup>()->Alpha, 1);
  Run(5);
  EXPECT_EQ(other->GetComponent<CanvasGroup>()->Alpha, 0);
}

TEST_F(MessagePopupTest, TextsAppearBelowTheTitle) {
  SetText("hudPopupDetail", "<{0}>");
  HudTextAnnouncementEvent event;
  event.Text = "Storm";
  popup.GetComponent<PopupSuppression>()->Suppressed = true;
  Send(Entity<>(), event);
  Run(0.5f);
  EXPECT_EQ(Alpha(), 0);
  popup.GetComponent<PopupSuppression>()->Suppressed = false;
  Send(Entity<>(), event);
  Run(0.5f);
  EXPECT_EQ(Alpha(), 1);
  EXPECT_EQ(popup.DetailText->Content(), "<Storm>");
  popup.Show(1, 0, "");
  EXPECT_FALSE(popup.DetailText->GetGameObject()->ActiveSelf());
  // The call before switched the detail object off, so this announcement must switch it on again.
  // The code fills the pattern, giving <41>, and a value of 0 still shows the counter.
  Announce(41, 0);
  EXPECT_EQ(popup.DetailText->Content(), "<41>");
  EXPECT_TRUE(popup.DetailText->GetGameObject()->ActiveSelf());
  EXPECT_TRUE(popup.Counter->GetGameObject()->ActiveSelf());
}

TEST_F(MessagePopupTest, PopupHasItsExtraObjectWhileItIsVisible) {
  Announce(41, 12);
  // The copied handle follows the object, so it turns false when the object is destroyed with the
  // popup's end.
  const auto shade = popup.ExtraInstance;
  EXPECT_TRUE(shade);
  Run(4);
  EXPECT_FALSE(shade);
}

}  // namespace
}  // namespace game
