#include "audio/players/sound_prefabs.h"

namespace game {

Ref<AudioSource> AddSound(GameObject& object, const SoundRecipe& recipe) {
  Ref<AudioSource> source = object.AddComponent<AudioSource>();
  source->Clip = New<AudioClip>(recipe.Clip, recipe.Length);
  source->OutputAudioMixerGroup = recipe.Group;
  source->Loop = recipe.Loop;
  return source;
}
Ref<AudioSource> SourcePrefab(const SoundRecipe& recipe) {
  return GameObject::Prefab(recipe.Clip, [&](GameObject& object) { AddSound(object, recipe); })
      ->GetComponent<AudioSource>();
}

}  // namespace game
