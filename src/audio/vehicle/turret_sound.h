#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On the prefab of a turret's sounds.
class TurretSounds : public Behaviour {
 public:
  Ref<AudioSource> StartSource, LoopSource, StopSource;
  FIELDS(Behaviour, StartSource, LoopSource, StopSource)
};

/// On a turret: the sounds of its rotation.
struct TurretSoundState : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)

  Ref<AudioSource> StartSource, LoopSource, StopSource;
  bool Playing = false;
  float TurnStart = 0, LastTurn = 0;  // start of the current turn, and the last time at which the turret was turning

  void StartSequence();
  void StopSequence();
};
struct TurretSoundReadyMarker : PlainComponent {};

}  // namespace game
