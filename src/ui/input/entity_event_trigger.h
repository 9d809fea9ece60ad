#pragma once

#include "framework/scene/entity_behaviour.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/answer_wait.h"

namespace game {

/// Sends an event to its entity when a button asks for it: `button->OnClick.Wire(trigger,
/// &EntityEventTrigger<E>::Send)`. Without an entity of its own it takes that of the nearest object above. If the event
/// makes the game ask the server for something, the button is disabled until the answer: see AnswerWait.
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
  /// To the entity of the component's own object, if that has one.
  template <class E>
  static void SendToBoundEntity(const Component& component) {
    if (auto holder = component.GetComponent<EntityBehaviour>())
      EngineAccess::SendEventToBoundEntity<E>(holder->Entity);
  }

  /// For prefabs: a button whose click sends the event to the entity of its panel.
  template <class E>
  static Ref<Button> AddButton(GameObject& parent, std::string_view name, std::string_view key = {}) {
    const Ref<Button> button = Ui::AddButton(parent, name, key);
    button->OnClick.Wire(button->GetGameObject()->AddComponent<EntityEventTrigger<E>>(), &EntityEventTrigger<E>::Send);
    return button;
  }
};

}  // namespace game
