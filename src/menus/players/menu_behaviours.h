#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "platform/machine/input.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/gui.h"

namespace platform {
class Animator;
class AudioSource;
struct PointerEventData;
class Text;
}  // namespace platform

namespace game {

class DragItem;
class DropSlot;
class EntityBehaviour;
class EntityBoundView;
class FillBar;
class IEntity;
class IInputService;
class ITimeSource;
class RevealBar;

/// To the target of a DelayedTextEvent.
struct TextSettledEvent : EcsEvent {};

/// Tells an entity when the text of the input on its object has stopped changing.
class DelayedTextEvent : public Behaviour {
 public:
  static inline Injected<ITimeSource> Clock;

  float Delay = 0.5f;  // seconds
  FIELDS(Behaviour, Delay)

  void Bind(IEntity& entity);
  void StartTimer();
  void Update() override;

 private:
  std::shared_ptr<IEntity> target;
  std::optional<float> startTime;
};

/// To the target of a KeyActionPanel.
struct PanelKeyEvent : EcsEvent {};

/// A panel that tells an entity when the player presses the key of the overview.
class KeyActionPanel : public Behaviour, public GuiListener {
 public:
  static inline Injected<IInputService> Input;

  Ref<GameObject> Root, FadeObject, PartA, PartB, Extra;
  bool ShowPartA = false, ShowPartB = false;
  FIELDS(Behaviour, Root, FadeObject, PartA, PartB, Extra, ShowPartA, ShowPartB)
  std::shared_ptr<IEntity> Target;

  void Show();
  void Hide();
  void OnGUI() override;
};

/// Two numbers and a bar.
class DualCounterWidget : public Behaviour {
 public:
  static constexpr std::string_view FirstFlag = "Active", SecondFlag = "Lit", ThirdFlag = "Full", Trigger = "Pulse";

  Ref<FillBar> Bar;
  Ref<Text> TextA, TextB;  // the second has the widget's animator beside it
  Ref<Animator> TriggerAnimator;
  bool FlagA = false, FlagB = false;
  FIELDS(Behaviour, Bar, TextA, TextB, TriggerAnimator, FlagA, FlagB)
  std::int32_t CountA = 0, CountB = 0;
  bool State = false;

  void SetCountA(std::int32_t count);
  void SetCountB(std::int32_t count);
  void Reset();
  float Fill() const;
  void SetFill(float value);
  void SetState(bool flag);
  void ApplyFlags();
  void SetBool(std::string_view name, bool flag);
  void PlayTrigger();
};

/// On the prefab of a launcher.
class ArgumentReceiver : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::vector<Boxed> Arguments;
  EngineEvent<const std::vector<Boxed>&> Launched;
};

/// Hands the arguments over when its object is shown for the first time.
class ArgumentBuilder : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Start() override;
};

/// A copy of the registered prefab that waits, with its arguments, to be shown.
class PrefabLauncher {
 public:
  static PerRun<Ref<GameObject>> Prefab;

  explicit PrefabLauncher(std::vector<Boxed> arguments) : instance(Create(std::move(arguments))) {}
  Ref<GameObject> Show() const;
  static Ref<GameObject> Create(std::vector<Boxed> arguments);
  static void Attach(ArgumentReceiver& receiver, std::vector<Boxed> arguments);

 private:
  Ref<GameObject> instance;
};

/// Fills a row of bars, one after the other, each with a step of the total.
struct SegmentReveal {
  std::vector<Ref<RevealBar>> Bars;
  std::vector<float> StartFractions;
  float Delay = 0;  // seconds
  std::int64_t Total = 0, Step = 1;
};
Routine SegmentRevealRoutine(SegmentReveal reveal, int startIndex);

/// Scales its object with the height of the canvas.
class CanvasHeightScaler : public Behaviour {
 public:
  std::int32_t ReferenceHeight = 1080;
  float DesignWidth = 1920, DesignHeight = 1080;
  FIELDS(Behaviour, ReferenceHeight, DesignWidth, DesignHeight)

  void Update() override;
};

/// Plays one of its sounds, never two at once.
class RandomSound : public Behaviour, public IComponent, public IPointerClickHandler {
 public:
  std::vector<Ref<AudioSource>> Sources;
  FIELDS(Behaviour, Sources)

  void Play();
  void OnPointerClick(PointerEventData*) override { Play(); }

 private:
  Ref<AudioSource> current;
};

/// Prints what the framework holds when a key is released.
class FrameworkReportKey : public Behaviour {
 public:
  static constexpr KeyCode Key = KeyCode::F12;

  FIELDS(Behaviour)

  void Update() override;
};

struct AngleValue {
  float Angle = 0, Value = -1;

  void SetAngle(float degrees);
};

struct ViewTuning : Behaviour {
  float Scale = 1, MinScale = 0.67f, MaxScale = 1.25f, Speed = 5, Angle = 90;
  FIELDS(Behaviour, Scale, MinScale, MaxScale, Speed, Angle)
};

struct GridTuning : Behaviour {
  float CellSize = 20, Pitch = 30, Delay = 1;
  FIELDS(Behaviour, CellSize, Pitch, Delay)
};

struct DragSwap {
  /// The target's own item, if any, goes to the origin.
  static void SwapIfDifferent(const Ref<DropSlot>& origin, const Ref<DropSlot>& target, const Ref<DragItem>& item);
};

/// Makes all its views show one entity.
class ViewBinder : public Behaviour {
 public:
  std::vector<Ref<EntityBoundView>> Views;
  FIELDS(Behaviour, Views)

  void BindAll(IEntity& entity) const;
};

}  // namespace game
