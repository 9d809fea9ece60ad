#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/framework.h"
#include "framework/node.h"

namespace game {

struct ClickedAnywhereEvent : EcsEvent {};

/// While `Armed`, waits for a click anywhere on the screen. Then sends a ClickedAnywhereEvent to `Entity` and disables
/// itself.
class ClickAnywhereTrigger : public Behaviour {
 public:
  bool Armed = false;
  FIELDS(Behaviour, Armed)
  std::shared_ptr<IEntity> Entity;

  void Fire();
  void OnClick() { Fire(); }
  void Poll();
  void ClearEntity() { Entity = nullptr; }

  void Update() override { Poll(); }
};

/// Deactivates its object when a mouse button is released anywhere.
class ClickAwayCloser : public Behaviour {
 public:
  bool Pinned = false;
  FIELDS(Behaviour, Pinned)

  void Pin() { Pinned = true; }
  void Unpin() { Pinned = false; }
  void Update() override;
};

}  // namespace game
