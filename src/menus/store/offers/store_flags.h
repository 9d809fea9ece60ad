#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// To the server, on the user: the player has entered or left the store.
struct StateOnEvent : EcsEvent, SharedMarker {};
struct StateOffEvent : EcsEvent, SharedMarker {};

/// On the screen of the store.
struct OpenStore : Behaviour, IComponent {};

/// Reports each change of a state to the server once.
struct StoreStateRecord {
  bool Applied = false, Wanted = false;
  GameTime StartTime;

  void Apply(IEntity& entity);
  void MarkApplied() { Applied = true; }
  std::int64_t ElapsedSeconds() const { return TruncToInt64(GameTime::Now() - StartTime); }
};

}  // namespace game
