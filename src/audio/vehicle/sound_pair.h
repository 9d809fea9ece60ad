#pragma once

#include "audio/players/sound_player.h"

namespace game {

/// Two sounds of a vehicle part: one for switching an effect on, one for switching it off. Only one plays at a time.
class PairedPartSettings : public Behaviour {
 public:
  Ref<GameObject> FirstPrefab, SecondPrefab;
  float FirstStartDelay = 0, SecondStartDelay = 0;  // seconds
  float FirstStartTime = 0, SecondStartTime = 0;    // seconds into the clip
  FIELDS(Behaviour, FirstPrefab, SecondPrefab, FirstStartDelay, SecondStartDelay, FirstStartTime, SecondStartTime)

  Ref<SoundPlayer> FirstPlayer, SecondPlayer;

  void Init(const Ref<Transform>& parent);
  void PlayFirst() { Switch(SecondPlayer, FirstPlayer); }
  void PlaySecond() { Switch(FirstPlayer, SecondPlayer); }
  virtual void ApplyToBoth();  // applies the delays and start times

 private:
  static void Switch(const Ref<SoundPlayer>& from, const Ref<SoundPlayer>& to) {
    from->StopNow();
    to->PlayNow();
  }
};

}  // namespace game
