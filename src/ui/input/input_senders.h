#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Slider;
}

namespace game {

// To the entity that a slider was bound to.
struct SliderValueEvent : EcsEvent {
  float Value = 0;
  FIELDS(EcsEvent, Value)
};
struct SliderEndEvent : EcsEvent {};  // it stands at its end

/// The player has clicked an entry of a list with the right button.
struct EntryMenuEvent : EcsEvent {};
/// Tells the entity of its object of clicks with the right button.
class RightClickEventSender : public Behaviour, public IPointerClickHandler {
 public:
  FIELDS(Behaviour)
  void OnPointerClick(PointerEventData* data) override;
};

class SliderEventBinder : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Bind(IEntity& target);
  void Unbind();
  float Value() const;
  void SetValue(float value);

 private:
  void Send(float value);
  Ref<Slider> slider;
  std::shared_ptr<IEntity> target;
};

/// To a view: its parent is to be drawn above its siblings.
struct BringToFrontEvent : EcsEvent {};
class FrontView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

/// Tells rows of two kinds apart: 0 or 1, and -1 for odd ids below 0.
inline int EntityParity(const IEntity& entity) { return static_cast<int>(entity.Id() % 2); }

}  // namespace game
