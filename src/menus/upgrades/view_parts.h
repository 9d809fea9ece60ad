#pragma once

#include "platform/ui/ui.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"

namespace game {

class SegmentedBar;
class StatBarList;

// What the prefabs and screens of the upgrades are put together from.

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name);
Ref<StatBarList> AddStatBars(GameObject& object);

/// Lets a button show its price in a view of this class.
template <class View>
Ref<GameObject> ShowCostOn(Button& button, std::string_view captionKey) {
  button.GetGameObject()->AddComponent<View>()->AddParts(captionKey);
  return button.GetGameObject();
}

/// Makes an object with a graphic a button that sends the event to the entity of its panel.
template <class E>
void SendOnClick(GameObject& object) {
  object.AddComponent<Button>()->OnClick.Wire(object.AddComponent<EntityEventTrigger<E>>(),
                                              &EntityEventTrigger<E>::Send);
}

}  // namespace game
