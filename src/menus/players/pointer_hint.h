#pragma once

#include "framework/component.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

/// A bubble that points at an object.
class HintBubble : public Behaviour {
 public:
  static constexpr float Width = 440;
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
  void Show(bool isModal);
  void Hide();
  bool IsModal = false;
  std::function<void()> OnHidden;  // called once, then cleared
};

/// Shows an explanation at a position in world space, until the next click outside. Mode 0 explains the buttons of a
/// friend, mode 1 explains that a party is full.
class PointerHint : public Behaviour, public IComponent, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  Ref<GameObject> AnchorA, AnchorB;  // targets of the bubble in mode 0 and 1
  Ref<HintBubble> Bubble;
  Ref<Text> Label;
  LocalizedKey CaptionA, CaptionB;  // texts in mode 0 and 1
  FIELDS(Behaviour, AnchorA, AnchorB, Bubble, Label, CaptionA, CaptionB)

  bool PointerOver = false;

  void ShowAt(const Vector3& position, const Vector2& pivot, int mode);
  void SetMode(int mode);
  void Hide() { Bubble->Hide(); }
  void OnPointerEnter(PointerEventData*) override { PointerOver = true; }
  void OnPointerExit(PointerEventData*) override { PointerOver = false; }
  void Update() override;
};

class PointerHintAnchor : public Behaviour, public IComponent {
 public:
  Ref<Transform> Place;
  FIELDS(Behaviour, Place)
  Vector3 Position() const { return Place->Position(); }
};

}  // namespace game
