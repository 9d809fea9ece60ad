/*
 * Gives the weapon animation tests one weapon entity, an animator and the systems that connect
 * them. A test adds its drivers and timing components, calls AddAnimator, then sends events or
 * runs the world and checks what reached the animator. The constructor leaves the animator off the
 * weapon, so that each test chooses when it arrives.
 */
#pragma once

#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "fx/vehicle_model/animators/spin_animation.h"
#include "fx/vehicle_model/model_world.h"

namespace test {

using namespace game;

class WeaponAnimationTest : public ModelTest {
 protected:
  WeaponAnimationTest()
      : ModelTest({"TwoClipFitSystem", "FitSoundSlotSystem", "ClipFitSystem", "MultiClipFitSystem", "BoolDriverSystem",
                   "TwoPhaseClipSystem", "RampStateSystem", "TimedFloatSystem", "TimedTriggerSystem",
                   "ScaledClipSystem", "ReversibleStateSystem", "SecondBoolDriverSystem", "PartSoundSystem",
                   "SoundRestartSystem", "OneShotSystem"}) {
    animator = GameObject::Create("Model")->AddComponent<Animator>();
    weapon.AddOwnGroup<VehicleGroupComponent>();
  }
  // The component type picks the Fill overload below, and the values are matched by position. A
  // type without an overload does not compile here.
  template <class T, class... Values>
  void Add(Values... values) {
    weapon.AddComponentOf<T>([&](T& component) { Fill(component, values...); });
  }
  template <class T>
  Ref<T> AddDriver(const std::function<void(T&)>& set = {}) {
    Ref<T> driver = GameObject::Create("Driver")->AddComponent<T>();
    // The fields are set before the weapon gets the driver, so whatever reacts to the new
    // component finds them filled. The check is needed because calling an empty std::function
    // throws.
    if (set) set(*driver);
    weapon.AddComponent(driver);
    return driver;
  }
  void AddAnimator() {
    weapon.AddComponentOf<AnimatorComponent>([&](auto& model) { model.Animator = animator; });
  }
  template <class E>
  void Send() {
    E event;
    weapon.ScheduleEvent(event);
  }
  // Searches the recorded writes, not the present state, so an earlier trigger still counts.
  // Writes of a zero or false value do not.
  bool WasSet(std::string_view trigger) const {
    auto writes = animator->Writes();
    return std::any_of(writes.begin(), writes.end(), [&](auto& write) { return write.Name == trigger && write.Value; });
  }
  static Ref<AnimationClip> Clip(float seconds) { return New<AnimationClip>("Clip", seconds); }

  // The base class is constructed first, so its world is ready when this reference is bound.
  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  Ref<Animator> animator;

 private:
  static void Fill(FitStartComponent& c, float start) { c.Start = start; }
  static void Fill(FitRangeComponent& c, float end, float rate) { c.End = end, c.Rate = rate; }
  static void Fill(FitWindowComponent& c, float end, float lead, float rate) {
    c.End = end, c.Lead = lead, c.Rate = rate;
  }
  static void Fill(CycleTimeComponent& c, float value) { c.Value = value; }
  static void Fill(SplitTimeComponent& c, float value) { c.Value = value; }
  static void Fill(RunCountComponent& c, int value) { c.Count = value; }
  static void Fill(RampTimesComponent& c, float up, float down) { c.UpTime = up, c.DownTime = down; }
};

}  // namespace test
