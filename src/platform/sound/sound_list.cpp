#include "platform/sound/sound_list.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "platform/audio/audio_settings.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/sound_filter.h"
#include "platform/core/per_run.h"
#include "platform/core/transform.h"
#include "platform/graphics/camera.h"
#include "platform/sound/clip_recipe.h"

namespace platform {
namespace {

float Amplitude(float decibels) { return std::pow(10.0f, decibels / 20); }

/// The volume of a group, and the filter of its mixer's snapshot.
struct GroupSound {
  float Gain = 1, HighestTone = 24000;

  GroupSound(const AudioMixerGroup& group, const SoundBook& book) {
    if (!group.AudioMixer) return;
    float decibels = group.AudioMixer->GetFloat(group.VolumeParameter), octaves = 0;
    for (const auto& [name, weight] : group.AudioMixer->SnapshotWeights()) {
      auto found = book.Snapshots.find(name);
      if (found == book.Snapshots.end()) continue;
      decibels += weight * found->second.Decibels;
      octaves += weight * std::log2(HighestTone / found->second.HighestTone);
    }
    constexpr float silence = -79.9f;  // decibels of a volume that is switched off
    Gain = decibels > silence ? Amplitude(decibels) : 0;
    HighestTone *= std::exp2(-octaves);
  }
};

/// Caches the volume of each group, because many sources share it.
class GroupSounds {
 public:
  explicit GroupSounds(const SoundBook& book) : book(book) {}
  const GroupSound& Of(const AudioMixerGroup& group) { return known.try_emplace(&group, group, book).first->second; }

 private:
  const SoundBook& book;
  std::map<const AudioMixerGroup*, GroupSound> known;
};

/// Sets direction and volume. Doubling the distance halves the volume.
void Place(HeardSound& sound, const Vector3& place) {
  const float distance = place.Magnitude();
  sound.Gain *= SoundList::FullDistance / std::clamp(distance, SoundList::FullDistance, SoundList::FurthestDistance);
  // Closer sounds gradually lose their direction.
  constexpr float near = 3;
  sound.Direction = place / std::max(distance, near);
}

/// Returns the echo of the enabled reverb filter.
HeardEcho EchoNow() {
  constexpr float percent = 0.01f;
  for (const Ref<AudioReverbFilter>& filter : Object::FindObjectsOfType<AudioReverbFilter>()) {
    if (!filter->Enabled()) continue;
    const auto gain = [](float hundredths) { return Amplitude(hundredths * percent); };
    return {.Gain = gain(filter->Room),
            .Walls = {.HighGain = gain(filter->RoomHF),
                      .DecaySeconds = filter->DecayTime,
                      .HighDecay = filter->DecayHFRatio,
                      .EarlyGain = gain(filter->ReflectionsLevel),
                      .EarlyDelay = filter->ReflectionsDelay,
                      .LateGain = gain(filter->ReverbLevel),
                      .LateDelay = filter->ReverbDelay,
                      .Diffusion = filter->Diffusion * percent,
                      .Density = filter->Density * percent}};
  }
  return {};
}

bool IsHeard(const HeardSound& sound) { return sound.Gain >= SoundList::Softest || sound.Delay > 0; }

}  // namespace

SoundList HeardSounds(const SoundBook& book) {
  if (AudioListener::Muted) return {};
  SoundList list{.Echo = EchoNow()};
  GroupSounds groups(book);
  // Without a camera, the last place is used, so that the sounds of a battle fade out where they were.
  static PerRun<Matrix4x4> lastPlace{Matrix4x4::Identity};
  if (const Ref<Camera> camera = Camera::Main()) lastPlace = camera->WorldToCameraMatrix();
  const Matrix4x4& toCamera = *lastPlace;
  // A battle has hundreds of sources, and most of them are silent.
  for (const PlayingSource& playing : PlayingSources()) {
    const AudioSource& source = *playing.Source;
    HeardSound sound{.Source = source.GetInstanceID(),
                     .Start = playing.Start,
                     .Time = source.Time(),
                     .Delay = std::max(playing.Delay, 0.0),
                     .Loops = source.Loop,
                     .Gain = SoundList::FirstVolume * source.Volume() * playing.FilterGain,
                     .Pitch = source.Pitch};
    if (!source.Clip || !(source.Pitch > 0) || !IsHeard(sound)) continue;
    if (const Ref<AudioMixerGroup>& group = source.OutputAudioMixerGroup) {
      const GroupSound& common = groups.Of(*group);
      sound.Gain *= common.Gain;
      sound.HighestTone = common.HighestTone;
      if (group->IsPlaced) Place(sound, toCamera.MultiplyPoint3x4(source.GetTransform()->Position()));
      if (!IsHeard(sound)) continue;
    }
    sound.Clip = source.Clip->Name();
    list.Sounds.push_back(std::move(sound));
  }
  const auto most =
      static_cast<std::size_t>(std::clamp(AudioSettings::GetConfiguration().NumRealVoices, 0, SoundList::MostSounds));
  if (list.Sounds.size() > most) {
    std::ranges::nth_element(list.Sounds, list.Sounds.begin() + static_cast<std::ptrdiff_t>(most), std::greater(),
                             &HeardSound::Gain);
    list.Sounds.resize(most);
  }
  return list;
}

}  // namespace platform
