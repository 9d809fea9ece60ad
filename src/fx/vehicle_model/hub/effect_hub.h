#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/physics/physics.h"

namespace game {

struct EffectPlayArgs {
  RaycastHit Hit;  // where the effect is played; all zeros if the position does not matter
};

/// Plays an effect that consists of many objects. Its members are below it and find it themselves.
class EffectFadeHub : public Behaviour {
 public:
  static constexpr int MaximumObjects = 100;  // in each of the lists `hidden` and `shown`

  // Settings that a HubRepeater copies to the effects that it creates.
  float PassThroughFloatA = 0.2f, PassThroughFloatB = 0, PassThroughFloatC = 1;
  Ref<Object> PassThroughObject;
  bool PassThroughFlag = false;

  float TravelDistance = 20;  // metres
  bool IsOn = true;           // looping members run while this is true; set by prefabs and animations
  int AutoStopMode = 3;       // 0: playing the effect starts the delay of the automatic stop
  float AutoStopDelay = 4;    // seconds
  float Lifetime = 10;        // seconds until an effect from a pool returns to its pool
  FIELDS(Behaviour, PassThroughFloatA, PassThroughFloatB, PassThroughFloatC, PassThroughObject, PassThroughFlag,
         TravelDistance, IsOn, AutoStopMode, AutoStopDelay, Lifetime)

  bool AutoStopArmed = false;
  EngineEvent<EffectFadeHub&, const EffectPlayArgs&> Played;
  EngineEvent<EffectFadeHub&> Stopped;

  /// Returns the hub of a member. It is on an object above the member's.
  static Ref<EffectFadeHub> FindAbove(const Component& member);

  void Play(const EffectPlayArgs& args);
  void StopAndHide();
  void RaiseStopped() { Stopped.Invoke(*this); }

  // Hide or show objects some seconds after the effect was played. They throw IndexError if a list is full.
  void AddHideOnPlay(const Ref<GameObject>& object, float delay) { hidden.Add(object, delay); }
  void AddShowOnPlay(const Ref<GameObject>& object, float delay) { shown.Add(object, delay); }

  template <class T, class M>
  void AddListener(T* member, M method) {
    Played.AddListener(member, method);
  }
  template <class T, class M>
  void RemoveListener(T* member, M method) {
    Played.RemoveListener(member, method);
  }
  template <class T, class M>
  void AddStopListener(T* member, M method) {
    Stopped.AddListener(member, method);
  }
  template <class T, class M>
  void RemoveStopListener(T* member, M method) {
    Stopped.RemoveListener(member, method);
  }

  void OnEnable() override { ResetObjects(); }
  void OnDisable() override { CancelAll(); }
  void ResetObjects();  // restores their state before playing
  void CancelAll();     // cancels all pending changes
  void HideNext() { hidden.SwitchNext(false); }
  void ShowNext() { shown.SwitchNext(true); }

 private:
  /// Objects with delays. When any delay has passed, the next object in the list is switched, even if its own delay is
  /// longer.
  struct SwitchList {
    struct Entry {
      Ref<GameObject> Object;
      float Delay;
    };
    std::vector<Entry> Entries;
    std::size_t Next = 0;

    void Add(const Ref<GameObject>& object, float delay);
    void SwitchAll(bool on) const;
    void SwitchNext(bool on);
  };
  SwitchList hidden, shown;
};

}  // namespace game
