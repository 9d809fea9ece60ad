#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/audio/audio_source.h"

namespace game {

// On a vehicle, while that effect of it runs.
struct HullEffectOn : PlainComponent, SharedMarker {};
struct TurretEffectOn : PlainComponent, SharedMarker {};
struct BurstEffectOn : PlainComponent, SharedMarker {};

/// On vehicles and parts whose effects stay off for good.
struct EffectSkipMarker : PlainComponent, SharedMarker {};

// What was done for the effects of a part.
struct PartSoundsReady : PlainComponent {};
struct PartEffectsReady : PlainComponent {};
struct PartFadeReady : PlainComponent {};
struct AttachedFadeReady : PlainComponent {};
struct PartEffectRunning : PlainComponent {};

/// On a model: one sound at several places, restarted by the shots of the weapon.
struct PartSoundPoints : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  std::vector<Ref<AudioSource>> Sources;
};
struct SoundPointList : Behaviour, IComponent {
  std::vector<Ref<Transform>> Points;
  FIELDS(Behaviour, Points)
};
/// Which of them sounds next.
struct SoundIndex : Behaviour, IComponent {
  int Index = 0;
  FIELDS(Behaviour, Index)
};

/// On a model: objects that move with it, from wherever they stand.
struct ReparentList : Behaviour, IComponent {
  std::vector<Ref<Transform>> Transforms;
  FIELDS(Behaviour, Transforms)
};

/// Shown from the third quality level on.
class QualityObjectSwitch : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Objects;
  FIELDS(Behaviour, Objects)
  void Start() override;
};

}  // namespace game
