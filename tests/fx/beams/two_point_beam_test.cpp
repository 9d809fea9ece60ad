/*
 * Shoots one beam weapon at walls 20, 4 and then 20 units away and checks where its line pieces
 * begin and end. Each round builds a wall, shoots, finds the active copies by name and waits until
 * the end pieces are gone, so that the next round can use them again.
 */
#include "fx/beams/two_point_beam.h"

#include "battle/weapons/targeting/ray_targeting.h"
#include "fx/beams/beam_test.h"
#include "fx/beams/layered_line_beam.h"
#include "fx/effect_world.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(TwoPointBeam, StretchesOnlyTheMiddlePart) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon();
  weapon.AddComponent(std::make_shared<RayTargeting>(weapon));
  auto& settings = world.AddBehaviour<TwoPointBeamSettings>(weapon);
  settings.EndPrefab = Piece("End");
  settings.MiddlePrefab = Piece("Middle");

  for (float distance : {20.0f, 4.0f, 20.0f}) {  // reused pieces become other parts of the beam
    // The wall is 10 deep and centred 5 behind the distance, so its near face is where the beam
    // must end.
    Ref<GameObject> wall = world.Ground({0, 0, distance + 5}, {100, 100, 10});
    world.Shoot(weapon);
    Ref<LayeredLineBeam> first, last;
    for (const Ref<GameObject>& end : Named("End (copy)")) {
      Ref<LayeredLineBeam> beam = end->GetComponent<LayeredLineBeam>();
      (beam->Reverse ? first : last) = beam;
    }
    ASSERT_TRUE(first && last);
    EXPECT_EQ(first->Clock, 0) << "a piece that is used again begins anew";
    // An end piece takes at most half of the beam: 2.5 at a distance of 20, but 2 at a distance of
    // 4.
    const float length = std::min(2.5f, distance / 2);
    EXPECT_NEAR(first->Layers[0].Line->GetPosition(0).Z, 0, 0.01f);
    EXPECT_NEAR(first->Layers[0].Line->GetPosition(1).Z, length, 0.01f);
    EXPECT_NEAR(last->Layers[0].Line->GetPosition(0).Z, distance - length, 0.01f);
    EXPECT_NEAR(last->Layers[0].Line->GetPosition(1).Z, distance, 0.01f);
    auto middles = Named("Middle (copy)");
    EXPECT_EQ(middles.size(), distance > 5 ? 1u : 0u);
    if (distance > 5) {  // 1.25 repetitions in the first piece, then 7.5
      // The last piece continues the pattern: 1.25 + 7.5 = 8.75 repetitions, of which the fraction
      // 0.75 remains.
      EXPECT_NEAR(last->LayerMaterials[0]->MainTextureOffset().X, 0.75f, 0.001f);
      EXPECT_NEAR(middles[0]->GetComponent<LineRenderer>()->GetPosition(1).Z, 17.5f, 0.01f);
    }
    world.Run(0.6f);
    EXPECT_TRUE(Named("End (copy)").empty());
    EXPECT_LT(last->LayerMaterials[0]->Name().size(), 20u) << "copies of copies keep their name";
    // Otherwise the wall at 4 would also stop the next shot, which has to reach 20.
    Object::DestroyImmediate(wall);
  }
}
