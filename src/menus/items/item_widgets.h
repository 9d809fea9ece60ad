#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class RectTransform;
class Scrollbar;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class ItemCardGrid;

/// A price in few characters, on the text of its object; red when the player cannot pay it.
class CompactAmountLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ThousandsSuffix = "K";

  Color ShortageColor = Color::Red;
  Ref<GameObject> TotalObject;  // the price before a reduction; both may be none
  Ref<Text> TotalText;
  bool IsSecondary = false;  // its currency
  FIELDS(Behaviour, ShortageColor, TotalObject, TotalText, IsSecondary)
  Color NormalColor = Color::White;
  std::int64_t Value = 0, Total = 0;

  static std::string FormatCompact(std::int64_t amount);  // in full below ten million
  static std::string FormatThousands(std::int64_t amount);
  void Show(std::int64_t value, std::int64_t total, std::int64_t balance);
  void SetTotalVisible(bool isVisible) const;
  void SetTotalText(std::string_view text) const;
  void SetColor(const Color& color);  // a warning stays
  void Awake() override;
};

/// Leads a scroll bar from 0 to where it stood.
class ScrollSmoother : public Behaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;
  FIELDS(Behaviour, Scrollbar)
  bool Animating = false;
  float Target = 0;

  void Begin();
  void Reset();
  void Update() override;
};

/// Lets the end of a clip call whatever code has asked for.
class CallbackRelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void()> Action, OneTimeAction;

  void Run();
  void RunOnce();
  /// Makes the object fade in when it appears or is told to, and out before the relay runs.
  static Ref<GameObject> AddFading(const Ref<GameObject>& object);
  /// Sets the action, and fades the object out. Of one that cannot play its clip the action runs at once.
  static void HideThen(const Ref<GameObject>& object, std::function<void()> action);
};

/// It has an animator.
class TriggerPanel : public Behaviour {
 public:
  Ref<GameObject> Shown;
  FIELDS(Behaviour, Shown)
  void Show();
};

class CounterPanel : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  FIELDS(Behaviour, Counter)
  void Show(std::int64_t value);  // always counts up to it
};

class TwoButtonPanel : public Behaviour {
 public:
  Ref<Button> FirstButton, SecondButton;
  FIELDS(Behaviour, FirstButton, SecondButton)
  virtual void OnClick() = 0;
  void Awake() override;
};

/// Grows rectangles to the edges of their parents, whenever it is enabled.
class RectFillTween : public Behaviour {
 public:
  float Duration = 1;  // seconds
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  std::vector<Ref<RectTransform>> Targets;
  FIELDS(Behaviour, Duration, Curve, Targets)
  float Elapsed = 0;

  void Restart();
  void ResetRects() { Apply(0); }
  void OnEnable() override { Restart(); }
  void Update() override;

 private:
  struct OffsetPair {
    Vector2 From, To;  // the offsets of the lower left and the upper right corner
  };
  void Apply(float share);

  std::vector<OffsetPair> offsets;
};

struct InteractableToggle {
  static void Set(const Ref<Component>& control, bool isOn);  // it fades while it is off
};

/// A TextPopupView stands beside it.
class LocalizedTextPopup : public Behaviour {
 public:
  LocalizedKey Key;
  FIELDS(Behaviour, Key)
  void Show();
};

/// Beside a DualMarkerView: the name of its item.
class TwinMarkerLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Beside the grid of cards: its parts that depend on how it is opened.
class ItemCardPanel : public Behaviour {
 public:
  static constexpr std::int64_t LowBalance = 800;
  Ref<GameObject> Offer, Thanks, SpendMore;  // the last is hidden from a player with a low second balance
  FIELDS(Behaviour, Offer, Thanks, SpendMore)
};
/// Opens it, whoever it is sent to.
struct ItemCardPanelEvent : EcsEvent {
  Ref<ItemCardPanel> Panel;  // the answer
};

}  // namespace game
