#pragma once

#include "framework/component.h"
#include "services/scene/step_behaviour.h"
#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace platform {
class LayoutElement;
class RectTransform;
class Selectable;
class Text;
}  // namespace platform

namespace game {

// What the player sees while he waits.

/// A button panel that greys out and shows a spinner while its operation runs.
class BusyPanel : public ButtonPanelBase, public IComponent {
 public:
  PaletteColorRef Colour;
  Ref<Component> Spinner;
  Ref<Text> Caption;
  LocalizedKey CaptionKey;
  FIELDS(ButtonPanelBase, Colour, Spinner, Caption, CaptionKey)

  bool Busy = false;
  std::int32_t Value = 0;  // of the slot that it stands for
  bool Flag = false;

  void SetBusy(bool busy);
  void SetStep(std::uint8_t step);  // shown from 1 on
  platform::Color Color() const { return PaletteColorRef::ColorChecked(Colour); }
};

/// A sign that something is loaded. It can free the assets that nobody uses.
class LoadingIndicator : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)

  bool IsVisible() const { return Indicator->ActiveSelf(); }
  void SetVisible(bool visible) { Indicator->SetActive(visible); }
  void UnloadUnused();
  static std::int64_t ReservedMemory();  // bytes

 private:
  Routine WaitRoutine();

  std::shared_ptr<AsyncOperation> unload;
};

/// Finishes in every frame once its time is up.
class LoadingTimer : public StepBehaviour {
 public:
  float Limit = 5;  // seconds
  FIELDS(StepBehaviour, Limit)

  float Total = 0;

  void Update() override;
};

/// A mark that moves along its rectangle; an empty and a full bar have none.
class ProgressFill : public Behaviour {
 public:
  Ref<RectTransform> Fill;
  FIELDS(Behaviour, Fill)

  float Value = 0;

  virtual void SetProgress(float value);
};

/// The same in a bar whose upper and lower edges are curves.
class CurveProgressFill : public ProgressFill {
 public:
  AnimationCurve TopCurve, BottomCurve;
  FIELDS(ProgressFill, TopCurve, BottomCurve)

  void SetProgress(float value) override;
};

/// Keeps a button locked for some seconds of the wall clock, and says how many are left.
class TimeLeftLabel : public Behaviour {
 public:
  static constexpr std::string_view TemplateKey = "timeLeft", Placeholder = "{seconds}";

  Ref<LayoutElement> Display;  // higher while it counts
  Ref<Text> Label;
  Ref<Selectable> Button;
  std::int64_t Duration = 60;  // seconds
  FIELDS(Behaviour, Display, Label, Button, Duration)

  void Begin(std::int64_t duration);
  void Hide();
  void Refresh();
  std::int64_t Remaining() const { return remaining; }
  void SetRemaining(std::int64_t seconds);

  void Update() override { Refresh(); }

 private:
  std::int64_t startTime = 0;  // ticks
  std::int64_t remaining = 0;
};

/// Counts seconds of the game down, and tells when they are over.
class CountdownText : public Behaviour {
 public:
  float Duration = 0;
  EngineEvent<> OnFinished;
  LocalizedKey Format;  // with one placeholder
  Ref<Text> Label;      // may be none
  FIELDS(Behaviour, Duration, OnFinished, Format, Label)

  float Remaining = 0;

  void Begin() { Remaining = std::max(Remaining, Duration); }
  void Tick();

  void OnEnable() override { Begin(); }
  void Update() override { Tick(); }
};

}  // namespace game
