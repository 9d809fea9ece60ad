#pragma once

// Small behaviours that screens put on their objects.

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Animator;
class ParticleSystem;
}  // namespace platform

namespace game {

/// Particles as wide as their rectangle.
class UiParticleEffect : public UIBehaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(UIBehaviour, Particles)
  void Play();
  void Stop();
  void FitToWidth();
  void Start() override;
  void OnRectTransformDimensionsChange() override { FitToWidth(); }
};

/// Sets a trigger some time after its start.
class DelayedTrigger : public Behaviour {
 public:
  float Delay = 0;  // seconds
  Ref<platform::Animator> Animator;
  std::string TriggerName;
  FIELDS(Behaviour, Delay, Animator, TriggerName)
  void Start() override { StartCoroutine(Run()); }

 private:
  Routine Run();
};

/// Shows a list from its top whenever it is opened.
class ScrollToTop : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { Scroll(); }
  void OnEnable() override { Scroll(); }

 private:
  void Scroll();
};

/// Stays upright while its parents turn.
class WorldRotationLock : public Behaviour {
 public:
  FIELDS(Behaviour)
  void LateUpdate() override;
};

class CanvasGroupAlpha : public Behaviour {
 public:
  FIELDS(Behaviour)
  float Alpha() const;
  void SetAlpha(float value);
};

/// Parameters that an animator gets when it is shown.
struct AnimatorPreset : Described {
  virtual void Apply(const Ref<Animator>& animator) = 0;
};
class AnimatorPresetApplier : public Behaviour {
 public:
  std::vector<std::shared_ptr<AnimatorPreset>> Presets;
  FIELDS(Behaviour, Presets)
  void ApplyAll();
  void OnEnable() override { ApplyAll(); }
};

/// Gives its input field the keyboard, unless another field has it.
class InputFocusKeeper : public Behaviour {
 public:
  bool TakesFocusBack = false;  // after the field was left
  FIELDS(Behaviour, TakesFocusBack)
  void Start() override { StartCoroutine(Select()); }
  static void SelectIfFlagged(const Ref<GameObject>& field);

 private:
  Routine Select();
};

}  // namespace game
