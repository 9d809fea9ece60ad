/*
 * Turns a list of named numbers into one entity per number and removes those entities together
 * with the list. Spread runs when the component is added, so later changes to Values create
 * nothing. The component's Entities vector links the two handlers: Spread fills it and Collect
 * empties it.
 */
#include "extras/battle/world/named_values.h"

#include "framework/system.h"
#include "model/battle/value_components.h"

namespace game {

REGISTER(NamedValuesComponent);

namespace {

class NamedValueSystem : public EntityLookup {
 public:
  NamedValueSystem() {
    On<&NamedValueSystem::Spread>();
    On<&NamedValueSystem::Collect>();
  }
  void Spread(ComponentAddedEvent&, NodeWith<NamedValuesComponent>& list) {
    for (auto& [name, value] : list.Its->Values) CreateFromPair(*list.Its, name, value);
  }
  void Collect(ComponentRemovedEvent&, NodeWith<NamedValuesComponent>& list) {
    for (auto& entity : std::exchange(list.Its->Entities, {})) {
      // An entity may have been deleted elsewhere while the list still held it.
      if (entity->IsAlive()) DeleteEntity(*entity);
    }
  }

 private:
  void CreateFromPair(NamedValuesComponent& list, const std::string& name, float value) {
    IEntity& entity = CreateEntity(FormatText("Value {0}", name));
    list.Entities.push_back(entity.Share());
    entity.AddComponent(std::make_shared<FloatValueComponent>(value));
    entity.AddComponentOf<ValueNameComponent>([&](auto& named) { named.Name = name; });
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, NamedValueSystem);

}  // namespace game
