#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct LevelProgress;

/// On the entity of the person who is signed in at this machine.
struct CurrentUserComponent : PlainComponent, SharedMarker {};

/// The person who is signed in at this machine.
struct CurrentUser {
  static std::shared_ptr<IEntity> Entity();  // none before the sign-in
  static IEntity& Required();                // NullReferenceError before it
  static void SetEntity(std::shared_ptr<IEntity> entity);
  static LevelProgress Progress();  // how far the person has come
};

}  // namespace game
