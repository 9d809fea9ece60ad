/*
 * Places two spherical zones far apart, moves the watched camera between them and reads the marker
 * components on the zone entities. The first entity also carries a link to the second zone, which
 * must not disturb its own result, even after that zone is gone.
 */
#include "extras/fx/screen/camera_zones.h"

#include "battle/camera/camera_component.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;

TEST(AreaZones, ReportWhetherTheWatchedObjectIsInside) {
  EffectWorld world;
  std::array<IEntity*, 2> zones;
  for (int i = 0; i < 2; ++i) {
    zones[i] = &world.Engine().CreateEntity("Zone");
    Ref<AreaZone> zone = GameObject::Create("Zone")->AddComponent<AreaZone>();
    Ref<SphereCollider> sphere = zone->GetGameObject()->AddComponent<SphereCollider>();
    sphere->Radius = 5;
    // The centres are 100 apart with a radius of 5, so no point lies in both zones.
    zone->GetTransform()->SetPosition({static_cast<float>(i) * 100, 0, 0});
    zone->Collider = sphere;
    zones[i]->AddComponent(zone);
  }
  Ref<SecondAreaZone> link = GameObject::Create("Link")->AddComponent<SecondAreaZone>();
  link->Zone = &zones[1]->GetComponentOf<AreaZone>();
  zones[0]->AddComponent(link);
  Ref<Transform> ball = GameObject::Create("Viewer")->GetTransform();
  IEntity& watched = world.Engine().CreateEntity("Camera");
  watched.AddComponentOf<CameraComponent>(
      [&](auto& view) { view.Camera = ball->GetGameObject()->AddComponent<Camera>(); });

  struct Case {
    Vector3 Place;
    bool First, Second;
  };
  // (4, 4, 4) is about 6.9 from the centre: outside the sphere, though inside the box around it.
  // (101, 1, 1) is about 1.7 from the second centre.
  for (const Case& c : {Case{{0, 0, 0}, true, false}, Case{{0, 4.9f, 0}, true, false}, Case{{4, 4, 4}, false, false},
                        Case{{101, 1, 1}, false, true}, Case{{50, 0, 0}, false, false}}) {
    ball->SetPosition(c.Place);
    world.Frame();
    EXPECT_EQ(zones[0]->HasComponentOf<AreaInside>(), c.First) << c.Place.ToText();
    EXPECT_EQ(zones[1]->HasComponentOf<AreaInside>(), c.Second);
    // Exactly one of the two markers is present at a time.
    EXPECT_NE(zones[1]->HasComponentOf<AreaOutside>(), c.Second);
  }
  ball->SetPosition({});
  // The zone object and its entity go while the link still refers to them.
  Object::DestroyImmediate(zones[1]->GetComponentOf<AreaZone>().GetGameObject());
  world.Engine().DeleteEntity(*zones[1]);
  world.Frame();
  EXPECT_TRUE(zones[0]->HasComponentOf<AreaInside>());
  watched.RemoveComponentOf<CameraComponent>();
  // Without a camera the zone counts as left at once; no frame is needed for the change.
  EXPECT_TRUE(zones[0]->HasComponentOf<AreaOutside>());
}
