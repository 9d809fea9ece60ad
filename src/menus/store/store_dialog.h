#pragma once

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/color_palette.h"

namespace game {

// Parameters of the store's animators.
inline constexpr std::string_view CloseTrigger = "Close";
inline constexpr std::string_view StateBool = "State", ValidBool = "Valid";  // ValidBool: the input can be sent
inline constexpr std::string_view ErrorBool = "Error";                       // the server has refused the input

inline constexpr std::string_view ColorTagFormat = "<color=#{0}>{1}</color>";

/// A window of the store. It fades out when it closes, and ignores clicks meanwhile.
class StoreDialog : public Behaviour {
 public:
  using Action = std::function<void()>;
  using Requires = Needs<CanvasGroup, Animator>;
  FIELDS(Behaviour)

  /// Builds a hidden dialog in the middle of the parent. The children of the dialog form a column.
  template <class T>
  static Ref<T> Build(GameObject& parent, std::string_view name, const std::function<void(T&, GameObject&)>& build) {
    const Ref<GameObject> frame = BuildFrame(parent, name);
    const Ref<T> dialog = frame->AddComponent<T>();
    build(*dialog, *frame);
    return dialog;
  }
  static Controller Clips();
  bool IsOpen() const;  // false while the dialog fades out

 protected:
  void Appear();  // also works while the dialog fades out
  void FadeOut();
  void Leave(Action then);  // releases the back action and fades out, then calls `then`

  template <class C, class... P>
  Action Calling(void (C::*method)(P...), std::remove_cvref_t<P>... arguments) {
    return [=, self = Ref<C>(static_cast<C*>(this))] {
      if (self) (*self.*method)(arguments...);
    };
  }

 private:
  static Ref<GameObject> BuildFrame(GameObject& parent, std::string_view name);
};

/// Adds an animator that enables the button while the flag is set.
Ref<Animator> EnableByFlag(const Ref<Button>& button, std::string_view flag);

PaletteColorRef StoreColour(const Color& color);
const std::string& AmountSuffix();  // the sign of the secondary currency
std::string Coloured(const PaletteColorRef& colour, std::string_view text);

}  // namespace game
