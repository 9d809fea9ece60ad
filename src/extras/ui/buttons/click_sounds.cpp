/*
 * Plays sounds in response to clicks, either directly from a behaviour or through a system that
 * handles click events of entities with a panel sound.
 */
#include "extras/ui/buttons/click_sounds.h"

#include "framework/system.h"
#include "platform/audio/audio_source.h"
#include "ui/animation/persistent_sound.h"
#include "ui/input/pointer_events.h"

namespace game {

void RandomSound::Play() {
  if (current) current->Stop();
  // The upper bound is exclusive: three sources give an index from 0 to 2. The list must not be
  // empty, and the same sound may be picked twice in a row.
  current = At(Sources, Random::Range(0, static_cast<int>(Sources.size())));
  current->Play();
}

void SoundButtonView::Play() { Sound->Replay(); }

namespace {

class ClickSoundSystem : public EntityLookup {
 public:
  ClickSoundSystem() { On<&ClickSoundSystem::PlayClick>(); }

  void PlayClick(PointerClickEvent&, NodeWith<PanelSoundComponent>& panel) { panel.Its->Sound->Replay(); }
};
INSTALL("MenuFolderInstaller.Install", 9, ClickSoundSystem);

}  // namespace
}  // namespace game
