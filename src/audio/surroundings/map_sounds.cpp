/*
 * Builds a manager object with one child per sound and hangs it on the map as the prefab of a
 * SoundZonePrefab. The sound for outside all places becomes the default zone and stays out of
 * `Zones`. The others enter `Zones` in the order of the list, and this order decides which of two
 * overlapping places is heard.
 */
#include "audio/surroundings/map_sounds.h"

#include "audio/players/sound_prefabs.h"
#include "audio/surroundings/sound_zones.h"

namespace game {

static Ref<SoundZone> AddZone(SoundZoneManager& manager, const std::string& clip) {
  Ref<SoundZone> zone;
  // The callback fills `zone` by reference, so the result relies on Child running it before it
  // returns.
  manager.GetGameObject()->Child(clip, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {clip, 30, GameMixers::Get().Surroundings, true});
    zone = object.AddComponent<SoundZone>();
    zone->Source = source;
    zone->Owner = &manager;
  });
  return zone;
}

static void AddPlace(SoundZoneManager& manager, const MapSounds::Place& place) {
  Ref<SoundZone> zone = AddZone(manager, place.Clip);
  manager.Zones.push_back(zone);
  // The box gets a child object of its own, so that it can later be detached while the source
  // stays with the manager.
  zone->GetGameObject()->Child("Place", [&](GameObject& area) {
    area.GetTransform()->SetLocalPosition(place.Centre);
    Ref<BoxCollider> box = area.AddComponent<BoxCollider>();
    box->Size = place.Size;
    box->IsTrigger = true;
    zone->Colliders = {box};
  });
}

void MapSounds::Add(GameObject& map, const std::string& elsewhere, const std::vector<Place>& places) {
  Ref<GameObject> sounds = GameObject::Prefab("MapSounds", [&](GameObject& object) {
    SoundZoneManager& manager = *object.AddComponent<SoundZoneManager>();
    manager.DefaultZone = AddZone(manager, elsewhere);
    for (const Place& place : places) AddPlace(manager, place);
  });
  map.AddComponent<SoundZonePrefab>()->Prefab = sounds->GetComponent<SoundZoneManager>();
}

}  // namespace game
