#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace platform {
class Slider;
}

namespace game {

// To the entity that is bound to a slider.
struct SliderValueEvent : EcsEvent {
  float Value = 0;
  FIELDS(EcsEvent, Value)
};
struct SliderEndEvent : EcsEvent {};  // the slider has reached its maximum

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

}  // namespace game
