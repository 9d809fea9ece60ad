#pragma once

#include "framework/component.h"

namespace game {

/// The two canvases of the battle display: one covers the screen, one stands in the world. Each feature adds its part
/// where it is defined: `const bool isPart = HudCanvases::OnScreen(&BuildScores);`. What the part's systems need gets
/// an enable-scoped EntityBehaviour. Parts are built once the first battle begins, by order.
struct HudCanvases {
  using Build = void (*)(GameObject& canvas);
  static bool OnScreen(Build build, int order = 500);
  static bool InWorld(Build build, int order = 500);

  static Ref<GameObject> ScreenPrefab();
  static Ref<GameObject> WorldPrefab();
};

}  // namespace game
