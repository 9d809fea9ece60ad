#pragma once

#include "content/sprite_by_key_image.h"
#include "menus/panels/entity_event_trigger.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"
#include "ui/core/ui_tree.h"

namespace game {

/// More words for `Ui`: what the player fills in, icons and prefabs.
struct UiControls {
  /// The text of the key stands in it while it is empty.
  static Ref<InputField> Input(GameObject& parent, std::string_view name, std::string_view key = {}, int limit = 0);
  static Ref<Toggle> Checkbox(GameObject& parent, std::string_view name, std::string_view key, bool isOn = false);
  static Ref<SpriteByKeyImage> Icon(GameObject& parent, std::string_view name);
  /// A label whose object starts inactive.
  static Ref<Text> HiddenLabel(GameObject& parent, std::string_view name, std::string_view key = {});

  /// Adds a component to the root of a prefab, which lies in a rectangle, and gives it back.
  template <class T>
  static Ref<T> Prefab(std::string name, const std::function<void(T&, GameObject&)>& build) {
    return GameObject::Prefab(std::move(name),
                              [&](GameObject& root) {
                                Ui::Fill(root);
                                build(*root.AddComponent<T>(), root);
                              })
        ->template GetComponent<T>();
  }
};

}  // namespace game
