/*
 * Crossfades background sounds as the camera moves between zones, and gives battle objects a sound
 * of their own. For a new camera, SoundZoneSystem instantiates the map's manager, which is
 * attached to the camera and looks up its zone in each Update. A sound enters the manager's
 * `active` set on Play and leaves it when its fade has ended, so that after Shutdown the last
 * sound to end destroys the manager. FaderAttachSystem treats single objects in a similar way, but
 * destroys their sounds after a fixed delay.
 */
#include "audio/surroundings/sound_zones.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/world/battle_progress.h"
#include "battle/world/objects/prefab_instance.h"
#include "framework/system.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(ZoneSound);
REGISTER(SoundZone);
REGISTER(SoundZoneManager);
REGISTER(SoundZonePrefab);
REGISTER(AttachedFaderPrefab);

void ZoneSound::Play() {
  // A zone that is entered again during its fade out is registered a second time, but the set
  // holds it once.
  Owner->Register(this);
  PlayWithFade();
}
void ZoneSound::OnFadedOut() {
  SimpleAudioFader::OnFadedOut();
  // Must come before DestroyIfDone, which waits for an empty set.
  Owner->Unregister(this);
  Owner->DestroyIfDone();
}

void SoundZone::PrepareColliders() {
  for (const Ref<Collider>& collider : Colliders) collider->GetTransform()->SetParent({});
}
void SoundZone::DestroyColliders() {
  // The colliders were detached, so they are not destroyed along with the manager and need this
  // step.
  for (const Ref<Collider>& collider : Colliders) {
    if (collider) Destroy(collider->GetGameObject());
  }
}
bool SoundZone::Contains(const Transform& place) const {
  for (const Ref<Collider>& collider : Colliders) {
    if (collider && collider->Bounds().Contains(place.Position())) return true;
  }
  return false;
}

void SoundZoneManager::Init(const Ref<Transform>& listener) {
  tracked = listener;
  active.clear();
  shuttingDown = false;
  // Must come before the manager is attached to the listener, or the zones would travel with the
  // camera.
  for (const Ref<SoundZone>& zone : Zones) zone->PrepareColliders();
  SceneObjectUtil::AttachAndReset(GetTransform(), tracked);
  current = FindZone();
  current->Play();
  SetEnabled(true);
}

Ref<SoundZone> SoundZoneManager::FindZone() const {
  for (const Ref<SoundZone>& zone : Zones) {
    if (zone->Contains(*tracked)) return zone;
  }
  // Callers use the result without a check, so DefaultZone must be set.
  return DefaultZone;
}
void SoundZoneManager::Update() {
  Ref<SoundZone> zone = FindZone();
  if (zone == current) return;
  // Both zones sound together for the length of the fade, and both are in `active` meanwhile.
  current->FadeOut();
  zone->Play();
  current = zone;
}

void SoundZoneManager::Shutdown() {
  // Set before FadeOut, so that DestroyIfDone finds it however soon the fade ends.
  shuttingDown = true;
  for (const Ref<SoundZone>& zone : Zones) zone->DestroyColliders();
  GetTransform()->SetParent({});  // detached, so that the sound can fade out even if the scene is destroyed immediately
  Object::DontDestroyOnLoad(GetGameObject());
  current->FadeOut();
  // Without colliders, FindZone would return DefaultZone, and a further Update could start its
  // sound in the middle of the shutdown.
  SetEnabled(false);
}
void SoundZoneManager::DestroyIfDone() {
  // Fades also end during normal play, when zones change. The flag keeps the manager alive then.
  if (shuttingDown && active.empty()) Destroy(GetGameObject());
}

