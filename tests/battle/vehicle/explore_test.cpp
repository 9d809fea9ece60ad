/*
 * Prints the motion of vehicles on a slope, in a head-on drive and just after they are placed.
 * Nothing is asserted, so the numbers have to be judged by eye.
 */
#include <gtest/gtest.h>
#include "platform/machine/testing.h"
#include "support/battle_world.h"
using namespace platform;
using test::BattleVehicle;
using test::BattleWorld;
static void Show(const char* t, BattleVehicle& v) {
  auto r = v.Body().GetTransform()->EulerAngles();
  printf("%s p=%s v=%s w=%s e=%s\n", t, v.Position().ToText("F3").c_str(), v.Body().Velocity().ToText("F3").c_str(), v.Body().AngularVelocity().ToText("F3").c_str(), r.ToText("F2").c_str());
}
TEST(X, Slope) {
  BattleWorld world;
  world.Ground({0, 0, 0}, {100, 2, 100}, {-30, 0, 0});
  // The slab is 2 thick and centred on the origin, so its tilted unit normal is a point on its
  // upper face. Shifts along X follow the tilt axis and stay on that face.
  Vector3 up = Quaternion::Euler(-30, 0, 0) * Vector3::Up;
  auto a = world.Add({.Position = up, .Slope = 30, .IsOwn = true});
  // Facing the other way turns the same incline from 30 to -30.
  auto b = world.Add({.Position = up + Vector3(20, 0, 0), .Heading=180, .Slope = -30});
  auto c = world.Add({.Position = up + Vector3(-20, 0, 0), .Heading=90, .Slope = 0});
  for (int i = 0; i < 10; ++i) { world.Run(1); Show("a", a); Show("b", b); Show("c", c);}
}
TEST(X, HeadOn) {
  BattleWorld world; world.LevelGround();
  auto b = world.Add({.Position = {0.5, 0, 15}, .Heading=180});
  auto a = world.Add({.Position = {0, 0, 0}, .IsOwn = true});
  world.Run(1);
  Press(KeyCode::W);
  for (int i = 0; i < 40; ++i) { world.Run(0.1); Show("a", a);  Show("   b", b); }
}
TEST(X, Spawn) {
  BattleWorld world; world.LevelGround();
  auto b = world.Add({.Position = {0.5, 0.2, 15}, .Heading=180});
  for (int i = 0; i < 10; ++i) { Show("   b", b);world.Run(0.1);  }
}
