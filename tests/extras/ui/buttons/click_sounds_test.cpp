#include "extras/ui/buttons/click_sounds.h"

#include "audio/menu/menu_sounds.h"
#include "menus/navigation/navigation_world.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/testing.h"
#include "ui/input/pointer_events.h"

namespace game {
namespace {

class ClickSounds : public testing::Test, protected NavigationWorld {
 protected:
  ClickSounds() : NavigationWorld({"ClickSoundSystem"}) {}
};

TEST_F(ClickSounds, AClickPlaysTheSoundOnce) {
  auto panel = View<PanelSoundComponent>("Panel", [](auto& made, GameObject& object) {
    made.Sound = object.AddComponent<ClickSound>();
    made.Sound->SourcePrefab = GameObject::Prefab("Click", [](GameObject& sound) {
                                 sound.AddComponent<AudioSource>();
                               })->template GetComponent<AudioSource>();
  });
  Frame();
  SoundCalls().clear();
  Send(PointerClickEvent(), EntityOf(panel));
  EXPECT_EQ(std::ranges::count(SoundCalls(), SoundCall::Play, &SoundCall::What), 1);
}

}  // namespace
}  // namespace game
