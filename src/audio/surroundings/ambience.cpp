/*
 * Plays an ambience: the controller starts its main fader together with a loop player, which can
 * put an intro before the loop. The loop player takes its clips from the current profile, which is
 * shared by all players, and listens for changes of it from `Awake` to `OnDestroy`.
 */
#include "audio/surroundings/ambience.h"

namespace game {

REGISTER(AmbientAudioProfile);
REGISTER(AmbientLoopPlayer);
REGISTER(AmbientSoundController);

namespace {
struct Profiles {
  std::shared_ptr<AmbientAudioProfile> Current;
  EngineEvent<> Changed;
};
}  // namespace
static PerRun<Profiles> profiles;

const std::shared_ptr<AmbientAudioProfile>& AmbientAudioProfiles::Current() { return profiles->Current; }
void AmbientAudioProfiles::SetCurrent(std::shared_ptr<AmbientAudioProfile> profile) {
  if (profile == profiles->Current) return;
  profiles->Current = std::move(profile);
  profiles->Changed.Invoke();
}
EngineEvent<>& AmbientAudioProfiles::Changed() { return profiles->Changed; }

void AmbientLoopPlayer::Awake() {
  // Store the clips before `ApplyProfileClips` can replace them; they return when there is no
  // profile.
  defaultIntroClip = IntroFader->Source->Clip;
  defaultLoopClip = LoopFader->Source->Clip;
  ApplyProfileClips();
  AmbientAudioProfiles::Changed().AddListener(this, &AmbientLoopPlayer::OnProfileChanged);
}
void AmbientLoopPlayer::OnDestroy() {
  AmbientAudioProfiles::Changed().RemoveListener(this, &AmbientLoopPlayer::OnProfileChanged);
}

void AmbientLoopPlayer::Play(bool withIntro) {
  state = State::Playing;
  if (!withIntro) {
    LoopFader->PlayWithFade();
    LayerFader->PlayWithFade();
  } else if (const Ref<AudioClip>& intro = IntroFader->Source->Clip) {
    IntroFader->PlayWithFade();
    LoopFader->PlayWithFade(intro->Length);
  } else {
    LoopFader->PlayWithFade();
  }
}
void AmbientLoopPlayer::Stop() {
  state = State::Stopped;
  for (const Ref<AudioFader>& fader : {IntroFader, LoopFader, LayerFader}) fader->FadeOutAndStop();
}

void AmbientLoopPlayer::ApplyProfileClips() {
  const auto& profile = AmbientAudioProfiles::Current();
  SetClip(*IntroFader->Source, profile ? profile->IntroClip : defaultIntroClip);
  SetClip(*LoopFader->Source, profile ? profile->LoopClip : defaultLoopClip);
}
void AmbientLoopPlayer::SetClip(AudioSource& source, const Ref<AudioClip>& clip) {
  // An unchanged clip goes on playing without interruption.
  if (source.Clip == clip) return;
  source.Stop();
  source.Clip = clip;
}
void AmbientLoopPlayer::OnProfileChanged() {
  // A stopped player may still be fading out, so it keeps its clips. A player that has not started
  // yet takes the new clips silently, and one that is playing starts the new loop without an intro
  // or a fade.
  if (state == State::Stopped) return;
  ApplyProfileClips();
  if (state == State::Playing) LoopFader->Source->Play();
}

void AmbientSoundController::Play(bool withIntro) {
  MainFader->PlayWithFade();
  LoopPlayer->Play(withIntro);
}
void AmbientSoundController::Stop() {
  // Each part can be destroyed before the other, so each is checked on its own.
  if (MainFader) MainFader->FadeOutAndStop();
  if (LoopPlayer) LoopPlayer->Stop();
}
void AmbientSoundController::DestroyWhenEmpty() {
  if (!MainFader && !LoopPlayer) Destroy(GetGameObject());
}

}  // namespace game
