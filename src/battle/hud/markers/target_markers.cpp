/*
 * Shows markers on the vehicles that the weapon's ray hits. The pool filters the hits and either
 * keeps one view for each accepted vehicle or moves its first view to the first accepted hit. A
 * view projects its world point to the canvas and plays animator states. When it hides, its timer
 * keeps it in place for a second and then clears its key, which frees it for another vehicle. Init
 * has to run before the first update, because it supplies the prefab and the first view.
 */
#include "battle/hud/markers/target_markers.h"

#include <algorithm>

#include "battle/hud/markers/edge_marker.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/world/effects/effect_instance.h"
#include "framework/entity.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"

namespace game {

void DelayedAction::Start(Action during, float seconds, Action after) {
  duringAction = std::move(during);
  afterAction = std::move(after);
  deadline = Time::RealtimeSinceStartup() + seconds;
}

void DelayedAction::Stop() {
  // With a deadline of 0, Tick picks the second action, which is now empty, so nothing runs until
  // the next Start.
  deadline = 0;
  afterAction = nullptr;
}

void DelayedAction::Tick() {
  // A copy, because the action can replace itself.
  const Action action = deadline > Time::RealtimeSinceStartup() ? duringAction : afterAction;
  if (action) action();
}

void TargetMarkerView::Create(const Ref<GameObject>& prefab, const Ref<platform::Transform>& parent) {
  WorldPoint = {};
  Active = true;
  auto instance = Object::Instantiate(prefab, parent);
  instance->SetName("TargetMarker");
  auto rectangle = instance->GetComponent<RectTransform>();
  rectangle->SetAsFirstSibling();
  rectangle->SetLocalScale(Vector3::One);
  rectangle->SetLocalPosition({});
  // The anchors span 12 % of the parent's height, about 130 of 1080 units. The zero offsets below
  // fit the rectangle to them.
  rectangle->SetAnchorMin({rectangle->AnchorMin().X, 0.44f});
  rectangle->SetAnchorMax({rectangle->AnchorMax().X, 0.56f});
  rectangle->SetOffsetMin({});
  rectangle->SetOffsetMax({});
  Timer = instance->GetComponent<DelayedAction>();
  Bind(instance);
}

void TargetMarkerView::Bind(const Ref<GameObject>& instance) {
  Instance = instance;
  Animator = instance->GetComponent<platform::Animator>();
  Transform = instance->GetTransform();
}

void TargetMarkerView::ResetState() {
  State = TargetMarkerState::None;
  Animator->Play(IdleState);
  Active = true;
}

Vector2 TargetMarkerView::ScreenToCanvas(const Vector3& point) const {
  const Vector3 seen = Camera::Main()->WorldToScreenPoint(point);
  // Read in every frame, because the canvas changes with the size of the window.
  const Vector2 canvasSize = Transform->Parent()->GetComponent<RectTransform>()->Rect().Size();
  return ScreenEdge::ScreenToCanvas({seen.X, seen.Y}, canvasSize);
}

void TargetMarkerView::UpdatePosition() {
  const Vector2 point = ScreenToCanvas(WorldPoint);
  Transform->SetLocalPosition({point.X, point.Y, 0});
}

void TargetMarkerView::Show(const TargetHit& hit, TargetMarkerState state) {
  if (!Active) return;
  const Vector3 up = hit.Entity->GetComponentOf<VisualRootComponent>().GameObject->GetTransform()->Up();
  WorldPoint = hit.ObjectPosition + up * 1.1f;
  // Repeated hits must not restart the animation. Hide sets the state to None, so a marker that
  // returns while it is hiding also gets here; without Stop, the timer would still release it.
  if (state != State) {
    Animator->Play(ToText(state));
    State = state;
    Timer->Stop();
  }
  UpdatePosition();
}

void TargetMarkerView::Hide() {
  // Repeated calls must not restart the timer, or the view would not be released while they
  // continue.
  if (!Active || State == TargetMarkerState::None) return;
  Animator->Play(State == TargetMarkerState::Primary ? HidePrimaryState : HideSecondaryState);
  State = TargetMarkerState::None;
  // The timer belongs to the scene object and can outlive the view, so its actions hold a weak
  // pointer. This needs a view that is owned by a shared_ptr, as in AddView.
  const auto call = [self = weak_from_this()](void (TargetMarkerView::*method)()) {
    return [self, method] {
      if (auto view = self.lock()) (*view.*method)();
    };
  };
  Timer->Start(call(&TargetMarkerView::UpdatePosition), 1, call(&TargetMarkerView::Release));
}

void TargetMarkerView::Release() {
  Key = nullptr;
  // Without this, the timer would call Release in every frame and take the key from the next
  // vehicle.
  Timer->Stop();
}

void TargetMarkerView::Clear() {
  Animator->Play(IdleState);
  // From here on, Show and Hide do nothing until ResetState.
  Active = false;
  Release();
}

void TargetMarkerPool::Init(const Ref<GameObject>& prefab, const Ref<Transform>& parent) {
  Prefab = prefab;
  Parent = parent;
  AddView();
}

TargetMarkerView& TargetMarkerPool::AddView() {
  auto view = std::make_shared<TargetMarkerView>();
  view->Create(Prefab, Parent);
  return *Views.emplace_back(std::move(view));
}

bool TargetMarkerPool::IsIncluded(const TargetHit& hit) {
  return hit.Entity && hit.Entity->HasComponentOf<VisualRootComponent>();
}

bool TargetMarkerPool::Accepts(const TargetHit& hit) {
  return IsIncluded(hit) && hit.IsValid && !hit.Entity->HasComponentOf<DestroyedComponent>() &&
         !hit.Entity->HasComponentOf<GhostComponent>() &&
         !VanishingComponent::HasVanished(*hit.Entity);  // a marker would reveal its position
}

OrderedMap<IEntity*, const TargetHit*> TargetMarkerPool::BuildTargets(const Hits& hits) {
  OrderedSet<IEntity*> met;
  OrderedMap<IEntity*, const TargetHit*> targets;
  for (const TargetHit* hit : hits) {
    // Only the first hit on a vehicle counts. If it is not accepted, later hits on that vehicle
    // are skipped too, because met already contains it.
    if (IsIncluded(*hit) && met.Add(EntityKey(*hit)) && Accepts(*hit)) targets.Add(EntityKey(*hit), hit);
  }
  return targets;
}

void TargetMarkerPool::UpdateAll(const Hits& hits) {
  auto targets = BuildTargets(hits);
  for (const auto& view : Views) {
    // A null key is never among the targets, so free views go to Hide. A view that is still hiding
    // has its key and returns to the same vehicle.
    if (const TargetHit* const* hit = targets.Find(view->Key.get())) {
      view->ShowPrimary(**hit);
      targets.Remove(view->Key.get());
    } else {
      view->Hide();
    }
  }
  for (auto [entity, hit] : targets) {
    const auto free = std::ranges::find_if(Views, &IsFree);
    TargetMarkerView& view = free != Views.end() ? **free : AddView();
    // Takes the view out of the free ones before the next vehicle searches for one.
    view.Key = entity->Share();
    view.ShowPrimary(*hit);
  }
}

void TargetMarkerPool::Update(const Hits& hits) {
  if (MultiTarget) return UpdateAll(hits);
  if (Views.empty()) return;
  const auto hit = std::ranges::find_if(hits, [](const TargetHit* candidate) { return Accepts(*candidate); });
  if (hit == hits.end()) return Views.front()->Hide();
  const auto* side = (*hit)->Entity->TryGetComponentOf<TeamGroupComponent>();
  const bool isFriend = CompareGroups && side && side->Key == GroupKey;
  Views.front()->Show(**hit, isFriend ? TargetMarkerState::Secondary : TargetMarkerState::Primary);
}

bool TargetMarkerPool::IsMarked(const Vector3& vehicle) const {
  return std::ranges::any_of(Views, [&](const auto& view) {
    // WorldPoint is 1.1 metres above the hit object's position, so an exact match is not possible.
    // Keys would not help, because Update sets none for a single marker.
    return view->State != TargetMarkerState::None && Vector3::Distance(view->WorldPoint, vehicle) < 3;
  });
}

void TargetMarkerPool::HideAll() {
  for (const auto& view : Views) view->Hide();
}

void TargetMarkerPool::ResetAll() {
  for (const auto& view : Views) view->ResetState();
}

void TargetMarkerPool::ClearAll() {
  for (const auto& view : Views) view->Clear();
}

void TargetMarkerPool::DestroyAll() {
  for (const auto& view : std::exchange(Views, {})) EffectInstances::Release(view->Instance);
}

}  // namespace game
