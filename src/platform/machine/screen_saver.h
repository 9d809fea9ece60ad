#pragma once

struct SDL_Window;

namespace platform {

/// Sets whether the desktop may darken and lock the display after a time without input.
void AllowScreenSaver(SDL_Window* window, bool isAllowed);

}  // namespace platform
