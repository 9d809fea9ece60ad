#pragma once

#include "content/pictures/sprite_atlas.h"

namespace game {

/// Provides the sprites of the game's own canvases. Example: `canvas.AddComponent<CanvasScalerBootstrap>()->Registry =
/// GameSprites::Registry();`
struct GameSprites {
  static Ref<SpriteAtlasRegistry> Registry();
};

}  // namespace game
