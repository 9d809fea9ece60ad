#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Controller;
class Graphic;
class Selectable;
}  // namespace platform

namespace game {

/// Shows how the control on its object stands: under the pointer, pressed, chosen, locked or off.
class ControlLook : public Behaviour,
                    public IPointerEnterHandler,
                    public IPointerExitHandler,
                    public IPointerDownHandler,
                    public IPointerUpHandler {
 public:
  std::vector<Ref<Graphic>> Words;     // texts and icons on it
  std::vector<Ref<GameObject>> Pages;  // it is chosen while one of these shows
  bool IsChosen = false, IsLocked = false;
  bool IsTab = false;  // its words are quiet until it is chosen
  bool HasBar = true;  // while it is chosen; others have a mark of their own
  FIELDS(Behaviour, Words, Pages, IsChosen, IsLocked, IsTab, HasBar)

  static constexpr float BarHeight = 4, Faint = 0.4f;

  static Ref<ControlLook> AddTo(GameObject& control, std::vector<Ref<Graphic>> words = {});
  static void SetChosen(const Component& control, bool value);  // of the look beside it, if there is one
  // Of an animator beside it: while the flag is set it is chosen, or its surface warns.
  static Controller ClipsFor(std::string_view flag);
  static Controller WarningClips(std::string_view flag);

  void OnPointerEnter(PointerEventData*) override { isUnderPointer = true; }
  void OnPointerExit(PointerEventData*) override { isUnderPointer = isPressed = false; }
  void OnPointerDown(PointerEventData*) override { isPressed = true; }
  void OnPointerUp(PointerEventData*) override { isPressed = false; }
  void OnDisable() override { isUnderPointer = isPressed = false; }
  void Update() override;

 private:
  /// A colour that others give, and that another one covers for a time.
  class Paint {
   public:
    Color OwnOf(const Graphic& graphic);
    void Show(Graphic& graphic, const Color& color);

   private:
    Color own, shown;
  };

  bool IsPointedAt() const;  // by the pointer, or by the keys that move the selection
  bool IsNowChosen();
  void Fade(bool isOff);
  void ShowMark(Ref<GameObject>& mark, bool isShown, std::string_view name, void (*build)(GameObject&));

  Ref<Selectable> control;
  Ref<GameObject> bar, lock;
  Paint face;
  std::vector<Paint> words;
  bool isUnderPointer = false, isPressed = false;
};

}  // namespace game
