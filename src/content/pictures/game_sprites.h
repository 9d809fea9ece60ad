#pragma once

#include "content/pictures/sprite_atlas.h"

namespace game {

/// The sprites of the game's own canvases:
/// `canvas.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();`
struct GameSprites {
  static Ref<SpriteAtlasRegistry> Registry();
};

}  // namespace game
