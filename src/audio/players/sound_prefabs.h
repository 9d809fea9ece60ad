#pragma once

#include "audio/mixing/game_mixers.h"
#include "platform/audio/audio_source.h"

namespace game {

// Build sounds for the prefabs of this game.

struct SoundRecipe {
  std::string Clip;
  float Length = 1;  // seconds
  Ref<AudioMixerGroup> Group;
  bool Loop = false;
};
Ref<AudioSource> AddSound(GameObject& object, const SoundRecipe& recipe);

/// Returns a prefab with a sound source. The clip names the prefab, which is built only once. Throws ArgumentError if
/// it was built for another group.
Ref<AudioSource> SourcePrefab(const SoundRecipe& recipe, const std::function<void(AudioSource&)>& fill = {});

/// Returns a SourcePrefab with a component that plays the source: `SoundPrefab<SoundPlayer>({"Roll", 4, group, true})`.
template <class Part>
Ref<GameObject> SoundPrefab(const SoundRecipe& recipe, const std::function<void(Part&)>& fill = {}) {
  return SourcePrefab(recipe,
                      [&](AudioSource& source) {
                        Ref<Part> part = source.GetGameObject()->AddComponent<Part>();
                        part->Source = source;
                        if (fill) fill(*part);
                      })
      ->GetGameObject();
}

}  // namespace game
