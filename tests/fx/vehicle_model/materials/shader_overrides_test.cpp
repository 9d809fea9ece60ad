/*
 * Overrides are counted by key on the hull, and the base shader returns to the hull and its turret
 * when no key is left.
 */
#include "fx/vehicle_model/materials/shader_overrides.h"

#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "fx/vehicle_model/object_modes.h"
#include "render/materials/material_events.h"

using namespace test;
using ShaderOverridesTest = ObjectModesTest;

TEST_F(ShaderOverridesTest, TheBaseShaderReturnsAfterTheLastOverride) {
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  hull.AddComponentOf<ShaderOverrideSet>();
  hull.AddComponentOf<BaseShader>([&](auto& base) { base.Shader = NewShader("Base"); });
  auto send = [&](EcsEvent&& event) { hull.ScheduleEvent(event); };
  send(KeyedFlagEvent("ice"));
  send(KeyedFlagEvent("fire"));
  // With the flag set, starting a key that is already active is an error, as is ending an absent
  // one below.
  EXPECT_THROW(send(KeyedFlagEvent("ice", true)), Error);
  send(KeyedFlagEventVariant("ice"));
  // Fire is still active, so the end of ice alone must not restore the base.
  EXPECT_NE(MaterialOf(turret).Shader(), NewShader("Base"));
  send(KeyedFlagEventVariant("fire"));
  EXPECT_EQ(MaterialOf(turret).Shader(), NewShader("Base"));
  EXPECT_THROW(send(KeyedFlagEventVariant("fire", true)), Error);

  MaterialOf(hull).SetShader(NewShader("Ice"));  // changed during an effect
  MaterialOf(turret).SetShader(NewShader("Ice"));
  send(MaterialArrayChangedEvent());
  // The event acts on the part that receives it, so the turret needs its own.
  MaterialArrayChangedEvent ofTurret;
  turret.ScheduleEvent(ofTurret);
  EXPECT_EQ(MaterialOf(hull).Shader(), NewShader("Base"));
  EXPECT_EQ(MaterialOf(turret).Shader(), NewShader("Base"));
}
