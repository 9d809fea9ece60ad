#pragma once

struct SDL_Window;

namespace platform {

/// Allows or prevents that the desktop darkens and locks the display after a time without input.
void AllowScreenSaver(SDL_Window* window, bool isAllowed);

}  // namespace platform
