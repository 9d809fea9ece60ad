/*
 * Checks that a vehicle part gets one source for each of its sound points and that an event plays
 * just the selected one. The sources are created as soon as the prefab and the list of points are
 * both on the vehicle; the index is needed only when the event arrives.
 */
#include "audio/vehicle/part_sounds.h"

#include "battle/weapons/firing/fire_events.h"
#include "fx/vehicle_model/vehicle_looks_world.h"

using namespace test;
using PartSoundsTest = VehicleLooksTest;

TEST_F(PartSoundsTest, ModelPlaysSoundsAtSeveralPlaces) {
  IEntity& vehicle = *world.Add({}).Vehicle;
  Ref<Transform> place = GameObject::Create("Place")->GetTransform();
  place->SetPosition({1, 2, 3});
  Ref<PartSoundPoints> sounds = place->GetGameObject()->AddComponent<PartSoundPoints>();
  sounds->Prefab = GameObject::Prefab(
      "Clank", [](GameObject& object) { object.AddComponent<AudioSource>()->Clip = New<AudioClip>("Clank", 1.0f); });
  Ref<SoundPointList> points = place->GetGameObject()->AddComponent<SoundPointList>();
  // The same place is listed twice, so two sources must be made even though their positions are
  // equal.
  points->Points = {place, place};
  vehicle.AddComponent(sounds);
  vehicle.AddComponent(points);
  ASSERT_TRUE(vehicle.HasComponentOf<PartSoundsReady>());
  EXPECT_EQ(sounds->Sources.at(1)->GetTransform()->Position(), Vector3(1, 2, 3));
  vehicle.AddComponent(place->GetGameObject()->AddComponent<SoundIndex>());
  BarrelDirectionEvent shot;
  vehicle.ScheduleEvent(shot);
  // The index was added with its default value, which selects the first source.
  EXPECT_TRUE(sounds->Sources[0]->IsPlaying());
  EXPECT_FALSE(sounds->Sources[1]->IsPlaying());
}
