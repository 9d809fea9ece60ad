#include "platform/machine/screen_saver.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>  // included only in this small file, because its names clash with names of the game

namespace platform {

void AllowScreenSaver(SDL_Window* window, bool isAllowed) {
  if (!isAllowed) return SDL_DisableScreenSaver();
  SDL_EnableScreenSaver();

  // If the desktop has no screen saver, SDL suspends that of the display and never resumes it. So resume it here.
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
  // Never unloaded: the display calls this library when it is closed.
  void* const library = SDL_LoadObject("libXss.so.1");
  if (!library) return;
  const auto suspend = reinterpret_cast<void (*)(Display*, Bool)>(SDL_LoadFunction(library, "XScreenSaverSuspend"));
  if (suspend) suspend(info.info.x11.display, False);
}

}  // namespace platform
