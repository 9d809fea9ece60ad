#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <span>

#include "platform/machine/speaker.h"
#include "platform/sound/clip_recipe.h"
#include "platform/sound/clip_shelf.h"
#include "platform/sound/sound_list.h"
#include "platform/sound/sound_mixer.h"

namespace platform {

/// Lets the game be heard. Its sound is mixed in the speaker's own time, so no frame waits for it.
class SpeakerView {
 public:
  static std::unique_ptr<SpeakerView> Open();  // none without a book of sounds

  void EndFrame();

 private:
  explicit SpeakerView(SoundBook book);
  void Fill(std::span<float> samples);

  SoundBook book;
  SoundMixer mixer;
  ClipShelf clips;  // ends before the mixer, which it fills
  std::mutex mutex;
  std::optional<SoundList> latest;  // that the mixer has not seen yet
  Speaker speaker;                  // ends first: it uses all the others
};

}  // namespace platform
