/*
 * Passes the sounds of the game to the speaker. EndFrame stores the latest list of heard sounds,
 * and Fill takes it when the speaker wants samples, then mixes. The mutex guards this handover
 * alone, so neither side waits while the other collects or mixes.
 */
#include "platform/runtime/speaker_view.h"

#include "platform/core/debug.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"

namespace platform {

static_assert(SoundMixer::Rate == Speaker::Rate);

std::unique_ptr<SpeakerView> SpeakerView::Open() {
  try {
    const std::string text = File::ReadAllText(Application::StreamingAssetsPath() / "sounds.txt");
    return std::unique_ptr<SpeakerView>(new SpeakerView(SoundBook::Read(text)));
  } catch (const Error& error) {
    Debug::LogWarning("The game is silent: " + error.Message());  // the game continues without sound
    return nullptr;
  }
}

SpeakerView::SpeakerView(SoundBook sounds)
    : book(std::move(sounds)),
      mixer([this](const std::string& name) { clips.Want(name); }),
      clips(book, [this](const std::string& name, const ClipSamples& clip) { mixer.Add(name, clip); }),
      speaker([this](std::span<float> samples) { Fill(samples); }) {}

void SpeakerView::EndFrame() {
  speaker.Update();
  SoundList list = HeardSounds(book);
  const std::lock_guard lock(mutex);
  latest = std::move(list);
}

void SpeakerView::Fill(std::span<float> samples) {
  std::optional<SoundList> list;
  {
    const std::lock_guard lock(mutex);
    // Leaves `latest` empty. Without a newer list, the mixer continues with what it last followed.
    std::swap(list, latest);
  }
  if (list) mixer.Follow(*list);
  mixer.Mix(samples);
}

}  // namespace platform
