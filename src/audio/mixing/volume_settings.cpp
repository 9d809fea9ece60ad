/*
 * Connects the volume rows of the settings screen with the saved preferences and the mixers.
 * ShowVolume fills a row from the preferences when it is added. A change of its slider or toggle
 * goes through Report as an event to the row's entity, and AudioVolumeSystem then saves it and
 * writes it to the mixers. ApplyAll writes the saved volumes as soon as the mixers' entity
 * appears. VolumeSliderPreview works beside this path and plays a sample sound at the selected
 * volume.
 */
#include "audio/mixing/volume_settings.h"

#include "audio/mixing/game_mixers.h"
#include "audio/mixing/sound_restart.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/machine/preferences.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"
#include "services/boot/engine_access.h"

namespace game {

REGISTER(VolumeControl);
REGISTER(VolumeSliderPreview);

// Channel numbers index the array directly, so any value outside 0 to 2 throws.
static const VolumeChannelPrefs& PrefsOf(int channel) {
  if (channel < 0 || channel >= static_cast<int>(AudioVolumeSettings::Channels.size())) {
    throw KeyNotFoundError("there is no volume channel " + std::to_string(channel));
  }
  return AudioVolumeSettings::Channels[channel];
}

float AudioVolumeSettings::GetVolume(int channel) {
  return PlayerPrefs::GetFloat(PrefsOf(channel).VolumeKey, PrefsOf(channel).DefaultVolume);
}
void AudioVolumeSettings::SetVolume(int channel, float decibels) {
  PlayerPrefs::SetFloat(PrefsOf(channel).VolumeKey, decibels);
}
bool AudioVolumeSettings::IsMuted(int channel) { return PlayerPrefs::GetInt(PrefsOf(channel).MuteKey) == 1; }
void AudioVolumeSettings::SetMuted(int channel, bool muted) {
  PlayerPrefs::SetInt(PrefsOf(channel).MuteKey, muted ? 1 : 0);
}

void VolumeControl::OnEnable() {
  Slider->OnValueChanged.AddListener(this, &VolumeControl::Report);
  if (Audible) Audible->OnValueChanged.AddListener(this, &VolumeControl::Report);
}
// Must undo OnEnable completely, or a row that is shown twice would report each change twice.
void VolumeControl::OnDisable() {
  if (Slider) Slider->OnValueChanged.RemoveListener(this, &VolumeControl::Report);
  if (Audible) Audible->OnValueChanged.RemoveListener(this, &VolumeControl::Report);
}
// Slider and toggle both end here, and the toggle alone decides the event, so moving the slider of
// a muted channel still reports it as muted.
void VolumeControl::Report() {
  const std::shared_ptr<IEntity>& row = GetComponent<EntityBehaviour>()->Entity;
  if (!row) return;
  if (Audible && !Audible->IsOn()) {
    EngineAccess::SendEvent(VolumeMutedEvent(), *row);
  } else {
    EngineAccess::SendEvent(VolumeChangedEvent(), *row);
  }
}

void VolumeSliderPreview::OnSliderChanged() {
  const Ref<VolumeControl> control = GetComponent<VolumeControl>();
  const bool isMuted = control && AudioVolumeSettings::IsMuted(control->Channel);
  if (isMuted || Slider->Value() == Slider->MinValue()) return;
  // The value goes to the sound's own mixer before the restart, so the preview does not depend on
  // whether the row's event has been handled yet.
  const Ref<AudioMixer>& mixer = Source->OutputAudioMixerGroup->AudioMixer;
  mixer->SetFloat(std::string(AudioVolumeSettings::ParameterA), Slider->Value());
  // With changes at 0, 0.1 and 0.25 seconds, the sound starts at 0, plays on at 0.1 and restarts
  // at 0.25. A sound that has ended restarts without this pause.
  if (Source->IsPlaying() && Time::Now() - startedAt < RestartPause) return;
  startedAt = Time::Now();
  AudioRestartExtensions::Restart(*Source);
}

void VolumeSliderPreview::Listen() { Slider->OnValueChanged.AddListener(this, &VolumeSliderPreview::OnSliderChanged); }
void VolumeSliderPreview::OnDisable() {
  // Listen may still be pending, and would otherwise add the listener to a disabled component.
  CancelInvoke();
  if (Slider) Slider->OnValueChanged.RemoveListener(this, &VolumeSliderPreview::OnSliderChanged);
}

namespace {

/// Applies the player's volumes to the mixers, and saves changes.
class AudioVolumeSystem : public EntityLookup {
 public:
  struct MixerNode : Node {
    Has<AudioMixerSet> Mixers;
  };
  struct ControlNode : Node {
    Has<VolumeControl> Control;
  };
  AudioVolumeSystem() {
    On<&AudioVolumeSystem::ApplyAll>();
    On<&AudioVolumeSystem::ShowVolume>();
    On<&AudioVolumeSystem::ChangeVolume>();
    On<&AudioVolumeSystem::MuteVolume>();
  }

  void ApplyAll(ComponentAddedEvent&, MixerNode& sound) {
    for (int channel : {0, 2, 1}) Write(*sound.Mixers, channel, AudioVolumeSettings::EffectiveVolume(channel));
  }

  void ShowVolume(ComponentAddedEvent&, ControlNode& row) {
    const VolumeControl& control = *row.Control;
    // Read everything first, because the listeners of the slider can save other values.
    const int channel = control.Channel;
    const float volume = AudioVolumeSettings::GetVolume(channel);
    // Changing the toggle can trigger Report, which saves the slider's old value. The volume read
    // above then corrects this through the slider.
    if (control.Audible) control.Audible->SetIsOn(!AudioVolumeSettings::IsMuted(channel));
    control.Slider->SetValue(volume);
  }
  void ChangeVolume(VolumeChangedEvent&, ControlNode& row, All<MixerNode> sound) {
    ApplyChannel(*sound->Mixers, *row.Control, false);
  }
  void MuteVolume(VolumeMutedEvent&, ControlNode& row, All<MixerNode> sound) {
    ApplyChannel(*sound->Mixers, *row.Control, true);
  }

 private:
  // Muting still saves the slider's value and sends -80 only to the mixers: a slider at -10 is
  // saved as -10, and that volume returns when the channel is audible again.
  static void ApplyChannel(const AudioMixerSet& mixers, const VolumeControl& control, bool muted) {
    const float volume = control.Slider->Value();
    AudioVolumeSettings::SetVolume(control.Channel, volume);
    AudioVolumeSettings::SetMuted(control.Channel, muted);
    Write(mixers, control.Channel, muted ? AudioVolumeSettings::MutedVolume : volume);
  }

  static void Write(const AudioMixerSet& mixers, int channel, float decibels) {
    struct Target {
      int Channel;
      Ref<AudioMixer> AudioMixerSet::* Mixer;
      std::string_view Parameter;
    };
    // Channel 2 has two rows: its value goes to ParameterA of MixerC and to ParameterB of MixerB.
    static constexpr Target targets[] = {
        {0, &AudioMixerSet::MixerA, AudioVolumeSettings::ParameterA},
        {1, &AudioMixerSet::MixerB, AudioVolumeSettings::ParameterC},
        {2, &AudioMixerSet::MixerC, AudioVolumeSettings::ParameterA},
        {2, &AudioMixerSet::MixerB, AudioVolumeSettings::ParameterB},
    };
    for (const Target& target : targets) {
      if (target.Channel == channel) (mixers.*target.Mixer)->SetFloat(std::string(target.Parameter), decibels);
    }
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, AudioVolumeSystem);

}  // namespace game
