/*
 * Collects canvas work and carries it out in the canvas step of the frame. Canvases, scroll views
 * and clippers stay listed until they are removed, while dirty layouts and graphics leave their
 * lists when their turn comes. The order matters: canvases are placed, scroll views move, layouts
 * settle, clippers run and graphics rebuild, so that each step sees the results of the earlier
 * ones. Drawing numbers come last, and only if the order was reported as changed.
 */
#include "platform/ui/canvas_update.h"

#include <algorithm>

#include "platform/core/containers.h"
#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"
#include "platform/ui/canvas.h"
#include "platform/ui/clipper.h"
#include "platform/ui/frame_steps.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"

namespace platform {
namespace {

struct Waiting {
  std::vector<Ref<Canvas>> Canvases;  // enabled canvases, in the order in which they were enabled
  std::vector<Ref<ScrollRect>> ScrollViews;
  std::vector<Ref<IClipper>> Clippers;
  OrderedSet<Ref<RectTransform>> Layouts;
  std::vector<Ref<Graphic>> Graphics;
  bool IsOrderStale = false;
};
PerRun<Waiting> waiting;

}  // namespace

void CanvasUpdate::Add(Canvas& canvas) {
  waiting->Canvases.push_back(canvas);
  OrderChanged();
}
void CanvasUpdate::Remove(Canvas& canvas) { std::erase(waiting->Canvases, Ref<Canvas>(canvas)); }
void CanvasUpdate::Add(ScrollRect& view) { waiting->ScrollViews.push_back(view); }
void CanvasUpdate::Remove(ScrollRect& view) { std::erase(waiting->ScrollViews, Ref<ScrollRect>(view)); }
void CanvasUpdate::AddDirty(Graphic& graphic) { waiting->Graphics.push_back(graphic); }
void CanvasUpdate::AddDirty(const Ref<RectTransform>& layoutRoot) { waiting->Layouts.Add(layoutRoot); }
void CanvasUpdate::OrderChanged() { waiting->IsOrderStale = true; }

void ClipperRegistry::Register(const Ref<IClipper>& clipper) {
  // Removing it first keeps a clipper from being listed, and so applied, twice.
  Unregister(clipper);
  waiting->Clippers.push_back(clipper);
}
void ClipperRegistry::Unregister(const Ref<IClipper>& clipper) { std::erase(waiting->Clippers, clipper); }

void CanvasUpdate::PlaceCanvases() {
  // Iterates over a copy, so the loop stays valid if placing a canvas enables or disables another
  // one.
  for (auto& canvas : std::vector(waiting->Canvases)) {
    if (canvas) Guarded(canvas, [&] { canvas->Place(); });
  }
}

void CanvasUpdate::MoveScrollViews() {
  for (auto& view : std::vector(waiting->ScrollViews)) {
    if (view && view->IsActiveAndEnabled()) Guarded(view, [&] { view->Move(Time::UnscaledDeltaTime()); });
  }
}

void CanvasUpdate::Run() {
  constexpr int mostRounds = 8;  // a layout that still changes then continues in the next frame
  for (int round = 0; round < mostRounds && !waiting->Layouts.empty(); ++round) {
    // Takes the whole set out first, so a root that becomes dirty during a rebuild lands in the
    // new set and waits for the next round.
    for (auto& root : std::exchange(waiting->Layouts, {})) {
      if (root) LayoutRebuilder::ForceRebuildLayoutImmediate(root);
    }
  }
  for (auto& clipper : std::vector(waiting->Clippers)) {
    if (clipper) Guarded({}, [&] { clipper->ApplyClip(); });
  }
  // Graphics that become dirty during a rebuild join a fresh list, which the next run handles.
  for (auto& graphic : std::exchange(waiting->Graphics, {})) {
    if (graphic) Guarded(graphic, [&] { graphic->Rebuild(); });
  }
  if (std::exchange(waiting->IsOrderStale, false)) NumberGraphics();
}

// Canvases with a camera are drawn first, behind the others. Otherwise, the canvas that was enabled later is in front.
std::vector<Ref<Canvas>> Canvas::Roots() {
  std::vector<Ref<Canvas>> roots;
  std::copy_if(waiting->Canvases.begin(), waiting->Canvases.end(), std::back_inserter(roots),
               [](const Ref<Canvas>& canvas) { return canvas->IsRootCanvas(); });
  // A stable partition keeps the enabling order within both groups: A, B with a camera, and C
  // become B, A, C.
  std::stable_partition(roots.begin(), roots.end(),
                        [](const Ref<Canvas>& canvas) { return canvas->EventCamera() != nullptr; });
  return roots;
}

// Numbers the graphics in drawing order. A parent is drawn before its children.
void CanvasUpdate::NumberGraphics() {
  int next = 0;
  // Walks depth first: a graphic on the root gets 0, one on its first child 1, one on that child's
  // child 2, and one on the second child 3.
  auto number = [&next](const auto& self, const GameObject& object) -> void {
    // Returning here also skips the children, so graphics below an inactive object or a disabled
    // canvas keep their former numbers.
    if (!object.ActiveSelf()) return;
    auto canvas = object.GetComponent<Canvas>();
    if (canvas && !canvas->Enabled()) return;
    for (Component* component : object.Components()) {
      if (!component->Class().Is(ClassOf<Graphic>())) continue;
      auto& graphic = static_cast<Graphic&>(*component);
      if (graphic.isRegistered) graphic.depth = next++;
    }
    Ref<Transform> transform = object.GetTransform();
    for (int i = 0; i < transform->ChildCount(); ++i) self(self, *transform->GetChild(i)->GetGameObject());
  };
  for (auto& root : Canvas::Roots()) number(number, *root->GetGameObject());
}

void UiFrame::UpdateCanvases() {
  CanvasUpdate::PlaceCanvases();
  CanvasUpdate::MoveScrollViews();
  CanvasUpdate::Run();
}

}  // namespace platform
