#pragma once

#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "framework/handlers/handler_method.h"

namespace game {

/// The two canvases of the battle display: one covers the screen, the other is in the world. Each feature adds its part
/// where it is defined: `const bool isPart = HudCanvases::OnScreen(&BuildScores, 40);`. Parts with higher numbers are
/// in front.
struct HudCanvases {
  using Build = void (*)(GameObject& canvas);

  static bool OnScreen(Build build, int order);
  static bool InWorld(Build build, int order);
  static Ref<GameObject> ScreenPrefab();
  static Ref<GameObject> WorldPrefab();
  /// Destroys a part of the battle display. Detaches it from its entity at once, so that the entity can get a new part
  /// in the same frame.
  static void Discard(const Component& view);
};

/// On the map: a canvas that exists as long as the map.
struct HudCanvasSource : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
  Ref<GameObject> Instance;
};
struct ScreenCanvasSource : HudCanvasSource {};
struct WorldCanvasSource : HudCanvasSource {};

/// To all entities that existed before the battle display, for example when a player joins a running battle.
struct DisplayReadyEvent : EcsEvent {};

/// Registers a handler for new entities and for those that existed before the display:
/// `OnArrival<&X::Show>(*this);`
template <auto Method, class S, class... P>
void PublishArrival(EcsSystem& system, void (S::*)(EcsEvent&, P...), bool late) {
  void (S::* const whenAdded)(ComponentAddedEvent&, P...) = nullptr;
  void (S::* const withDisplay)(DisplayReadyEvent&, P...) = nullptr;
  PublishHandler<Method>(system, whenAdded, late, {});
  PublishHandler<Method>(system, withDisplay, late, {});
}
template <auto Method>
void OnArrival(EcsSystem& system) {
  PublishArrival<Method>(system, Method, false);
}
template <auto Method>
void OnArrivalLate(EcsSystem& system) {
  PublishArrival<Method>(system, Method, true);
}

struct HudStateTriple : StateMachineComponent {};
struct HudHiddenState : PlainComponent {};
struct HudOpenState : PlainComponent {};
struct HudReducedState : PlainComponent {};

}  // namespace game
