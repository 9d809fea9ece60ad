#pragma once

#include "menus/panels/entity_event_trigger.h"
#include "platform/ui/ui.h"
#include "ui/core/ui_tree.h"

namespace game {

class SegmentedBar;
class SpriteByKeyImage;
class StatBarList;

// What the prefabs and screens of the upgrades are put together from.

Ref<GameObject> UiPrefab(std::string_view name, const Ui::Build& build);  // as large as its parent
Ref<Image> AddPicture(GameObject& parent, std::string_view name);         // the pointer passes through it
Ref<SpriteByKeyImage> AddIcon(GameObject& parent, std::string_view name);
Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name);
Ref<StatBarList> AddStatBars(GameObject& object);
Ref<Toggle> AddToggle(GameObject& parent, std::string_view name, std::string_view key = {});

/// A button that sends the event to the entity of its panel.
template <class E>
Ref<Button> AddEventButton(GameObject& parent, std::string_view name, std::string_view key = {}) {
  Ref<Button> button = Ui::AddButton(parent, name, key);
  button->OnClick.Wire(button->GetGameObject()->AddComponent<EntityEventTrigger<E>>(), &EntityEventTrigger<E>::Send);
  return button;
}

}  // namespace game
