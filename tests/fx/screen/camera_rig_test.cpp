/*
 * Loads a map, adds the player's vehicle and checks that the map's camera settles behind and above
 * it, then disappears with the map.
 */
#include "fx/screen/camera_rig.h"

#include "battle/camera/camera_component.h"
#include "fx/effect_world.h"
#include "platform/graphics/camera.h"

using namespace game;
using test::EffectWorld;

TEST(CameraRig, FollowsThePlayersVehicleWhileAMapIsLoaded) {
  EffectWorld world;
  world.LevelGround();
  IEntity& map = world.AddMap();
  Ref<Camera> camera = Camera::Main();
  ASSERT_TRUE(camera);
  EXPECT_EQ(camera->GetTransform()->Root()->Name(), "Map");

  world.Add({.Position = {0, 0, 40}, .IsOwn = true});
  world.Run(3);
  const Vector3 place = camera->GetTransform()->Position();
  EXPECT_NEAR(place.X, 0, 1);
  EXPECT_GT(place.Z, 20);
  // The vehicle was added at z = 40, so this range puts the camera behind it.
  EXPECT_LT(place.Z, 38);
  EXPECT_GT(place.Y, 1);

  struct CameraNode : Node {
    Has<CameraComponent> Camera;
  };
  // Exactly one entity may carry a camera; deleting the map must remove it.
  EXPECT_EQ(IEngine::NodesOfType<CameraNode>().size(), 1u);
  world.Engine().DeleteEntity(map);
  EXPECT_TRUE(IEngine::NodesOfType<CameraNode>().empty());
}
