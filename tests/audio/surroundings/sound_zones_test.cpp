/*
 * Checks that the listener hears the zone it stands in, or the default zone outside of them, and
 * that the sounds finish fading after the map is gone. The test builds a prefab of a manager with
 * its zones, hands it to a map entity and moves the transform that the camera entity carries.
 * Zones change by fading, so time must pass after each move.
 */
#include "audio/surroundings/sound_zones.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(SoundZones, ListenerHearsTheCurrentZone) {
  SoundBattle world;
  Ref<Transform> ear = GameObject::Create("Camera")->GetTransform();
  auto build = [](GameObject& root) {
    SoundZoneManager& zones = *root.AddComponent<SoundZoneManager>();
    zones.SetEnabled(false);
    // Without an x the zone gets no collider. That suits the default zone, which is heard where no
    // box contains the listener.
    auto zone = [&](const char* name, std::optional<float> x) {
      Ref<SoundZone> made;
      root.Child(name, [&](GameObject& object) {
        Ref<AudioSource> source = AddSound(object, {name, 10, {}, true});
        made = object.AddComponent<SoundZone>();
        made->Source = source;
        made->Owner = zones;
        if (!x) return;
        object.Child("Space", [&](GameObject& space) {
          space.GetTransform()->SetPosition({*x, 0, 0});
          Ref<BoxCollider> box = space.AddComponent<BoxCollider>();
          box->IsTrigger = true;
          box->Size = Vector3(10, 10, 10);
          made->Colliders = {box};
        });
      });
      return made;
    };
    // The boxes are 10 wide, so Harbour spans x from -5 to 5 and Market from 3 to 13. They overlap
    // between 3 and 5.
    zones.Zones = {zone("Harbour", 0.0f), zone("Market", 8.0f)};
    zones.DefaultZone = zone("Wind", {});
  };
  IEntity& map = world.Engine().CreateEntity("Map");
  auto prefab = GameObject::Create("Zones")->AddComponent<SoundZonePrefab>();
  prefab->Prefab = GameObject::Prefab("Zones", build)->GetComponent<SoundZoneManager>();
  map.AddComponent(prefab);
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<TransformComponent>([&](auto& place) { place.Transform = ear; });
  camera.AddComponentOf<CameraComponent>();

  struct Step {
    float X;
    const char* Zone;
  };
  // At 4 the listener is in both boxes and must hear Harbour, the first in the list. At 6 it is in
  // Market alone, and at 30 in neither.
  for (Step step : {Step{4, "Harbour"}, {6, "Market"}, {30, "Wind"}, {-2, "Harbour"}}) {
    ear->SetPosition({step.X, 0, 0});
    world.Run(1.2f);
    for (const char* zone : {"Harbour", "Market", "Wind"}) EXPECT_EQ(IsHeard(zone), zone == std::string(step.Zone));
  }
  ear->SetPosition({30, 0, 0});
  world.Run(0.5f);  // two sounds are fading out
  // Fetched before the map loses its prefab, because the test needs this reference to see when the
  // manager is destroyed.
  Ref<SoundZoneManager> manager = camera.GetComponentOf<SoundZoneComponent>().Manager;
  map.RemoveComponentOf<SoundZonePrefab>();
  Object::Destroy(ear->GetGameObject());
  world.Run(0.4f);
  EXPECT_TRUE(manager) << "it fades out without the scene";
  world.Run(0.4f);
  EXPECT_FALSE(manager);
}
