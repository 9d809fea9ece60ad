#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Fades a source between silence and its own volume. Subclasses keep the level, and decide what follows silence.
class AudioFader : public Behaviour {
 public:
  Ref<AudioSource> Source;
  float FadeInTime = 1, FadeOutTime = 1;  // seconds; up to 0.01 there is no fade
  FIELDS(Behaviour, Source, FadeInTime, FadeOutTime)

  virtual float Level() const = 0;  // 0 to 1
  virtual void SetLevel(float value) = 0;
  virtual void OnFadedOut();  // stops
  virtual bool IsPlaying() const { return Source->IsPlaying(); }

  /// A delay above 0 holds back the sound, not the fade. A sound that plays already goes on from where it is.
  void PlayWithFade(float delay = -1);
  void FadeOutAndStop();

  void Awake() override { Init(); }
  void Update() override;

 protected:
  virtual void Init();
  void StopFade();  // the level stays

 private:
  static constexpr float ShortestFade = 0.01f;
  void PlaySource(float delay);
  void StartFade(float changePerSecond);
  void StepLevel();
  void ApplyVolume() { Source->SetVolume(Level() * baseVolume); }

  float baseVolume = 0;  // the authored one
  float rate = 0;        // per second
  bool reachedZero = false, reachedOne = false;
};

/// Keeps its level itself.
class SimpleAudioFader : public AudioFader {
 public:
  float Level() const override { return currentLevel; }
  void SetLevel(float value) override { currentLevel = value; }
  FIELDS(AudioFader)

 protected:
  void Init() override;

 private:
  float currentLevel = 0;
};

/// Takes an object with it when it has faded out.
class DestroyingAudioFader : public SimpleAudioFader {
 public:
  Ref<Object> Target;
  FIELDS(SimpleAudioFader, Target)

  void OnFadedOut() override;
};

}  // namespace game
