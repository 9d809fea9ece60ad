#include "audio/battle/object_sounds.h"

#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/prefab_instance.h"
#include "framework/system.h"

namespace game {

REGISTER(HeldSoundSettings);
REGISTER(SoundHolder);

namespace {

/// Adds a second sound to battle objects. When an object is removed, this sound plays to its end.
class SoundHolderSystem : public EntityLookup {
 public:
  struct HolderNode : Node {
    Has<SoundHolder> Holder;
  };
  SoundHolderSystem() {
    On<&SoundHolderSystem::Attach>();
    On<&SoundHolderSystem::Release>();
  }

  void Attach(ComponentAddedEvent&, NodeWith<PrefabInstanceComponent>& node) {
    const Ref<GameObject>& object = node.Its->Instance;
    const Ref<HeldSoundSettings> sound = object->GetComponent<HeldSoundSettings>();
    if (!sound) return;
    Ref<SoundHolder> holder = object->AddComponent<SoundHolder>();
    holder->Source = object->GetComponent<AudioSource>();
    holder->Instance = Object::Instantiate(sound->Prefab);
    node.Entity->AddComponent(holder);
  }
  void Release(ComponentRemovedEvent&, HolderNode& node) {
    const Ref<AudioSource>& sound = node.Holder->Instance;
    if (sound) Object::Destroy(sound->GetGameObject(), sound->Clip->Length);
    Object::Destroy(Ref<Object>(*node.Holder));
  }
};

/// Plays a battle object's own sound when the object has fallen to the ground.
class SourceHolderSystem : public EntityLookup {
 public:
  struct FallenNode : Node {
    Has<SoundHolder> Holder;
    Has<FallDoneMarker> HasFallen;
    Lacks<DescentSkippedMarker> Descended;  // an object that already lies on the ground is silent
  };
  SourceHolderSystem() { On<&SourceHolderSystem::PlayHeld>(); }
  void PlayHeld(ComponentAddedEvent&, FallenNode& node) { node.Holder->Source->Play(); }
};
INSTALL("GameSceneSetup.RegisterSystems", 500, SourceHolderSystem);

}  // namespace

INSTALL("AudioInstaller.Install", 500, SoundHolderSystem);

}  // namespace game
