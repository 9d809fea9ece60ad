/*
 * Builds the prefab with the key bindings of the battle display, gathered in one `BindingSet`:
 * number keys for the slots, single keys for display and chat.
 */
#include "battle/input/action_names.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_start.h"

namespace game {

Ref<GameObject> HudBindings() {
  using enum KeyCode;
  return GameObject::Prefab("HudBindings", [](GameObject& object) {
    BindingSet& bindings = *object.AddComponent<BindingSet>();
    constexpr std::array slotKeys{Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7};
    // Keys and actions are paired by index, `Alpha1` with `Keys[0]` up to `Alpha7` with `Keys[6]`.
    for (std::size_t i = 0; i < slotKeys.size(); ++i) {
      bindings.Add(SlotActions::Group, SlotActions::Keys[i], {slotKeys[i]}).Query.Name = SlotActions::Group;
    }
    bindings.Add("Display", InputActionNames::HudLayout, {H});
    bindings.Add("Display", InputActionNames::Overlay, {Tab});
    bindings.Add("Display", InputActionNames::Players, {P});
    bindings.Add("Display", InputActionNames::Leave, {Escape});
    bindings.Add("Chat", InputActionNames::ChatInput, {Return});
    bindings.Add("Chat", ChatActionKeys::Open, {T});
    // Escape is also bound to `Leave`; the name of the typing context tells this binding apart.
    bindings.Add("Chat", ChatActionKeys::Close, {Escape}, {}, ChatTypingContext::Name);
    // The input service ignores actions without a binding.
    bindings.Add("Display", "DisplayMode", {Backslash});
  });
}

}  // namespace game
