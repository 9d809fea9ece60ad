#include "platform/sound/sound_mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "platform/core/errors.h"
#include "platform/sound/clip_maker.h"

namespace platform {
namespace {

/// Makes a mixer's OpenAL context current for this thread. A process can have several mixers on different threads.
class Entered {
 public:
  explicit Entered(ALCcontext* context) { alcSetThreadContext(context); }
  ~Entered() { alcSetThreadContext(nullptr); }
  Entered(const Entered&) = delete;
};

}  // namespace

/// Opens a device without output. The environment variable stops OpenAL from searching for speakers and sound servers.
static ALCdevice* OpenWithoutSpeaker() {
  setenv("ALSOFT_DRIVERS", "null", 1);
  return alcLoopbackOpenDeviceSOFT(nullptr);
}

SoundMixer::SoundMixer(ClipRequest want) : want(std::move(want)), device(OpenWithoutSpeaker()) {
  // Floats, with a limiter: samples above 1 would crackle.
  const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                               ALC_STEREO_SOFT,
                               ALC_FORMAT_TYPE_SOFT,
                               ALC_FLOAT_SOFT,
                               ALC_FREQUENCY,
                               Rate,
                               ALC_HRTF_SOFT,
                               ALC_FALSE,
                               ALC_OUTPUT_LIMITER_SOFT,
                               ALC_TRUE,
                               0};
  context = device ? alcCreateContext(device, attributes) : nullptr;
  if (!context) {
    if (device) alcCloseDevice(device);
    throw InvalidOperationError("cannot create the sound mixer");
  }
  const Entered entered(context);
  alDistanceModel(AL_NONE);
  alGenFilters(1, &filter);
  alFilteri(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  alGenEffects(1, &echo);
  alEffecti(echo, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
  alGenAuxiliaryEffectSlots(1, &echoSlot);
}

SoundMixer::~SoundMixer() {
  alcDestroyContext(context);
  alcCloseDevice(device);
}

void SoundMixer::Add(const std::string& name, const ClipSamples& samples) {
  const Entered entered(context);
  Clip clip{.Seconds = static_cast<double>(samples.Values.size()) / samples.Sides / ClipSamples::Rate};
  alGenBuffers(1, &clip.Buffer);
  alBufferData(clip.Buffer, samples.Sides == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.Values.data(),
               static_cast<ALsizei>(samples.Values.size() * sizeof(std::int16_t)), ClipSamples::Rate);
  const std::lock_guard lock(mutex);
  clips[name] = clip;
}

void SoundMixer::Follow(const SoundList& list) {
  const Entered entered(context);
  alDeferUpdatesSOFT();
  SetEcho(list.Echo);
  for (Voice& voice : voices) voice.IsWanted = false;
  for (const HeardSound& sound : list.Sounds) {
    Voice* voice = VoiceOf(sound);
    if (!voice) voice = Begin(sound);
    if (voice) Set(*voice, sound);
  }
  for (Voice& voice : voices) {
    if (!voice.IsWanted && !IsEnding(voice)) alSourcef(voice.Id, AL_GAIN, 0);
  }
  alProcessUpdatesSOFT();
}

void SoundMixer::Mix(std::span<float> samples) {
  const Entered entered(context);
  while (!samples.empty()) {
    const std::int64_t step = NextStep(static_cast<std::int64_t>(samples.size() / 2));
    alcRenderSamplesSOFT(device, samples.data(), static_cast<ALCsizei>(step));
    mixed += step;
    samples = samples.subspan(static_cast<std::size_t>(step) * 2);
    EndVoices();
  }
}

SoundMixer::Voice* SoundMixer::VoiceOf(const HeardSound& sound) {
  auto found = std::ranges::find_if(voices, [&](const Voice& voice) {
    return voice.Source == sound.Source && voice.Start == sound.Start && voice.Clip == sound.Clip;
  });
  return found == voices.end() ? nullptr : &*found;
}

SoundMixer::Clip SoundMixer::Find(const std::string& name) {
  {
    const std::lock_guard lock(mutex);
    if (auto found = clips.find(name); found != clips.end()) return found->second;
  }
  want(name);
  return {};
}

SoundMixer::Voice* SoundMixer::Begin(const HeardSound& sound) {
  const Clip clip = Find(sound.Clip);
  if (clip.Buffer == 0) return nullptr;
  Voice voice{.Source = sound.Source,
              .Start = sound.Start,
              .Clip = sound.Clip,
              .Seconds = clip.Seconds,
              .Due = mixed + std::llround(sound.Delay * Rate),
              .Loops = sound.Loops};
  if (freeIds.empty()) {
    alGenSources(1, &voice.Id);
    alSourcei(voice.Id, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(voice.Id, AL_SOURCE_RADIUS, 1);  // both ears hear a sound from the side
  } else {
    voice.Id = freeIds.back();
    freeIds.pop_back();
  }
  alSourcei(voice.Id, AL_BUFFER, static_cast<ALint>(clip.Buffer));
  alSourcei(voice.Id, AL_LOOPING, sound.Loops);
  // A sound appears in the list shortly after its start. Plays it from the beginning, because that is its most
  // important part.
  constexpr double moment = 0.1;
  // OpenAL fades in a sound that starts behind its first sample. Loops do not start with silence, so they need this.
  constexpr double second = 2.0 / ClipSamples::Rate;
  const double time = sound.Loops ? std::max(std::fmod(std::max(sound.Time, 0.0), clip.Seconds), second) : sound.Time;
  if (sound.Loops || time > moment) alSourcef(voice.Id, AL_SEC_OFFSET, static_cast<float>(time));
  return &voices.emplace_back(std::move(voice));
}

void SoundMixer::Set(Voice& voice, const HeardSound& sound) {
  voice.IsWanted = true;
  alSourcef(voice.Id, AL_GAIN, sound.Gain);
  alSourcef(voice.Id, AL_PITCH, sound.Pitch);
  alSource3f(voice.Id, AL_POSITION, sound.Direction.X, sound.Direction.Y, sound.Direction.Z);
  Connect(voice, hasEcho && sound.Direction != Vector3::Zero ? echoSlot : AL_EFFECTSLOT_NULL);
  // The low-pass filter damps frequencies above 5 kHz. Change it in small steps: a jump is heard as a click.
  constexpr float edge = 5000, largest = 0.08f;
  const float wanted = std::min(std::pow(sound.HighestTone / edge, 2.0f), 1.0f), before = voice.HighGain;
  voice.HighGain = voice.IsPlaying ? std::clamp(wanted, before - largest, before + largest) : wanted;
  if (voice.HighGain == before) return;
  alFilterf(filter, AL_LOWPASS_GAINHF, voice.HighGain);
  alSourcei(voice.Id, AL_DIRECT_FILTER, voice.HighGain < 1 ? static_cast<ALint>(filter) : AL_FILTER_NULL);
}

/// Updates the echo. It exists only while it is audible and for a short fade-out, because it needs processor time.
void SoundMixer::SetEcho(const HeardEcho& now) {
  const float before = std::exchange(echoGain, now.Gain >= SoundList::Softest ? std::min(now.Gain, 1.0f) : 0);
  if (before == 0 && echoGain == 0) {
    if (std::exchange(hasEcho, false)) alAuxiliaryEffectSloti(echoSlot, AL_EFFECTSLOT_EFFECT, AL_EFFECT_NULL);
    return;
  }
  alAuxiliaryEffectSlotf(echoSlot, AL_EFFECTSLOT_GAIN, echoGain);
  if (echoGain == 0 || (std::exchange(hasEcho, true) && now.Walls == walls)) return;
  walls = now.Walls;
  const auto set = [this](ALenum name, float value, float least, float most) {
    alEffectf(echo, name, std::min(std::max(least, value), most));  // NaN becomes the lowest value
  };
  set(AL_REVERB_GAIN, 1, AL_REVERB_MIN_GAIN, AL_REVERB_MAX_GAIN);
  set(AL_REVERB_GAINHF, walls.HighGain, AL_REVERB_MIN_GAINHF, AL_REVERB_MAX_GAINHF);
  set(AL_REVERB_DECAY_TIME, walls.DecaySeconds, AL_REVERB_MIN_DECAY_TIME, AL_REVERB_MAX_DECAY_TIME);
  set(AL_REVERB_DECAY_HFRATIO, walls.HighDecay, AL_REVERB_MIN_DECAY_HFRATIO, AL_REVERB_MAX_DECAY_HFRATIO);
  set(AL_REVERB_REFLECTIONS_GAIN, walls.EarlyGain, AL_REVERB_MIN_REFLECTIONS_GAIN, AL_REVERB_MAX_REFLECTIONS_GAIN);
  set(AL_REVERB_REFLECTIONS_DELAY, walls.EarlyDelay, AL_REVERB_MIN_REFLECTIONS_DELAY, AL_REVERB_MAX_REFLECTIONS_DELAY);
  set(AL_REVERB_LATE_REVERB_GAIN, walls.LateGain, AL_REVERB_MIN_LATE_REVERB_GAIN, AL_REVERB_MAX_LATE_REVERB_GAIN);
  set(AL_REVERB_LATE_REVERB_DELAY, walls.LateDelay, AL_REVERB_MIN_LATE_REVERB_DELAY, AL_REVERB_MAX_LATE_REVERB_DELAY);
  set(AL_REVERB_DIFFUSION, walls.Diffusion, AL_REVERB_MIN_DIFFUSION, AL_REVERB_MAX_DIFFUSION);
  set(AL_REVERB_DENSITY, walls.Density, AL_REVERB_MIN_DENSITY, AL_REVERB_MAX_DENSITY);
  alAuxiliaryEffectSloti(echoSlot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(echo));
}
void SoundMixer::Connect(Voice& voice, unsigned slot) {
  const bool echoes = slot != AL_EFFECTSLOT_NULL;
  if (std::exchange(voice.Echoes, echoes) != echoes)
    alSource3i(voice.Id, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(slot), 0, AL_FILTER_NULL);
}

/// Whether a voice may play to its end: its source has stopped only a moment before the end of the clip.
bool SoundMixer::IsEnding(const Voice& voice) const {
  if (voice.Loops || !voice.IsPlaying) return false;
  constexpr float moment = 0.15f;
  float time = 0;
  alGetSourcef(voice.Id, AL_SEC_OFFSET, &time);
  return time > static_cast<float>(voice.Seconds) - moment;
}

/// Starts the voices that are due. Returns the number of samples until the next start.
std::int64_t SoundMixer::NextStep(std::int64_t most) {
  std::int64_t step = most;
  for (Voice& voice : voices) {
    if (voice.IsPlaying) continue;
    if (voice.Due <= mixed) {
      alSourcePlay(voice.Id);
      voice.IsPlaying = true;
    } else {
      step = std::min(step, std::max(voice.Due - mixed, ShortestStep));
    }
  }
  return step;
}

/// Removes unwanted voices, which have faded out by now.
void SoundMixer::EndVoices() {
  std::erase_if(voices, [this](Voice& voice) {
    if (voice.IsWanted) return false;
    ALint state = AL_STOPPED;
    alGetSourcei(voice.Id, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING && IsEnding(voice)) return false;
    alSourceRewind(voice.Id);
    alSourcei(voice.Id, AL_BUFFER, 0);
    Connect(voice, AL_EFFECTSLOT_NULL);
    freeIds.push_back(voice.Id);
    return true;
  });
}

}  // namespace platform
