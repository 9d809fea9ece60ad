#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// The battle's music and signals, and when each is chosen.
class BattleSoundBank : public Behaviour {
 public:
  float TimeThreshold = 5;               // seconds: from here on a battle's time is low
  int GapThreshold = 5;                  // a leader is this far ahead
  int WideMargin = 7, NarrowMargin = 2;  // sides within it are close
  std::vector<Ref<AudioSource>> RandomSounds;
  Ref<AudioSource> SingleSound;
  Ref<AudioSource> FirstSound, SecondSound;  // won, lost
  Ref<AudioFader> FirstTrack, SecondTrack;   // ahead, behind
  Ref<AudioFader> DefaultTrack;
  FIELDS(Behaviour, TimeThreshold, GapThreshold, WideMargin, NarrowMargin, RandomSounds, SingleSound, FirstSound,
         SecondSound, FirstTrack, SecondTrack, DefaultTrack)

  // Below the parent, now or after the delay in seconds.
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

// Entities.

struct BattleSoundBankComponent : PlainComponent {
  Ref<BattleSoundBank> Bank;
  FIELDS(PlainComponent, Bank)
};
/// The battle has as little time left as the bank says, or it is about to begin.
struct BattleTimeLowEvent : EcsEvent {};

/// On the battle.
struct FaderSoundComponent : PlainComponent {
  Ref<AudioFader> Fader;  // the track that plays
  FIELDS(PlainComponent, Fader)
};
struct StartCountdownMarker : PlainComponent {};  // the time to its start is still to be called
struct EndCountdownMarker : PlainComponent {};    // and that to its end
struct RandomSoundPlayedMarker : PlainComponent {};

}  // namespace game
