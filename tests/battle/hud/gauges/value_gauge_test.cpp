/*
 * Follows the gauge that an entity gets with its GaugeValueComponent, through changes, replacement
 * and deletion.
 */
#include "battle/hud/gauges/value_gauge.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using ValueGaugeTest = HudTest;

TEST_F(ValueGaugeTest, EntityHasAGaugeWhileItHasAGaugeValue) {
  IEntity& base = Entity();
  base.AddComponentOf<GaugeValueComponent>([](auto& value) { value.Value = 0.25f; });
  const Ref<HudGauge> shown = base.GetComponentOf<GaugeViewComponent>().Gauge;
  EXPECT_EQ(shown->Value(), 0.25f);
  base.GetComponentOf<GaugeValueComponent>().Value = 3;
  // The field is written directly, so the event has to announce it; 3 is then limited to 1.
  Send<GaugeValueChangedEvent>(base);
  EXPECT_EQ(shown->Value(), 1);
  base.RemoveComponentOf<GaugeValueComponent>();
  base.AddComponentOf<GaugeValueComponent>();  // in the same frame as the removal
  Frame();
  EXPECT_FALSE(shown);
  // The view is read again because shown still refers to the first gauge.
  EXPECT_EQ(base.GetComponentOf<GaugeViewComponent>().Gauge->Value(), 0);
  World().DeleteEntity(base);
  Frame();
  EXPECT_FALSE(shown);
}

}  // namespace
}  // namespace game
