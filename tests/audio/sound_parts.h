#pragma once

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"

namespace game {

/// Creates an object with a source for a clip of 10 seconds, and a component that plays it.
template <class Part>
Ref<Part> MakeSound(const std::function<void(Part&)>& fill = {}) {
  Ref<Part> part;
  GameObject::Create("Sound", [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {"Tone", 10});
    part = object.AddComponent<Part>();
    part->Source = source;
    if (fill) fill(*part);
  });
  return part;
}

}  // namespace game
