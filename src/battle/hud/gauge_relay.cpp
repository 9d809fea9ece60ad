/*
 * Passes the value of a battle entity to the gauge that has joined it. Whoever changes the value
 * must also send GaugeValueChangedEvent, or the gauge keeps the old one.
 */
#include "battle/hud/gauge_relay.h"

#include "framework/system.h"

namespace game {

REGISTER(GaugeValueComponent);
REGISTER(GaugeValueChangedEvent);

namespace {

class GaugeRelaySystem : public EntityLookup {
 public:
  struct GaugeNode : Node {
    Has<GaugeValueComponent> Source;
    Has<GaugeViewComponent> View;
  };
  GaugeRelaySystem() { On<&GaugeRelaySystem::PassValue>(); }
  void PassValue(GaugeValueChangedEvent&, GaugeNode& node) { node.View->Gauge->SetValue(node.Source->Value); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, GaugeRelaySystem);

}  // namespace game
