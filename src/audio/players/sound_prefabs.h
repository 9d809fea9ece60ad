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

/// Returns a prefab with a sound source and a component that plays it: `SoundPrefab<SoundPlayer>({"Roll", 4, group,
/// true})`.
template <class Part>
Ref<GameObject> SoundPrefab(const SoundRecipe& recipe, const std::function<void(Part&)>& fill = {}) {
  return GameObject::Prefab(recipe.Clip, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, recipe);
    Ref<Part> part = object.AddComponent<Part>();
    part->Source = source;
    if (fill) fill(*part);
  });
}
Ref<AudioSource> SourcePrefab(const SoundRecipe& recipe);

}  // namespace game
