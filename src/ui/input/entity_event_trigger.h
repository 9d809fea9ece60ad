#pragma once

#include "framework/scene/entity_behaviour.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/input/answer_wait.h"

namespace game {

/// Sends an event of the class E when a button calls `Send`. To connect the button, use
/// `button->OnClick.Wire(trigger, &EntityEventTrigger<E>::Send)`. The event goes to `Entity`, or else to the nearest
/// entity above. If the game then sends a request to the server, the button is disabled until the answer: see
/// AnswerWait.
template <class E>
class EntityEventTrigger : public Behaviour {
 public:
  FIELDS(Behaviour)

  std::shared_ptr<IEntity> Entity;

  void Send() {
    auto target = Entity;
    if (auto holder = GetComponentInParent<EntityBehaviour>(); !target && holder) target = holder->Entity;
    const auto send = [&] { EngineAccess::SendEventToBoundEntity<E>(target); };
    GetComponent<Button>() ? AnswerWait::During(*this, send) : send();
  }
};

struct EntityEvents {
  /// Sends an event of the class E to the entity on the component's own object. Does nothing if there is no entity.
  template <class E>
  static void SendToBoundEntity(const Component& component) {
    if (auto holder = component.GetComponent<EntityBehaviour>())
      EngineAccess::SendEventToBoundEntity<E>(holder->Entity);
  }

  /// Adds a button that sends an event of the class E to the entity of its panel. For prefabs.
  template <class E>
  static Ref<Button> AddButton(GameObject& parent, std::string_view name, std::string_view key = {}) {
    const Ref<Button> button = Ui::AddButton(parent, name, key);
    button->OnClick.Wire(button->GetGameObject()->AddComponent<EntityEventTrigger<E>>(), &EntityEventTrigger<E>::Send);
    return button;
  }
};

}  // namespace game
