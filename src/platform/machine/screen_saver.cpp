#include "platform/machine/screen_saver.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>  // its names would hide those of the game in a larger file

namespace platform {

void AllowScreenSaver(SDL_Window* window, bool isAllowed) {
  if (!isAllowed) return SDL_DisableScreenSaver();
  SDL_EnableScreenSaver();

  // Where no desktop keeps a screen saver of its own, the library stops that of the display and never lets it go again.
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
  void* const library = SDL_LoadObject("libXss.so.1");  // stays: the display calls it when it is closed
  if (!library) return;
  const auto suspend = reinterpret_cast<void (*)(Display*, Bool)>(SDL_LoadFunction(library, "XScreenSaverSuspend"));
  if (suspend) suspend(info.info.x11.display, False);
}

}  // namespace platform