namespace {

/// Plays the sound of the zone in which the camera is.
class SoundZoneSystem : public EntityLookup {
 public:
  struct PrefabNode : Node {
    Has<SoundZonePrefab> Zones;
  };
  struct ListenerNode : Node {
    Has<CameraComponent> Camera;
    Has<TransformComponent> Place;
    // Create adds this component, so a camera leaves the node once it has a manager and does not
    // get a second one.
    Lacks<SoundZoneComponent> HearsNothing;
  };
  struct HearingNode : Node {
    Has<CameraComponent> Camera;
    Has<SoundZoneComponent> Zones;
  };
  using EndedNode = NodeWith<OutcomeRecord>;
  SoundZoneSystem() {
    On<&SoundZoneSystem::Create>();
    On<&SoundZoneSystem::ForgetMap>();
    On<&SoundZoneSystem::Shutdown>();
    On<&SoundZoneSystem::Pause>();
  }

  /// Runs for the camera, because each map gets a new camera after its other components.
  void Create(ComponentAddedEvent&, ListenerNode& camera, All<PrefabNode> map) {
    Ref<SoundZoneManager> manager = Object::Instantiate(map->Zones->Prefab);
    // With this pose and scale, the local centres of the places are also their positions in the
    // map. It must be set before Init, which detaches the colliders where they are.
    manager->GetTransform()->SetPose(Vector3::Zero, Quaternion::Identity);
    manager->GetTransform()->SetLocalScale(Vector3::One);
    manager->Init(camera.Place->Transform);
    camera.Entity->AddComponentOf<SoundZoneComponent>([&](auto& zones) { zones.Manager = manager; });
  }

  // The camera and the map can be removed in any order.
  void ForgetMap(ComponentRemovedEvent&, PrefabNode&, All<HearingNode> camera) {
    // The camera thereby stops being a HearingNode, which runs Shutdown below. If the camera goes
    // first, Shutdown runs for that removal instead.
    camera->Entity->RemoveComponentOf<SoundZoneComponent>();
  }
  void Shutdown(ComponentRemovedEvent&, HearingNode& camera) {
    if (camera.Zones->Manager) camera.Zones->Manager->Shutdown();
  }
  /// Keeps the sound of the zone in which the battle ended.
  void Pause(ComponentAddedEvent&, EndedNode&, All<HearingNode> camera) {
    // Only stops the search for zones. The current sound plays on, and Shutdown can still fade it
    // out later.
    if (camera->Zones->Manager) camera->Zones->Manager->SetEnabled(false);
  }
};

/// Adds humming sounds to battle objects.
class FaderAttachSystem : public EntityLookup {
 public:
  struct SoundingNode : Node {
    Has<AttachedFaderComponent> Sound;
    Has<PrefabInstanceComponent> Object;
  };
  FaderAttachSystem() {
    On<&FaderAttachSystem::Attach>();
    On<&FaderAttachSystem::Release>();
  }

  void Attach(ComponentAddedEvent&, NodeWith<PrefabInstanceComponent>& node) {
    const Ref<AttachedFaderPrefab> sound = node.Its->Instance->GetComponent<AttachedFaderPrefab>();
    if (!sound) return;
    Ref<AudioFader> fader = Object::Instantiate(sound->Prefab);
    SceneObjectUtil::AttachAndReset(fader->GetTransform(), node.Its->Instance->GetTransform());
    fader->PlayWithFade();
    node.Entity->AddComponentOf<AttachedFaderComponent>([&](auto& sound) { sound.Fader = fader; });
  }
  void Release(ComponentRemovedEvent&, SoundingNode& node) {
    const Ref<AudioFader> fader = node.Sound->Fader;
    node.Entity->RemoveComponentIfPresent<AttachedFaderComponent>();
    if (!fader) return;
    fader->GetTransform()->SetParent({});  // detached, because the object is destroyed immediately
    // The extra 0.1 s lets the fade finish first: a fade of 0.5 s means destruction after 0.6 s.
    Object::Destroy(fader->GetGameObject(), fader->FadeOutTime + 0.1f);
    fader->FadeOutAndStop();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SoundZoneSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, FaderAttachSystem);

}  // namespace game
