#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct LevelProgress;

/// On the entity of the user who is signed in on this machine.
struct CurrentUserComponent : PlainComponent, SharedMarker {};

/// Access to the user who is signed in on this machine.
struct CurrentUser {
  static std::shared_ptr<IEntity> Entity();  // null before the sign-in
  static IEntity& Required();                // throws NullReferenceError before the sign-in
  static void SetEntity(std::shared_ptr<IEntity> entity);
  static LevelProgress Progress();  // the user's level and points
};

}  // namespace game
