#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// Two triggers for whatever animator is given.
class TriggerPairAsset : public DataAsset {
 public:
  std::string TriggerNameA = "Open", TriggerNameB = "Close";
  FIELDS(DataAsset, TriggerNameA, TriggerNameB)

  int HashA = 0, HashB = 0;

  void OnLoaded() override { HashNames(); }
  void HashNames() {
    HashA = Animator::StringToHash(TriggerNameA);
    HashB = Animator::StringToHash(TriggerNameB);
  }
  void FireA(Animator& animator) const { animator.SetTrigger(HashA); }
  void FireB(Animator& animator) const { animator.SetTrigger(HashB); }
};
class TriggerPairAssetB : public TriggerPairAsset {
 public:
  TriggerPairAssetB() {
    TriggerNameA = "Rise";
    TriggerNameB = "Sink";
  }
  FIELDS(TriggerPairAsset)
};

/// Switches one flag of the model's animator.
class AnimatorBoolDriver : public Behaviour, public IComponent {
 public:
  std::string ParameterName = "Charging";
  FIELDS(Behaviour, ParameterName)

  int ParameterHash = 0;
  Ref<platform::Animator> Animator;

  void Setup(const Ref<platform::Animator>& animator) {
    Animator = animator;
    ParameterHash = platform::Animator::StringToHash(ParameterName);
  }
  void On() { Animator->SetBool(ParameterHash, true); }
  void Off() { Animator->SetBool(ParameterHash, false); }
};
class SecondAnimatorBoolDriver : public AnimatorBoolDriver {
 public:
  SecondAnimatorBoolDriver() { ParameterName = "Aiming"; }
  FIELDS(AnimatorBoolDriver)
};

/// A flag that several users want on at a time: it goes off with the last one.
class AnimatorBoolCounter : public Behaviour {
 public:
  Ref<Component> AnimatorSource;
  std::string ParameterName;
  FIELDS(Behaviour, AnimatorSource, ParameterName)

  Ref<platform::Animator> Animator;
  int Holders = 0;

  void Awake() override { Animator = AnimatorSource->GetComponent<platform::Animator>(); }
  void Acquire() {
    if (Holders++ == 0) Animator->SetBool(ParameterName, true);
  }
  void Release() {
    if (Holders-- == 1) Animator->SetBool(ParameterName, false);
  }
};

/// A sound that is switched on at full volume, and fades out.
class SoundPlayerHandle : public PlayerSlot {
 public:
  FIELDS(PlayerSlot)
  float ClipLength() const { return Source->Clip->Length; }  // seconds
};
/// On a model: the sound of its entity.
struct SoundPlayerComponent : Behaviour, IComponent {
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
};

// On a weapon.
struct BoolDriverReady : PlainComponent {};
struct SecondBoolDriverReady : PlainComponent {};
struct PartSoundPlaying : PlainComponent {};

}  // namespace game
