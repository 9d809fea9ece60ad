#pragma once

#include <gtest/gtest.h>

#include "audio/players/sound_player.h"
#include "audio/players/sound_prefabs.h"
#include "audio/players/sound_slot.h"
#include "audio/sound_battle.h"
#include "model/vehicle/model_objects.h"

namespace game {

/// A weapon to which the tests add sounds one by one.
struct SoundSlots : testing::Test {
  SoundSlots() {
    weapon.AddComponentOf<SceneObjectComponent>([&](auto& model) { model.GameObject = GameObject::Create("Gun"); });
  }
  /// Adds a component with a sound to the weapon, as its prefab would.
  template <class Slot>
  Ref<Slot> Add(const char* clip) {
    Ref<Slot> slot = GameObject::Create(clip)->AddComponent<Slot>();
    SoundRecipe recipe{clip, 2, {}, true};
    if constexpr (std::is_base_of_v<PlayerSlot, Slot>) {
      slot->Prefab = SoundPrefab<SoundPlayer>(recipe);
    } else {
      slot->Prefab = SourcePrefab(recipe)->GetGameObject();
    }
    weapon.AddComponent(slot);
    return slot;
  }

  test::SoundBattle battle;
  IEntity& weapon = battle.Engine().CreateEntity("Weapon");
};

}  // namespace game
