#include "battle/input/action_names.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_start.h"

namespace game {

Ref<GameObject> HudBindings() {
  using enum KeyCode;
  return GameObject::Prefab("HudBindings", [](GameObject& object) {
    auto& bindings = object.AddComponent<BindingSet>()->Bindings;
    auto add = [&](std::string_view group, std::string_view query, std::string_view action, KeyCode key) {
      bindings.push_back(
          {.Query = {std::string(query)}, .Action = {std::string(group), std::string(action)}, .Keys = {key}});
    };
    constexpr std::array slotKeys{Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7};
    for (std::size_t i = 0; i < slotKeys.size(); ++i) {
      add(SlotActions::Group, SlotActions::Group, SlotActions::Keys[i], slotKeys[i]);
    }
    add("Display", InputActionNames::HudLayout, InputActionNames::HudLayout, H);
    add("Display", InputActionNames::Overlay, InputActionNames::Overlay, Tab);
    add("Display", InputActionNames::Leave, InputActionNames::Leave, Escape);
    add("Chat", InputActionNames::ChatInput, InputActionNames::ChatInput, Return);
    add("Chat", ChatActionKeys::Open, ChatActionKeys::Open, T);
    add("Chat", ChatActionKeys::Close, ChatActionKeys::Close, Escape);
    bindings.back().Query.Context = ChatTypingContext::Name;
    add("Display", "DisplayMode", "DisplayMode", Backslash);  // the service knows only keys that have a binding
  });
}

}  // namespace game
