/*
 * Plays the clips for popups, panels and one-off effects on a real Animator and reads the alpha of
 * a CanvasGroup after given times. Each test calls Build first, which creates an inactive object
 * and fills the references that the other helpers use. A popup is driven by a lasting flag, a
 * panel and an effect by triggers.
 */
#include "ui/animation/clips.h"

#include <gtest/gtest.h>

#include "platform/animation/animator.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

/// Can be shown and hidden, as the popups of the menu.
struct Popup : Behaviour {
  int Finished = 0;
  // Sets the flag while the object may still be inactive, so the Animator already finds it when it
  // starts.
  void Show() {
    GetComponent<Animator>()->SetBool(ShownFlag, true);
    GetGameObject()->SetActive(true);
  }
  void Hide() { GetComponent<Animator>()->SetBool(ShownFlag, false); }
  // Handed to the clips as the callback for their end. The count tells a completed fade-out from a
  // cancelled one.
  void FinishHide() {
    ++Finished;
    GetGameObject()->SetActive(false);
  }
};

class ClipsTest : public testing::Test {
 protected:
  void Build(const Controller& clips) {
    object = GameObject::Create("Popup", [&](GameObject& o) {
      o.AddComponent<CanvasGroup>();
      o.AddComponent<Animator>()->Controller = clips;
      o.AddComponent<Popup>();
      o.SetActive(false);
    });
    popup = object->GetComponent<Popup>();
    animator = object->GetComponent<Animator>();
  }
  float AlphaAfter(float seconds) {
    runtime.Advance(seconds, 0.05f);
    return object->GetComponent<CanvasGroup>()->Alpha;
  }
  Runtime runtime;
  Ref<GameObject> object;
  Ref<Popup> popup;
  Ref<Animator> animator;
};

}  // namespace

TEST_F(ClipsTest, APopupCanBeShownAgainWhileItFadesOut) {
  Build(PopupClips(&Popup::FinishHide));
  popup->Show();
  // Half of the alpha after 0.15 seconds means a fade-in of 0.3 seconds. The fade-out below takes
  // 0.2, as it is half done after 0.1.
  EXPECT_FLOAT_EQ(AlphaAfter(0.15f), 0.5f);
  EXPECT_EQ(AlphaAfter(0.3f), 1);

  popup->Hide();
  EXPECT_FLOAT_EQ(AlphaAfter(0.1f), 0.5f);
  popup->Show();
  // The fade-in begins again at 0. Had it gone on from 0.5, alpha would already be 1 here.
  EXPECT_FLOAT_EQ(AlphaAfter(0.15f), 0.5f);
  EXPECT_EQ(AlphaAfter(1), 1);
  EXPECT_EQ(popup->Finished, 0) << "the fade-out was cancelled";

  popup->Hide();
  EXPECT_EQ(AlphaAfter(0.2f), 0);
  EXPECT_EQ(popup->Finished, 1);
  EXPECT_FALSE(object->ActiveSelf());
}

TEST_F(ClipsTest, AReactivatedPopupFadesInAgain) {
  Build(PopupClips(&Popup::FinishHide));
  popup->Show();
  EXPECT_EQ(AlphaAfter(0.5f), 1);
  object->SetActive(false);
  EXPECT_TRUE(animator->GetBool(ShownFlag));
  EXPECT_EQ(AlphaAfter(0.5f), 1) << "an inactive popup has no animation";
  object->SetActive(true);
  EXPECT_FLOAT_EQ(AlphaAfter(0.15f), 0.5f);

  popup->Hide();
  AlphaAfter(0.1f);
  object->SetActive(false);  // during the fade-out
  // The object went inactive before the fade-out ended, so FinishHide never ran and the popup must
  // come back fully visible.
  popup->Show();
  EXPECT_EQ(AlphaAfter(0.5f), 1);
  EXPECT_EQ(popup->Finished, 0);
}

TEST_F(ClipsTest, APanelDeactivatesItselfAfterTheFadeOut) {
  Build(PanelClips());
  object->SetActive(true);
  animator->SetTrigger(ShowTrigger);
  EXPECT_EQ(AlphaAfter(0.3f), 1);
  animator->SetTrigger(HideTrigger);
  // The trigger alone changes nothing yet: the panel goes inactive when the fade-out has run.
  EXPECT_TRUE(object->ActiveSelf());
  EXPECT_EQ(AlphaAfter(0.2f), 0);
  EXPECT_FALSE(object->ActiveSelf());
}

TEST_F(ClipsTest, AnEffectPlaysOnceForEachTrigger) {
  Build(PlayOnceClips("Shake", 0.1f, &Popup::FinishHide));
  object->SetActive(true);
  // Without a trigger a whole second passes and the callback is not called.
  AlphaAfter(1);
  EXPECT_EQ(popup->Finished, 0);
  animator->SetTrigger("Shake");
  AlphaAfter(1);
  EXPECT_EQ(popup->Finished, 1);
}
