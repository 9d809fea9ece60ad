#pragma once

#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/hits/target_hit.h"
#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/ui/rect_transform.h"

namespace game {

class IEntity;

/// Runs one action in every frame until a moment in real time, and another action in every frame after that.
class DelayedAction : public Behaviour {
 public:
  using Action = std::function<void()>;
  FIELDS(Behaviour)
  void Start(Action during, float seconds, Action after);
  using Behaviour::Start;
  void Stop();
  void Tick();
  void Update() override { Tick(); }

 private:
  Action duringAction, afterAction;
  float deadline = 0;
};

enum class TargetMarkerState : std::int32_t { None, Primary, Secondary };
NAMES(TargetMarkerState, None, Primary, Secondary)  // also the names of the states of the marker's animator

/// The marker on one vehicle that the weapon would hit.
class TargetMarkerView : public std::enable_shared_from_this<TargetMarkerView> {
 public:
  // Further states of the marker's animator.
  static constexpr std::string_view IdleState = "Idle", HidePrimaryState = "HidePrimary",
                                    HideSecondaryState = "HideSecondary";

  std::shared_ptr<IEntity> Key;  // the marked vehicle; null while the marker is not used
  Vector3 WorldPoint;
  Ref<GameObject> Instance;
  Ref<platform::Animator> Animator;
  Ref<platform::Transform> Transform;
  TargetMarkerState State = TargetMarkerState::None;
  bool Active = true;
  Ref<DelayedAction> Timer;

  void Create(const Ref<GameObject>& prefab, const Ref<platform::Transform>& parent);
  void Bind(const Ref<GameObject>& instance);
  void ResetState();
  Vector2 ScreenToCanvas(const Vector3& point) const;
  void UpdatePosition();
  void ShowPrimary(const TargetHit& hit) { Show(hit, TargetMarkerState::Primary); }
  void ShowSecondary(const TargetHit& hit) { Show(hit, TargetMarkerState::Secondary); }
  void Show(const TargetHit& hit, TargetMarkerState state);
  void Clear();
  void Release();
  void Hide();
};

/// The markers on all vehicles that the weapon would hit, or only on the first of them.
class TargetMarkerPool : public PlainComponent {
 public:
  using Hits = std::vector<TargetHit*>;  // hits of the ray that `TargetSelection` has chosen
  Ref<GameObject> Prefab;
  Ref<Transform> Parent;
  std::vector<std::shared_ptr<TargetMarkerView>> Views;  // in the order of their creation
  bool MultiTarget = false;
  bool CompareGroups = false;  // if true, markers on friends have the secondary state
  std::int64_t GroupKey = 0;   // key of the player's side

  void Init(const Ref<GameObject>& prefab, const Ref<Transform>& parent);
  static OrderedMap<IEntity*, const TargetHit*> BuildTargets(const Hits& hits);
  static bool Accepts(const TargetHit& hit);
  void UpdateAll(const Hits& hits);
  void Update(const Hits& hits);
  bool IsMarked(const Vector3& vehicle) const;  // finds the vehicle by its position
  void HideAll();
  void ResetAll();
  void ClearAll();
  void DestroyAll();

  static bool IsIncluded(const TargetHit& hit);
  static IEntity* EntityKey(const TargetHit& hit) { return hit.Entity.get(); }
  static bool IsFree(const std::shared_ptr<TargetMarkerView>& view) { return !view->Key; }

 private:
  TargetMarkerView& AddView();
};

/// On a vehicle: the object whose upward direction its marker uses.
struct VisualRootComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};

}  // namespace game
