#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class InputField;
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// To the entity of the dialog.
struct CountsConfirmedEvent : EcsEvent, SharedMarker {
  explicit CountsConfirmedEvent(std::int64_t a = 0, std::int64_t b = 0) : B(b), A(a) {}
  std::int64_t B, A;
  FIELDS(EcsEvent, B, A)
};

/// Asks whether one amount is to be given for another.
class ConfirmCountsDialog : public PopupBase {
 public:
  LocalizedKey HintKey, CountKeyA{"items.counts.give"}, CountKeyB{"items.counts.get"};
  Ref<Text> CountTextA, CountTextB;
  Ref<GameObject> HintButton;     // that the hint points at
  Ref<RectTransform> HintTarget;  // where it stands
  FIELDS(PopupBase, HintKey, CountKeyA, CountKeyB, CountTextA, CountTextB, HintButton, HintTarget)
  std::int64_t CountA = 0, CountB = 0;

  static Ref<ConfirmCountsDialog> Build(GameObject& object);
  using PopupBase::Show;
  void Show(std::int64_t countA, std::int64_t countB);
  void Confirm();
  void ShowHint();
};

/// A question about an item, with its picture and its price.
class ItemInfoDialog : public DialogPopup {
 public:
  Ref<GameObject> ExtraObject;
  LocalizedKey TitleKey, SubtitleKeyA, ButtonKey, SubtitleKeyB;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(DialogPopup, ExtraObject, TitleKey, SubtitleKeyA, ButtonKey, SubtitleKeyB, Icon)

  static Ref<ItemInfoDialog> Build(GameObject& object);  // with an entity of its own
  /// With `useKey` the first caption is one of its two texts, otherwise the value with its unit.
  void Setup(std::string_view name, std::string_view message, std::string_view iconKey, double value, bool useKey,
             std::string_view unit, bool alternate);
  void SetIcon(std::string_view key);
};

/// A dialog that sounds when it opens.
class SoundDialogPopup : public DialogPopup {
 public:
  FIELDS(DialogPopup)
  void Open() override;
};

// On an entity that the player is still to be told of.
struct NoticeMarker : PlainComponent, SharedMarker {};
struct NoticeAltMarker : PlainComponent, SharedMarker {};
/// To the server, on that entity: the player takes what the notice offers.
struct NoticeConfirmEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(EcsEvent, Target)
};

/// Tells of something that the player has got.
class ItemNoticePopup : public Behaviour {
 public:
  static constexpr std::string_view VariantParam = "Variant";
  static constexpr EntityId OfferedItemId = -370755132;

  Ref<Text> TitleText, LineText, CountText, ValueText;
  Ref<Button> CloseButton;
  Ref<SpriteByKeyImage> Icon;
  std::string ValueFormat = "{0}";
  FIELDS(Behaviour, TitleText, LineText, CountText, ValueText, CloseButton, Icon, ValueFormat)
  std::shared_ptr<IEntity> Entity;

  static Ref<ItemNoticePopup> Build(GameObject& object);
  bool Show(IEntity& entity);  // whether the entity has one of the two markers
  void Close();
  void Confirm();
  void SetValue(std::int64_t value);

  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  bool started = false;
};

/// Its objects have a button each.
class ButtonPairPanel : public Behaviour {
 public:
  Ref<GameObject> ButtonA, ButtonB, ButtonC;
  FIELDS(Behaviour, ButtonA, ButtonB, ButtonC)

  void SetButtons(bool a, bool b);
  void SetInteractable(bool value);  // A and B
  void SetAVisible(bool value) { Offer(*ButtonA, value); }
  void SetCVisible(bool value) { Offer(*ButtonC, value); }
  bool IsAVisible() const { return ButtonA->ActiveSelf(); }
  bool IsCVisible() const { return ButtonC->ActiveSelf(); }

 private:
  static void Offer(GameObject& button, bool value);
};

/// Closes a popup at a click anywhere.
class CloseOnClick : public Behaviour {
 public:
  Ref<PopupBase> Target;
  FIELDS(Behaviour, Target)
  bool Blocked = false;

  void Block() { Blocked = true; }
  void Unblock() { Blocked = false; }
  void OnEnable() override { Unblock(); }
  void Update() override;
};

class TextValueView : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  void SetValue(const Boxed& value);  // InvalidCastError unless it is a text
};

/// A popup with two amounts that the player has gained.
class CounterLabels : public PopupBase, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  FIELDS(PopupBase, FirstText, SecondText)
  void SetValues(std::int64_t first, std::int64_t second, std::vector<Ref<Animator>> background = {});
};

/// A popup with a field that is empty again when it has gone.
class ItemPopupView : public PopupBase {
 public:
  Ref<InputField> Field;  // may be none
  FIELDS(PopupBase, Field)
  void FinishHide() override;
  void OpenLater() { StartCoroutine(OpenInNextFrame()); }

 private:
  Routine OpenInNextFrame();
};

}  // namespace game
