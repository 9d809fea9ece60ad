/*
 * Plays an entity's sound on a requested effect object, because the component's source belongs to
 * a prefab. Adding the component triggers this once.
 */
#include "extras/audio/players/entity_sound.h"

#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(SoundEffectComponent);

namespace {

class SoundEffectSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<SceneObjectComponent> Scene;
    Has<SoundEffectComponent> Sound;
  };

  SoundEffectSystem() { On<&SoundEffectSystem::PlayOneShot>(); }

  // A clip of 2 seconds requests an object for 2.5 seconds. Without an object, nothing is played.
  // The object is placed before its own source starts, so the sound begins at the entity.
  void PlayOneShot(ComponentAddedEvent&, OwnerNode& owner) {
    constexpr float rest = 0.5f;  // seconds for which the object stays after the end of the clip
    const Ref<AudioSource>& source = owner.Sound->Source;
    Ref<GameObject> sound = EffectPlacement::Request(*this, source->GetGameObject(), source->Clip->Length + rest);
    if (!sound) return;
    const Transform& place = *owner.Scene->GameObject->GetTransform();
    EffectPlacement::Show(sound, place.Position(), place.Rotation());
    sound->GetComponent<AudioSource>()->Play();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, SoundEffectSystem);

}  // namespace game
