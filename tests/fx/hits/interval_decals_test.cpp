/*
 * Holds the trigger of a weapon aimed at a wall and counts the decals that collect in its
 * DecalContext. The context, the target and the trigger state are all in place before the first
 * frame.
 */
#include "fx/hits/interval_decals.h"

#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/targeting/current_target.h"
#include "fx/effect_world.h"
#include "render/decals/decal_context.h"
#include "render/scenery.h"

using namespace game;
using test::EffectWorld;
using namespace test;

TEST(IntervalDecals, AppearWithAMinimumInterval) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 1, 2});
  DecalContext& context = weapon.AddComponentOf<DecalContext>();
  context.Enabled = true;
  context.Ageing.emplace(GameObject::Create("Decals"), 10, 1, context.Entries);
  test::Wall({0, 0, 12});
  world.AddBehaviour<IntervalDecalSettings>(weapon).Material = test::PlainMaterial();
  weapon.AddComponentOf<CurrentTarget>().Surface = StaticHit{{0, 1, 12}, Vector3::Back};
  weapon.AddComponentOf<TriggerFiringState>();
  // Ten frames of 0.11 s make 1.1 s and five decals, one every second frame: 0.11 s is too short
  // an interval and 0.22 s is enough.
  for (int i = 0; i < 10; ++i) world.Frame(0.11f);
  ASSERT_EQ(context.Entries.size(), 5u);
  EXPECT_CLOSE(context.Entries.front().Object->GetComponent<Renderer>()->Bounds().Center, Vector3(0, 1, 12));
  // The trigger stays held, so only Enabled keeps the count at five.
  context.Enabled = false;
  world.Run(1);
  EXPECT_EQ(context.Entries.size(), 5u);
}
