/*
 * Checks that menu clicks are heard even when their button is hidden or disabled around the same
 * time. One test builds a ClickSound by hand to reach its source, and the others use the sound
 * that a button from Ui::AddButton already carries. Playing through the button respects whether it
 * is interactable, while playing the sound directly does not ask.
 */
#include "audio/menu/menu_sounds.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "platform/ui/button.h"
#include "ui/building/ui_tree.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(MenuSounds, ClickPlaysToItsEndAfterTheScreenCloses) {
  SoundBattle world;
  Ref<ClickSound> click;
  GameObject::Create("Button", [&](GameObject& object) {
    object.AddComponent<Button>();
    click = object.AddComponent<ClickSound>();
    click->Clip = New<AudioClip>("Click", 0.5f);
    click->SourcePrefab = SourcePrefab({"Source", 1});
  });
  click->PlayIfInteractable();
  EXPECT_TRUE(IsHeard("Click"));
  // The source hangs under the persistent root and not under the button, so closing a screen does
  // not cut the click off.
  EXPECT_EQ(click->Source->GetTransform()->Parent(), PersistentRoot::Get());
  world.Run(0.3f);
  // The clip is 0.5 s long and has played for 0.3 s. A second click restarts the same source at 0
  // instead of waiting for its end.
  click->Play();
  EXPECT_EQ(click->Source->Time(), 0) << "from its beginning";

  click->GetComponent<Button>()->SetInteractable(false);
  // The earlier click is stopped first, or it would still be heard and hide whether the disabled
  // button stayed silent.
  click->Source->Stop();
  click->PlayIfInteractable();
  EXPECT_FALSE(IsHeard("Click"));
  EXPECT_EQ(MenuSoundSet::Get()->Selection()->Clip->Name(), "Selection");
}

TEST(MenuSounds, ButtonThatIsHiddenByItsClickPlaysItsSound) {
  SoundBattle world;
  Ref<Button> button;
  GameObject::Create("Screen", [&](GameObject& screen) {
    Ui::Fill(screen);
    button = Ui::AddButton(screen, "Close");
  });
  // The button hides itself while the click is still being handled, and its sound must play all
  // the same.
  button->OnClick.AddListener([&] { button->GetGameObject()->SetActive(false); });
  PointerEventData click(nullptr);
  ExecuteEvents::Execute<IPointerClickHandler>(button->GetGameObject(), &click);
  EXPECT_TRUE(IsHeard("Click"));
}

TEST(MenuSounds, EveryEnabledButtonPlaysAClick) {
  SoundBattle world;
  Ref<Button> button;
  GameObject::Create("Screen", [&](GameObject& screen) {
    Ui::Fill(screen);
    button = Ui::AddButton(screen, "Play");
  });
  const auto click = [&] { button->GetComponent<ClickSound>()->OnPointerClick(nullptr); };
  click();
  EXPECT_TRUE(IsHeard("Click"));
  MenuSoundSet::Get()->Click()->Stop();
  button->SetInteractable(false);
  click();
  EXPECT_FALSE(IsHeard("Click"));
}
