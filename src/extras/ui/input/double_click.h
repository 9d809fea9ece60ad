#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/core/engine_event.h"
#include "platform/ui/event_handlers.h"

namespace game {

struct DoubleClickEvent : EcsEvent {};

/// Distinguishes single and double clicks. A single click is reported only when no second one follows.
class ClickOrDoubleClick : public Behaviour, public IPointerClickHandler {
 public:
  float DoubleClickWindow = 0.2f;  // real seconds
  EngineEvent<> OnSingleClick;
  FIELDS(Behaviour, DoubleClickWindow, OnSingleClick)
  std::shared_ptr<IEntity> Target;  // receives double clicks

  void OnPointerClick(PointerEventData* data) override;
  void Update() override;

 private:
  std::optional<float> lastClickTime;
};

}  // namespace game
