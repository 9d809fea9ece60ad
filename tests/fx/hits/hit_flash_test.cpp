/*
 * Follows the flash intensity of a hit vehicle frame by frame through its renderer's material. An
 * impact event attached to the vehicle alone must start nothing; one that also carries a weapon,
 * as Hit sends it, must.
 */
#include "fx/hits/hit_flash.h"

#include "fx/effect_world.h"
#include "fx/hits/hit_test.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(HitFlash, HitVehicleFlashesForASecond) {
  EffectWorld world;
  Ref<MeshRenderer> renderer = GameObject::Create("Model")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(Plain("Hull"));
  IEntity& vehicle = world.AddModel(renderer->GetGameObject());
  AddBody(vehicle, renderer->GetGameObject());
  vehicle.AddComponentOf<RendererHolder>([&](auto& holder) { holder.Renderer = renderer; });
  auto intensity = [&] { return renderer->Material()->GetFloat(HitFlash::IntensityProperty); };

  world.Engine().ScheduleEvent(ImpactEvent(), vehicle);
  EXPECT_FALSE(vehicle.HasComponentOf<FlashStart>()) << "it has jumped";
  Hit(world, vehicle);
  world.Frame(0.25f);
  EXPECT_NEAR(intensity(), 0.5f, 0.01f);
  Hit(world, vehicle);  // a second hit during the flash
  // Time counts from the first hit here: 0.25, 0.5, 0.75 and 1.05 s give 0.5, 1, 0.5 and 0, so the
  // second hit does not restart the rise.
  world.Frame(0.25f);
  EXPECT_NEAR(intensity(), 1, 0.01f) << "a stream of hits does not keep it dark";
  world.Frame(0.25f);
  EXPECT_NEAR(intensity(), 0.5f, 0.01f);
  world.Frame(0.3f);
  EXPECT_EQ(intensity(), 0);
  EXPECT_FALSE(vehicle.HasComponentOf<FlashStart>());
}
