#pragma once

struct SDL_Window;

namespace platform {

/// Whether the desktop may darken and lock the display while nobody touches anything.
void AllowScreenSaver(SDL_Window* window, bool isAllowed);

}  // namespace platform
