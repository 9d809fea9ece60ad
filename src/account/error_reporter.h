#pragma once

#include "framework/framework.h"

namespace game {

/// Ends the game's scene after an error that it cannot survive, once per run.
struct ErrorReporter {
  static bool& Shown();
  static void ShowFatal(std::string_view key);  // of the texts that the error scene shows
};

}  // namespace game
