#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

/// To the entity of the dialog, when the player confirms.
struct CountsConfirmedEvent : EcsEvent, SharedMarker {
  explicit CountsConfirmedEvent(std::int64_t a = 0, std::int64_t b = 0) : B(b), A(a) {}
  std::int64_t B, A;
  FIELDS(EcsEvent, B, A)
};

/// Asks whether to exchange one amount for another.
class ConfirmCountsDialog : public PopupBase {
 public:
  LocalizedKey HintKey, CountKeyA{"items.counts.give"}, CountKeyB{"items.counts.get"};
  Ref<Text> CountTextA, CountTextB;
  Ref<GameObject> HintButton;     // the button that the hint points to
  Ref<RectTransform> HintTarget;  // position of the hint
  FIELDS(PopupBase, HintKey, CountKeyA, CountKeyB, CountTextA, CountTextB, HintButton, HintTarget)
  std::int64_t CountA = 0, CountB = 0;

  static Ref<ConfirmCountsDialog> Build(GameObject& object);
  using PopupBase::Show;
  void Show(std::int64_t countA, std::int64_t countB);
  void Confirm();
  void ShowHint();
};

}  // namespace game
