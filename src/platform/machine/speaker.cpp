#include "platform/machine/speaker.h"

#include <SDL2/SDL.h>

#include <cstdint>

#include "platform/core/debug.h"
#include "platform/machine/workers.h"

namespace platform {

Speaker::~Speaker() {
  if (search.valid()) search.get();
  if (device != 0) SDL_CloseAudioDevice(device);
}

bool Speaker::IsPlaying() const {
  return !search.valid() && device != 0 && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_PLAYING;
}

void Speaker::Update() {
  if (search.valid()) {
    if (search.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    search.get();
    nextSearch = Clock::now() + Pause;
    if (device == 0 && !std::exchange(hasWarned, true))
      Debug::Log("The game has no sound until a sound device is available");
  }
  if (IsPlaying() || Clock::now() < nextSearch) return;
  search = Workers::Begin([this] { Search(); });  // in another thread, because the search can take long
}

/// Opens a sound device. Restarts the audio system first, because SDL does not find a restarted sound server otherwise.
void Speaker::Search() {
  const ScopeExit forget(&SDL_TLSCleanup);  // frees what SDL keeps for this thread
  if (const unsigned lost = std::exchange(device, 0)) SDL_CloseAudioDevice(lost);
  if (SDL_WasInit(SDL_INIT_AUDIO) != 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  if (SDL_GetNumAudioDevices(0) == 0) return;  // without a device, opening one would print an error each time
  SDL_AudioSpec wanted{};
  wanted.freq = Rate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;
  wanted.userdata = this;
  wanted.callback = [](void* self, std::uint8_t* bytes, int count) {
    static_cast<Speaker*>(self)->fill(
        {reinterpret_cast<float*>(bytes), static_cast<std::size_t>(count) / sizeof(float)});
  };
  device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device != 0) SDL_PauseAudioDevice(device, 0);
}

}  // namespace platform
