#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// The music and the signals of a battle, and the limits that decide when they play.
class BattleSoundBank : public Behaviour {
 public:
  float TimeThreshold = 5;               // seconds; below this limit, a battle's time is low
  int GapThreshold = 5;                  // points that a leader must be ahead
  int WideMargin = 7, NarrowMargin = 2;  // sides with a smaller difference in points are close
  std::vector<Ref<AudioSource>> RandomSounds;
  Ref<AudioSource> SingleSound;
  Ref<AudioSource> FirstSound, SecondSound;  // for a victory, for a defeat
  Ref<AudioFader> FirstTrack, SecondTrack;   // for the leading side, for a side that is behind
  Ref<AudioFader> DefaultTrack;
  FIELDS(Behaviour, TimeThreshold, GapThreshold, WideMargin, NarrowMargin, RandomSounds, SingleSound, FirstSound,
         SecondSound, FirstTrack, SecondTrack, DefaultTrack)

  // Play a sound below `parent`, immediately or after `delay` seconds.
  void PlaySource(const Ref<AudioSource>& prefab, const Ref<Transform>& parent, float delay = -1) const;
  void PlaySingle(const Ref<Transform>& parent, float delay = -1) const { PlaySource(SingleSound, parent, delay); }
  void PlaySoundOf(bool first, const Ref<Transform>& parent, float delay = -1) const {
    PlaySource(first ? FirstSound : SecondSound, parent, delay);
  }
  void PlayRandom(const Ref<Transform>& parent, float delay = -1) const;
  Ref<AudioFader> PlayTrack(const Ref<AudioFader>& prefab, const Ref<Transform>& parent, float delay = -1) const;
  Ref<AudioFader> PlayDefaultTrack(const Ref<Transform>& parent, float delay = -1) const {
    return PlayTrack(DefaultTrack, parent, delay);
  }
  Ref<AudioFader> PlayTrackOf(bool first, const Ref<Transform>& parent, float delay = -1) const {
    return PlayTrack(first ? FirstTrack : SecondTrack, parent, delay);
  }

 private:
  static void Mount(const Ref<Transform>& sound, const Ref<Transform>& parent);
};

struct BattleSoundBankComponent : PlainComponent {
  Ref<BattleSoundBank> Bank;
  FIELDS(PlainComponent, Bank)
};
/// To the battle: at most `TimeThreshold` seconds are left until its start or its end.
struct BattleTimeLowEvent : EcsEvent {};

/// On the battle: its music.
struct FaderSoundComponent : PlainComponent {
  Ref<AudioFader> Fader;  // the current track
  FIELDS(PlainComponent, Fader)
};
struct StartCountdownMarker : PlainComponent {};  // the start was not announced yet
struct EndCountdownMarker : PlainComponent {};    // the end was not announced yet
struct RandomSoundPlayedMarker : PlainComponent {};

}  // namespace game
