#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/extras/state_machine.h"

namespace game {

/// The two canvases of the battle display: one covers the screen, one stands in the world. Each feature adds its part
/// where it is defined: `const bool isPart = HudCanvases::OnScreen(&BuildScores, 40);`. Higher numbers lie in front.
struct HudCanvases {
  using Build = void (*)(GameObject& canvas);

  static bool OnScreen(Build build, int order);
  static bool InWorld(Build build, int order);
  static Ref<GameObject> ScreenPrefab();
  static Ref<GameObject> WorldPrefab();
  /// Destroys an object of the display that is part of an entity: at once the entity can have another one.
  static void Discard(const Component& view);
};

/// On the map: a canvas that lives as long as the map is there.
struct HudCanvasSource : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
  Ref<GameObject> Instance;
};
struct ScreenCanvasSource : HudCanvasSource {};
struct WorldCanvasSource : HudCanvasSource {};

/// To all that was there before the display, as when a player joins a running battle. What shows the arrival of
/// something answers this as well.
struct DisplayReadyEvent : EcsEvent {};

struct HudStateTriple : StateMachineComponent {};
struct HudHiddenState : PlainComponent {};
struct HudOpenState : PlainComponent {};
struct HudReducedState : PlainComponent {};

}  // namespace game
