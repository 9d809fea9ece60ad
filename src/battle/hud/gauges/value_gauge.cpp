/*
 * Gives an entity with a gauge value its own gauge on the battle display. The system instantiates
 * the holder's prefab and attaches it to the entity, which then has both the value and the view.
 * From there, the value is passed on when a component of that pair is added or a change event
 * arrives. Removing the value discards the gauge. The rest builds the prefab and the column that
 * holds the gauges.
 */
#include "battle/hud/gauges/value_gauge.h"

#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "ui/building/ui_tree.h"

namespace game {

REGISTER(GaugeValueComponent);
REGISTER(GaugeValueChangedEvent);

namespace {

class GaugeRelaySystem : public EntityLookup {
 public:
  using SourceNode = NodeWith<GaugeValueComponent>;
  // An entity matches only after AddGauge has attached a gauge to it.
  struct GaugeNode : Node {
    Has<GaugeValueComponent> Source;
    Has<GaugeViewComponent> View;
  };

  GaugeRelaySystem() {
    OnArrival<&GaugeRelaySystem::AddGauge>(*this);
    On<&GaugeRelaySystem::RemoveGauge>();
    On<&GaugeRelaySystem::PassValue>();
  }

  void AddGauge(EcsEvent&, SourceNode& source, All<NodeWith<GaugeHolder>> display) {
    Object::Instantiate(display->Its->Prefab, display->Its->GetTransform())->AttachEntity(*source.Entity);
  }
  void RemoveGauge(ComponentRemovedEvent&, SourceNode&, Self<GaugeNode> gauge) { HudCanvases::Discard(*gauge->View); }
  // The added event brings the first value to a new gauge. Later, writing to the component is not
  // enough: the change event has to be sent too.
  void PassValue(AnyOf<ComponentAddedEvent, GaugeValueChangedEvent>, GaugeNode& node) {
    // The maximum comes first, because a gauge that clamps would turn any value into 0 while its
    // maximum is 0. Repeating it costs nothing, as SetMax ignores an equal amount.
    node.View->Gauge->SetMax(1);
    node.View->Gauge->SetValue(node.Source->Value);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, GaugeRelaySystem);

Ref<EntityBehaviour> GaugePrefab() {
  return GameObject::Prefab("BattleGauge",
                            [](GameObject& object) {
                              object.AddComponent<RectTransform>();
                              HudPrefabs::MakePanel(object);
                              HudPrefabs::Place(*Ui::Note(object, "Caption", "hudMarkerPlace")->GetGameObject(), {0, 1},
                                                {16, -2}, {212, 18});
                              Ui::Child(object, "Bar", [&](GameObject& bar) {
                                Ui::Place(bar, {0.5f, 0}, {0, 12}, {212, 8});
                                // The view goes on the root object, not on the bar, next to the
                                // EntityBehaviour that is attached to the entity.
                                object.AddComponent<GaugeViewComponent>()->Gauge = HudPrefabs::AddSegments(bar);
                              });
                              object.AddComponent<EntityBehaviour>();
                            })
      ->GetComponent<EntityBehaviour>();
}

void BuildGauges(GameObject& screen) {
  Ui::Column(screen, "Gauges", [](GameObject& column) {
    HudAreas().Gauges.Place(column);
    column.AddComponent<GaugeHolder>()->Prefab = GaugePrefab();
    // AddGauge looks for the holder as a node, so the column needs an entity.
    Ui::OwnEntity(column);
  });
}
// The variable exists for its initializer, which registers the builder during static
// initialization.
const bool isPart = HudCanvases::OnScreen(&BuildGauges, 56);

}  // namespace
}  // namespace game
