/*
 * Plays a stinger when the player's vehicle appears, is destroyed or returns, and holds the mixer
 * in another snapshot meanwhile. Each start fades out older stingers on the model, changes the
 * snapshot, plays the new sound and schedules a StingerEndEvent on the vehicle.
 * AttachedStingerSystem::Restore answers that event for both systems. They also share the
 * vehicle's StingerEndHandle, so a new stinger replaces the pending end of the one before it.
 */
#include "audio/mixing/game_mixers.h"
#include "audio/mixing/mixer_snapshots.h"
#include "audio/players/sound_player.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "services/scene/scene_object_util.h"

namespace game {

namespace {

struct MixNode : Node {
  Has<SceneMixerSettings> Mix;
  Has<StingerSettings> Stingers;
};
struct VehicleNode : Node {
  Has<DriveInputComponent> Driver;
  Has<SceneObjectComponent> Model;

  Ref<Transform> Place() const { return Model->GameObject->GetTransform(); }
};
template <class State>
struct OwnNode : VehicleNode {
  Has<State> Is;
};
// Restore needs the handle, so after CancelEnd has removed it, an end event no longer matches the
// vehicle.
struct PlayingNode : Node {
  Has<StingerEndHandle> Handle;
};

/// Fades out the stingers on an object, to make room for another one.
void FadeOutChildren(const Ref<Transform>& place, float margin) {
  for (const Ref<Stinger>& old : place->GetComponentsInChildren<Stinger>()) {
    old->Player->FadeOut();
    // Destruction waits until the fade is over: a FadeOutTime of 0.5 s with a margin of 0.2 s
    // gives 0.7 s.
    Object::Destroy(old->GetGameObject(), old->Player->FadeOutTime + margin);
  }
}

void CancelEnd(IEntity& vehicle) {
  StingerEndHandle* handle = vehicle.TryGetComponentOf<StingerEndHandle>();
  if (!handle) return;
  handle->End.Task().Cancel();
  vehicle.RemoveComponentOf<StingerEndHandle>();
}

/// Restores the other sounds when the clip has ended.
void ScheduleEnd(IEngine& engine, IEntity& vehicle, const SoundPlayer& player) {
  // The end of an earlier stinger would restore the mixer in the middle of this one. If a clip of
  // 4 s starts at 0 and one of 3 s at 2, the mixer is restored at 5 and not at 4.
  CancelEnd(vehicle);
  ScheduledEvent end =
      engine.NewEventOfType<StingerEndEvent>().Attach(vehicle).ScheduleDelayed(player.Source->Clip->Length);
  vehicle.AddComponentOf<StingerEndHandle>([&](auto& handle) { handle.End = end; });
}

void MakeRoom(MixNode& sound) {
  sound.Mix->TransitionTo(sound.Stingers->StingerSnapshot, sound.Stingers->TransitionTime);
}

/// Plays a stinger when the player gets a vehicle, and restores the other sounds after every stinger.
class AttachedStingerSystem : public EntityLookup {
 public:
  AttachedStingerSystem() {
    On<&AttachedStingerSystem::Play>();
    On<&AttachedStingerSystem::Restore>();
    On<&AttachedStingerSystem::End>();
  }

  void Play(ComponentAddedEvent&, OwnNode<PartsShownMarker>& vehicle, All<MixNode> sound) {
    // Has to come before the new stinger is attached, since the search among the children would
    // find that one too and fade it out.
    FadeOutChildren(vehicle.Place(), 0.5f);
    Ref<Stinger> stinger = Object::Instantiate(sound->Stingers->Welcome);
    SceneObjectUtil::AttachAndReset(stinger->GetTransform(), vehicle.Place());
    MakeRoom(*sound);
    stinger->Player->FadeIn();
    // The object outlasts its clip by half a second, while the end event comes right at the clip's
    // length.
    Object::Destroy(stinger->GetGameObject(), stinger->Player->Source->Clip->Length + 0.5f);
    ScheduleEnd(*this, *vehicle.Entity, *stinger->Player);
  }
  void Restore(StingerEndEvent&, PlayingNode& vehicle, All<MixNode> sound) {
    vehicle.Handle->HasEnded = true;
    sound->Mix->TransitionTo(sound->Stingers->RestoreSnapshot, sound->Stingers->TransitionTime);
  }
  void End(ComponentRemovedEvent&, OwnNode<PartsShownMarker>& vehicle) {
    CancelEnd(*vehicle.Entity);
    // The model can already be destroyed at this point, and Place() would then access a missing
    // object.
    if (vehicle.Model->GameObject) FadeOutChildren(vehicle.Place(), 0.5f);
  }
};

/// Plays stingers where the player's vehicle is destroyed and where it returns.
class PlacedStingerSystem : public EntityLookup {
 public:
  PlacedStingerSystem() {
    On<&PlacedStingerSystem::PlayEnd>();
    On<&PlacedStingerSystem::PlayReturn>();
  }

  void PlayEnd(ComponentAddedEvent&, OwnNode<DestroyedComponent>& vehicle, All<MixNode> sound) {
    Play(sound->Mix->FirstStinger, *vehicle.Entity, vehicle.Place(), *sound);
  }
  void PlayReturn(OwnVehicleReturnedEvent&, VehicleNode& vehicle, All<MixNode> sound) {
    Play(sound->Mix->SecondStinger, *vehicle.Entity, vehicle.Place(), *sound);
  }

 private:
  void Play(const Ref<GameObject>& prefab, IEntity& vehicle, const Ref<Transform>& place, MixNode& sound) {
    // The same order as for the welcome stinger: older ones are looked up before the new instance
    // becomes a child of `place`.
    FadeOutChildren(place, 0.2f);
    Ref<SoundPlayer> player =
        Object::Instantiate(prefab, place->Position(), place->Rotation(), place)->GetComponent<SoundPlayer>();
    MakeRoom(sound);
    player->PlayNow();
    Object::Destroy(player->GetGameObject(), player->Source->Clip->Length + 0.1f);
    ScheduleEnd(*this, vehicle, *player);
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, AttachedStingerSystem);
INSTALL("AudioInstaller.Install", 500, PlacedStingerSystem);

}  // namespace game
