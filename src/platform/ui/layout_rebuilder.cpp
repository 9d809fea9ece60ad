/*
 * Decides which tree needs a new layout and runs the passes over it. A change is first traced up
 * to the topmost affected group, which is queued for the canvas update. A rebuild collects the
 * elements and controllers of the tree once and then calls them pass by pass. In between,
 * controllers ask GetSizes for the combined sizes of an object. A counter tells other components
 * that a rebuild is in progress.
 */
#include "platform/ui/layout_rebuilder.h"

#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/interface_of.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/rect_transform.h"

namespace platform {

namespace {

/// Finds the largest value with the highest priority. Negative values are ignored.
struct Best {
  float Value = 0;
  int Priority = std::numeric_limits<int>::min();
  // If 50 is offered with priority 0, then 30 with priority 1 and then -1 with priority 2, the
  // result is 30: the higher priority replaces the larger value, and the negative one changes
  // nothing.
  void Offer(float value, int priority) {
    if (value < 0 || priority < Priority || (priority == Priority && value <= Value)) return;
    Value = value;
    Priority = priority;
  }
};

}  // namespace

LayoutSizes LayoutUtility::GetSizes(const Ref<RectTransform>& rect, int axis) {
  if (!rect) return {};
  Best min, preferred, flexible;
  for (Component* component : rect->GetGameObject()->Components()) {
    auto* element = InterfaceOf<ILayoutElement>(*component);
    if (!element || !IsOn(*component)) continue;
    int priority = element->LayoutPriority();
    min.Offer(axis == 0 ? element->MinWidth() : element->MinHeight(), priority);
    preferred.Offer(axis == 0 ? element->PreferredWidth() : element->PreferredHeight(), priority);
    flexible.Offer(axis == 0 ? element->FlexibleWidth() : element->FlexibleHeight(), priority);
  }
  // The minimum and the preferred size can come from different components, so a minimum of 80 with
  // a preferred size of 50 is returned as 80 for both.
  return {min.Value, std::max(min.Value, preferred.Value), flexible.Value};
}

bool LayoutRebuilder::IsGroup(const RectTransform& rect) {
  for (Component* component : rect.GetGameObject()->Components()) {
    if (InterfaceOf<ILayoutGroup>(*component) && IsOn(*component)) return true;
  }
  return false;
}

void LayoutRebuilder::MarkLayoutForRebuild(const Ref<RectTransform>& rect) {
  if (!rect) return;
  Ref<RectTransform> root = rect;
  // The size of a group depends on its children, so a change can pass through an unbroken chain of
  // groups. The first parent that is not a group ends the chain, even if there are more groups
  // above it.
  for (Ref<Transform> above = rect->Parent(); above && above->Class().Is(ClassOf<RectTransform>());
       above = above->Parent()) {
    auto& group = static_cast<RectTransform&>(*above);
    if (!IsGroup(group)) break;
    root = group;
  }
  if (root == rect) {  // no parent places `rect`, so skip the update if `rect` places nothing, either
    auto& components = rect->GetGameObject()->Components();
    if (std::none_of(components.begin(), components.end(), [](Component* component) {
          return InterfaceOf<ILayoutController>(*component) && IsOn(*component);
        }))
      return;
  }
  CanvasUpdate::AddDirty(root);
}

namespace {

/// Collects the parts of a tree that take part in its layout. Each part is checked again before it is called, because
/// an earlier call can change the tree.
class LayoutPlan {
 public:
  // The parts are collected once, so objects that are added during the run are not called in it.
  explicit LayoutPlan(const GameObject& root) { Collect(root); }

  // The order matters: widths are final before heights are calculated, as the height of a wrapped
  // text depends on its width.
  void Run() {
    for (auto& part : elements) Call(part, &ILayoutElement::CalculateLayoutInputHorizontal);
    for (auto& part : controllers) Call(part, &ILayoutController::SetLayoutHorizontal);
    for (auto& part : elements) Call(part, &ILayoutElement::CalculateLayoutInputVertical);
    for (auto& part : controllers) Call(part, &ILayoutController::SetLayoutVertical);
  }

 private:
  template <class Interface>
  struct Part {
    // The other two fields are raw pointers to the same component, so they may be used only after
    // this reference has been tested.
    Ref<Component> Owner;
    Behaviour* Switch;  // null if the owner cannot be disabled
    Interface* Says;
  };

  void Collect(const GameObject& object) {
    // An inactive object also leaves out everything below it.
    if (!object.ActiveSelf()) return;
    auto& components = object.Components();
    // Within one object, a self controller comes before the group, so the group divides the size
    // that was just fitted.
    Add<ILayoutSelfController>(components, controllers);  // first the object itself, then its children
    Add<ILayoutGroup>(components, controllers);
    Ref<Transform> transform = object.GetTransform();
    for (int i = 0; i < transform->ChildCount(); ++i) Collect(*transform->GetChild(i)->GetGameObject());
    // Adding the elements after the recursion lets a parent add up sizes that its children have
    // already calculated.
    Add<ILayoutElement>(components, elements);
  }

  template <class Interface, class Base>
  static void Add(const std::vector<Component*>& components, std::vector<Part<Base>>& parts) {
    for (Component* component : components) {
      if (auto* found = InterfaceOf<Interface>(*component)) {
        parts.push_back({component, InterfaceOf<Behaviour>(*component), found});
      }
    }
  }

  template <class Interface>
  static void Call(const Part<Interface>& part, void (Interface::*method)()) {
    if (part.Owner && (!part.Switch || part.Switch->IsActiveAndEnabled()))
      Guarded(part.Owner, [&] { (part.Says->*method)(); });
  }

  std::vector<Part<ILayoutElement>> elements;        // children before their parents
  std::vector<Part<ILayoutController>> controllers;  // parents before their children
};

// This is a counter and not a flag, so the end of a nested rebuild does not end the outer one.
PerRun<int> running;

}  // namespace

bool LayoutRebuilder::IsRunning() { return running > 0; }

// Starts at `rect` itself and does not look for groups above it. The reference must not be null.
// The counter goes down again even if an exception leaves the function.
void LayoutRebuilder::ForceRebuildLayoutImmediate(const Ref<RectTransform>& rect) {
  ++*running;
  ScopeExit leave([] { --*running; });
  LayoutPlan(*rect->GetGameObject()).Run();
}

}  // namespace platform
