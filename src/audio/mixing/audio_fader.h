#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Fades a source between silence and its original volume. Subclasses store the level, and decide what happens after
/// silence.
class AudioFader : public Behaviour {
 public:
  Ref<AudioSource> Source;
  float FadeInTime = 1, FadeOutTime = 1;  // seconds; there is no fade for values up to 0.01
  FIELDS(Behaviour, Source, FadeInTime, FadeOutTime)

  virtual float Level() const = 0;  // 0 to 1
  virtual void SetLevel(float value) = 0;
  virtual void OnFadedOut();  // stops the source
  virtual bool IsPlaying() const { return Source->IsPlaying(); }

  /// A positive delay postpones the sound, but not the fade. A sound that is already playing continues.
  void PlayWithFade(float delay = -1);
  void FadeOutAndStop();

  void Awake() override { Init(); }
  void Update() override;

 protected:
  virtual void Init();
  void StopFade();  // keeps the current level

 private:
  static constexpr float ShortestFade = 0.01f;
  void PlaySource(float delay);
  void StartFade(float changePerSecond);
  void StepLevel();
  void ApplyVolume() { Source->SetVolume(Level() * baseVolume); }

  float baseVolume = 0;  // the original volume of the source
  float rate = 0;        // change of the level per second
  bool reachedZero = false, reachedOne = false;
};

/// A fader that stores its level itself.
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

/// Destroys an object when the sound has faded out.
class DestroyingAudioFader : public SimpleAudioFader {
 public:
  Ref<Object> Target;
  FIELDS(SimpleAudioFader, Target)

  void OnFadedOut() override;
};

}  // namespace game
