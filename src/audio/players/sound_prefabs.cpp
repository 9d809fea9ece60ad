/*
 * Builds a sound source from a recipe, on a given object or on a prefab of its own.
 */
#include "audio/players/sound_prefabs.h"

namespace game {

Ref<AudioSource> AddSound(GameObject& object, const SoundRecipe& recipe) {
  Ref<AudioSource> source = object.AddComponent<AudioSource>();
  source->Clip = New<AudioClip>(recipe.Clip, recipe.Length);
  source->OutputAudioMixerGroup = recipe.Group;
  source->Loop = recipe.Loop;
  return source;
}
Ref<AudioSource> SourcePrefab(const SoundRecipe& recipe, const std::function<void(AudioSource&)>& fill) {
  Ref<GameObject> prefab = GameObject::Prefab(recipe.Clip, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, recipe);
    if (fill) fill(*source);
  });
  Ref<AudioSource> source = prefab->GetComponent<AudioSource>();
  // An existing prefab skips the lambda, so its source can still have the group of an earlier
  // recipe. Clip length and loop are not compared.
  if (!source || source->OutputAudioMixerGroup != recipe.Group) {
    throw ArgumentError("the prefab " + recipe.Clip + " already exists, without this mixer group");
  }
  return source;
}

}  // namespace game
