#pragma once

#include "framework/framework.h"

namespace game {

/// What the player's friends see of the game in another program.
class RichPresence {
 public:
  static RichPresence& Instance();
  void Start();
  void RunCallbacks();  // once per frame
  void Shutdown();
  bool Started = false;
};

}  // namespace game
