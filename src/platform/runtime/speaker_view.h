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

/// Plays the game's sound. It is mixed on a thread of its own, so no frame waits for it.
class SpeakerView {
 public:
  static std::unique_ptr<SpeakerView> Open();  // null if there is no sounds.txt

  void EndFrame();

 private:
  explicit SpeakerView(SoundBook book);
  void Fill(std::span<float> samples);

  SoundBook book;
  SoundMixer mixer;
  ClipShelf clips;  // destroyed before the mixer, which it fills
  std::mutex mutex;
  std::optional<SoundList> latest;  // the latest list that the mixer has not read yet
  Speaker speaker;                  // destroyed first: it uses all other members
};

}  // namespace platform
