#pragma once

#include <deque>

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Shows an object when less than `Threshold` seconds are left.
struct CountdownWarning : Behaviour {
  float Threshold = 0;  // seconds
  Ref<GameObject> Object;
  FIELDS(Behaviour, Threshold, Object)
};

/// Warnings that appear one after the other towards the end of the battle.
class CountdownWarnings : public Behaviour, public IComponent {
 public:
  std::vector<Ref<CountdownWarning>> Entries;  // in the order in which they appear
  Ref<GameObject> Root;
  FIELDS(Behaviour, Entries, Root)
  bool Active = false;
  std::deque<Ref<CountdownWarning>> Pending;
  float NextThreshold = -1;  // -1 if there are no more warnings

  void Start(float remaining);
  void ShowNext();  // throws InvalidOperationError if there are no more warnings
  bool HasPending() const { return !Pending.empty(); }
  float PeekThreshold() const { return HasPending() ? Pending.front()->Threshold : -1; }
  void Clear();
  void Stop() { Clear(); }
  void OnDisable() override { Clear(); }  // hidden warnings do not reappear
  using Behaviour::Start;
};

struct CountdownWarningEvent : EcsEvent {};
/// Next to the warnings: an object that is created when a warning appears.
struct WarningEffectComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct WarningSeenComponent : Behaviour, IComponent {
  bool Seen = false;
  FIELDS(Behaviour, Seen)
};

}  // namespace game
