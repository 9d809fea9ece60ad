/*
 * Gives tests of appearance modes, fades, damage screens, fan-out values and shader overrides a
 * ModelTest world that runs the systems behind them.
 */
#pragma once

#include "fx/vehicle_model/model_world.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"

namespace test {

using namespace game;

class ObjectModesTest : public ModelTest {
 protected:
  ObjectModesTest()
      : ModelTest({"AppearanceModeSystem", "TransparencyFadeSystem", "DamageScreenSystem", "ValueFanOutSystem",
                   "ShaderOverrideCountSystem", "HitFadeSystem"}) {}
};

}  // namespace test
