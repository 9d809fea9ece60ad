#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/physics/physics.h"

namespace game {

struct EffectPlayArgs {
  RaycastHit Hit;  // where the effect is played; all zero when that does not matter
};

/// The play button of an effect that is made of many objects. Its members stand below it and find it themselves.
class EffectFadeHub : public Behaviour {
 public:
  static constexpr int MaximumObjects = 100;  // in each of the two lists

  // Settings that a repeater hands on to its clones.
  float PassThroughFloatA = 0.2f, PassThroughFloatB = 0, PassThroughFloatC = 1;
  Ref<Object> PassThroughObject;
  bool PassThroughFlag = false;

  float TravelDistance = 20;  // metres
  bool IsOn = true;           // looping members run while it is set; prefabs and animations set it
  int AutoStopMode = 3;       // 0: playing it arms the automatic stop
  float AutoStopDelay = 4;    // seconds
  float Lifetime = 10;        // seconds, of an instance on an object
  FIELDS(Behaviour, PassThroughFloatA, PassThroughFloatB, PassThroughFloatC, PassThroughObject, PassThroughFlag,
         TravelDistance, IsOn, AutoStopMode, AutoStopDelay, Lifetime)

  bool AutoStopArmed = false;
  EngineEvent<EffectFadeHub&, const EffectPlayArgs&> Played;
  EngineEvent<EffectFadeHub&> Stopped;

  /// The one of a member: on an object above its own.
  static Ref<EffectFadeHub> FindAbove(const Component& member);

  void Play(const EffectPlayArgs& args);
  void StopAndHide();
  void RaiseStopped() { Stopped.Invoke(*this); }

  // Objects that disappear and appear some seconds after playing. IndexError for one too many.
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
  void ResetObjects();  // as they stand before playing
  void CancelAll();     // what is still to come
  void HideNext() { hidden.SwitchNext(false); }
  void ShowNext() { shown.SwitchNext(true); }

 private:
  /// Delays that run out switch the objects in their order in the list.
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
