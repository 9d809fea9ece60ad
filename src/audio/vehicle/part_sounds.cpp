/*
 * Plays sounds that belong to a model, in two independent ways. For models with a list of points,
 * one source is created per point, and a BarrelDirectionEvent restarts the source that SoundIndex
 * selects. For entities with a SoundPlayerComponent, the player fades in and out with control, and
 * the same event restarts it from silence.
 */
#include "audio/vehicle/part_sounds.h"

#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/audio/audio_source.h"

namespace game {

REGISTER(PartSoundPoints);
REGISTER(SoundPointList);
REGISTER(SoundIndex);
REGISTER(SoundPlayerComponent);

namespace {

/// Creates sounds at several places of a model, and restarts them with each shot.
class SoundPointSystem : public EntityLookup {
 public:
  struct ModelNode : Node {
    Has<PartSoundPoints> Sounds;
    Has<SoundPointList> Places;
    Has<SceneObjectComponent> Model;
  };
  struct IndexedNode : Node {
    Has<PartSoundPoints> Sounds;
    Has<SoundIndex> Next;
  };
  SoundPointSystem() {
    On<&SoundPointSystem::CreateSoundPoints>();
    On<&SoundPointSystem::RestartSound>();
  }

  void CreateSoundPoints(ComponentAddedEvent&, ModelNode& node) {
    // Sources are appended in the order of Points, so an Index of 1 later selects the sound at the
    // second point.
    for (const Ref<Transform>& point : node.Places->Points) {
      Ref<GameObject> sound = Object::Instantiate(node.Sounds->Prefab);
      node.Sounds->Sources.push_back(sound->GetComponent<AudioSource>());
      // The parent is the model and not the point, so the sound moves with the model but does not
      // follow a point that moves within it.
      sound->GetTransform()->SetParent(node.Model->GameObject->GetTransform());
      PhysicsUtil::SetPositionSafe(*sound->GetTransform(), point->Position());
    }
    // Added after the loop, so that Sources is filled when the marker appears. An empty list of
    // points leads to the marker too.
    node.Entity->AddComponentIfAbsent<PartSoundsReady>();
  }
  void RestartSound(BarrelDirectionEvent&, IndexedNode& node) {
    // The index must address an entry that CreateSoundPoints has added. It is only read here, not
    // advanced.
    const Ref<AudioSource>& source = At(node.Sounds->Sources, node.Next->Index);
    source->Stop();
    source->Play();
  }
};

/// Fades in the sound of an entity when it can be controlled, and fades it out afterwards.
class PartSoundSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<SoundPlayerComponent> Sound;
  };
  struct DrivenNode : SoundNode {
    Has<ControlEnabledComponent> Drives;
  };
  PartSoundSystem() {
    On<&PartSoundSystem::FadeInSound>();
    On<&PartSoundSystem::FadeOutSound>();
  }
  void FadeInSound(ComponentAddedEvent&, DrivenNode& node) { node.Sound->Player->FadeIn(); }
  void FadeOutSound(ComponentRemovedEvent&, DrivenNode& node) { node.Sound->Player->FadeOut(); }
};

/// Restarts the sounds of weapons with each shot.
class SoundRestartSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<SoundPlayerComponent> Sound;
  };
  SoundRestartSystem() { On<&SoundRestartSystem::Restart>(); }
  // SoundNode does not ask for control, so the event restarts the sound of an entity without it
  // too. StopNow comes first to cut off what still plays from the previous shot.
  void Restart(BarrelDirectionEvent&, SoundNode& node) {
    node.Sound->Player->StopNow();
    node.Sound->Player->FadeIn();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SoundPointSystem);
INSTALL("EffectsInstaller.Install", 500, PartSoundSystem);
INSTALL("EffectsInstaller.Install", 500, SoundRestartSystem);

}  // namespace game
