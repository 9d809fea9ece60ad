#pragma once

#include "menus/panels/entity_event_trigger.h"
#include "platform/ui/ui.h"
#include "ui/core/ui_controls.h"
#include "ui/core/ui_tree.h"

namespace game {

class SegmentedBar;
class StatBarList;

// What the prefabs and screens of the upgrades are put together from.

Ref<GameObject> UiPrefab(std::string_view name, const Ui::Build& build);  // as large as its parent
Ref<Image> AddPicture(GameObject& parent, std::string_view name);         // the pointer passes through it
Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name);
Ref<StatBarList> AddStatBars(GameObject& object);
Ref<Toggle> AddToggle(GameObject& parent, std::string_view name, std::string_view key = {});
GameObject& Area(GameObject& parent, std::string_view name, Vector2 low, Vector2 high);  // in parts of the parent

/// A button that shows its price in a view of this class.
template <class E, class View>
Ref<GameObject> AddCostButton(GameObject& parent, std::string_view name, std::string_view captionKey) {
  Ref<GameObject> button = EntityEvents::AddButton<E>(parent, name)->GetGameObject();
  button->AddComponent<View>()->AddParts(captionKey);
  return button;
}

}  // namespace game
