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

/// Shows the state of a control: under the pointer, pressed, chosen, locked or disabled.
class ControlLook : public Behaviour,
                    public IPointerEnterHandler,
                    public IPointerExitHandler,
                    public IPointerDownHandler,
                    public IPointerUpHandler {
 public:
  std::vector<Ref<Graphic>> Words;     // texts and icons on the control
  std::vector<Ref<GameObject>> Pages;  // the control is chosen while one of these is visible
  bool IsChosen = false, IsLocked = false;
  bool IsTab = false;  // the text is quiet unless the tab is chosen or under the pointer
  bool HasBar = true;  // shows a bar while the control is chosen
  FIELDS(Behaviour, Words, Pages, IsChosen, IsLocked, IsTab, HasBar)

  static constexpr float BarHeight = 4, Faint = 0.4f;

  static Ref<ControlLook> AddTo(GameObject& control, std::vector<Ref<Graphic>> words = {});
  static void SetChosen(const Component& control, bool value);  // does nothing if the control has no ControlLook
  // Controllers for the animator on the same object. While the flag is set, `ClipsFor` makes the control look chosen,
  // and `WarningClips` gives it the warning colour.
  static Controller ClipsFor(std::string_view flag);
  static Controller WarningClips(std::string_view flag);

  void OnPointerEnter(PointerEventData*) override { isUnderPointer = true; }
  void OnPointerExit(PointerEventData*) override { isUnderPointer = isPressed = false; }
  void OnPointerDown(PointerEventData*) override { isPressed = true; }
  void OnPointerUp(PointerEventData*) override { isPressed = false; }
  void OnDisable() override { isUnderPointer = isPressed = false; }
  void Update() override;

 private:
  /// Shows a temporary colour, and remembers the colour that other code gave to the graphic.
  class Paint {
   public:
    Color OwnOf(const Graphic& graphic);
    void Show(Graphic& graphic, const Color& color);

   private:
    Color own, shown;
  };

  bool IsPointedAt() const;  // under the pointer, or selected with the keyboard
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
