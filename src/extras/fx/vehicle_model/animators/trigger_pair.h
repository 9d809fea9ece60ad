/*
 * Turns two trigger names of an asset into hashes once, when the asset is loaded, and later fires
 * either trigger on an animator that the caller passes in. Firing before loading would use hash 0.
 */
#pragma once

#include "framework/framework.h"
#include "platform/animation/animator.h"

namespace game {

/// Sets two triggers on any given animator.
class TriggerPairAsset : public DataAsset {
 public:
  std::string TriggerNameA = "Open", TriggerNameB = "Close";
  FIELDS(DataAsset, TriggerNameA, TriggerNameB)

  int HashA = 0, HashB = 0;

  void OnLoaded() override { HashNames(); }
  // Must run again after a name changes, because firing reads only the hashes.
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

}  // namespace game
