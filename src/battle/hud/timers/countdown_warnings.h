#pragma once

#include <deque>

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Appears when less time than this is left.
struct CountdownWarning : Behaviour {
  float Threshold = 0;  // seconds
  Ref<GameObject> Object;
  FIELDS(Behaviour, Threshold, Object)
};

/// Warnings that appear one after the other towards the end of the battle.
class CountdownWarnings : public Behaviour, public IComponent {
 public:
  std::vector<Ref<CountdownWarning>> Entries;  // the earliest one first
  Ref<GameObject> Root;
  FIELDS(Behaviour, Entries, Root)
  bool Active = false;
  std::deque<Ref<CountdownWarning>> Pending;
  float NextThreshold = -1;  // -1: none is left

  void Start(float remaining);
  void ShowNext();  // InvalidOperationError when none is left
  bool HasPending() const { return !Pending.empty(); }
  float PeekThreshold() const { return HasPending() ? Pending.front()->Threshold : -1; }
  void Clear();
  void Stop() { Clear(); }
  void OnDisable() override { Clear(); }  // what was hidden does not come again
  using Behaviour::Start;
};

struct CountdownWarningEvent : EcsEvent {};
/// Beside the warnings: an object that is made when one appears.
struct WarningEffectComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct WarningSeenComponent : Behaviour, IComponent {
  bool Seen = false;
  FIELDS(Behaviour, Seen)
};

}  // namespace game
