/*
 * Supplies small parts of the menu screens: price labels, fades, counters and tweens that sit on
 * UI objects, and two systems that turn entity events into changes of a view. The moving parts
 * keep their own progress and advance it in Update or through animator clips, so a caller only
 * starts them. Fading needs an order: AddFading prepares the object, and only then can HideThen
 * store an action for the end of the hiding clip to run.
 */
#include "menus/items/item_widgets.h"

#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "menus/store/payment/purchase_events.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/animation/clips.h"
#include "ui/layout/object_pair.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/text_popup.h"

namespace game {

std::string CompactAmountLabel::FormatCompact(std::int64_t amount) {
  return amount < 10'000'000 ? FormatNumber(amount) : FormatThousands(amount);
}

std::string CompactAmountLabel::FormatThousands(std::int64_t amount) {
  std::string suffixes;
  // Each pass cuts three digits without rounding and adds one suffix: 12,345,678 becomes 12,345
  // and then 12, written as 12KK.
  for (; amount >= 1000; amount /= 1000) suffixes += ThousandsSuffix;
  return FormatNumber(amount) + suffixes;
}

void CompactAmountLabel::Awake() { NormalColor = GetComponent<Graphic>()->Color(); }

void CompactAmountLabel::SetColor(const Color& color) {
  auto graphic = GetComponent<Graphic>();
  // The exchange stores the new colour and returns the old one. The graphic is repainted only if
  // it still showed that old colour, so a label in ShortageColor keeps it until the next Show.
  if (graphic->Color() == std::exchange(NormalColor, color)) graphic->SetColor(color);
}

void CompactAmountLabel::Show(std::int64_t value, std::int64_t total, std::int64_t balance) {
  auto label = GetComponent<Text>();
  label->SetColor(balance < value ? ShortageColor : NormalColor);
  label->SetContent(FormatCompact(value));
  Value = value;
  Total = total;
  // The full price appears only beside a different price: 80 of 100 shows both, while 100 of 100
  // or a total of 0 shows one.
  SetTotalVisible(total > 0 && value != total);
  SetTotalText(FormatCompact(total));
}

void CompactAmountLabel::SetTotalVisible(bool isVisible) const {
  if (TotalObject) TotalObject->SetActive(isVisible);
}
void CompactAmountLabel::SetTotalText(std::string_view text) const {
  if (TotalText) TotalText->SetContent(text);
}

void ScrollSmoother::Begin() {
  // Reset moves the bar to 0, so the target has to be read first.
  Target = Scrollbar->Value();
  Reset();
  Animating = true;
}
void ScrollSmoother::Reset() { Scrollbar->SetValue(0); }

void ScrollSmoother::Update() {
  if (!Animating) return;
  const float rest = Target - Scrollbar->Value();
  Animating = std::fabs(rest) >= 0.001f;  // steps of a tenth never arrive by themselves
  // Towards a Target of 1 the bar stands at 0.1, then 0.19, and jumps to the end once less than
  // 0.001 is left.
  Scrollbar->SetValue(Animating ? Scrollbar->Value() + rest * 0.1f : Target);
}

void CallbackRelay::Run() {
  // Calls a copy, so the action may replace Action while it runs. Action stays set for the next
  // call.
  if (auto action = Action) action();
}
void CallbackRelay::RunOnce() {
  // The field is emptied before the call, so an action can set its own successor without losing
  // it.
  if (auto action = std::exchange(OneTimeAction, nullptr)) action();
}

Ref<GameObject> CallbackRelay::AddFading(const Ref<GameObject>& object) {
  object->AddComponent<CallbackRelay>();
  object->AddComponent<CanvasGroup>();
  Controller& clips = object->AddComponent<Animator>()->Controller;
  clips.State("Shown", 0.2f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Hiding", 0.2f).On(HideTrigger).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(&CallbackRelay::Run);
  return object;
}

void CallbackRelay::HideThen(const Ref<GameObject>& object, std::function<void()> action) {
  auto relay = object->GetComponent<CallbackRelay>();
  relay->Action = std::move(action);
  auto animator = object->GetComponent<Animator>();
  if (!animator->IsActiveAndEnabled()) return relay->Run();
  // A show trigger that is still waiting could otherwise bring the object back after the fade.
  animator->ResetTrigger(ShowTrigger);
  animator->SetTrigger(HideTrigger);
}

void TriggerPanel::Show() {
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
  Shown->SetActive(true);
}

void CounterPanel::Show(std::int64_t value) {
  // Starting at -1 leaves a step to count even for the value 0.
  Counter->SetImmediate(-1);
  Counter->AnimateTo(value);
}

void TwoButtonPanel::Awake() {
  for (auto& button : {FirstButton, SecondButton}) button->OnClick.AddListener(this, &TwoButtonPanel::OnClick);
}

void RectFillTween::Restart() {
  ResetRects();
  Elapsed = 0;
}

void RectFillTween::Update() {
  Elapsed += Time::DeltaTime();
  // From Duration on the curve is read at 1, which also avoids dividing by a Duration of 0.
  Apply(Mathf::Clamp01(Curve.Evaluate(Elapsed < Duration ? Elapsed / Duration : 1)));
  if (Elapsed >= Duration) SetEnabled(false);
}

void RectFillTween::Apply(float share) {
  for (std::size_t i = 0; i < Targets.size(); ++i) {
    // The original offsets are recorded once, before the first write, and later calls scale these
    // instead of the current ones: 40 becomes 30 at a share of 0.25 and 0 at 1. They belong to the
    // targets by index, so Targets must keep its order.
    if (i == offsets.size()) offsets.push_back({Targets[i]->OffsetMin(), Targets[i]->OffsetMax()});
    Targets[i]->SetOffsetMin(offsets[i].From * (1 - share));
    Targets[i]->SetOffsetMax(offsets[i].To * (1 - share));
  }
}

void InteractableToggle::Set(const Ref<Component>& control, bool isOn) {
  control->GetComponent<Selectable>()->SetInteractable(isOn);
  control->GetComponent<CanvasGroup>()->Alpha = isOn ? 1 : 0.2f;
}

void LocalizedTextPopup::Show() { GetComponent<TextPopupView>()->ShowText(Key.Text()); }

namespace {

/// The markers on the view of an owned item: the first for one that is used up and not mounted, the second for any.
class TwinMarkerSystem : public EntityLookup {
 public:
  struct CountedNode : NodeWith<DualMarkerView> {
    Has<OwnedQuantityComponent> Counter;
  };
  struct NamedNode : NodeWith<TwinMarkerLabel> {
    Has<ItemTextComponent> Text;
  };

  TwinMarkerSystem() {
    On<&TwinMarkerSystem::Hide<NodeWith<DualMarkerView>>>();
    On<&TwinMarkerSystem::Hide<CountedNode>>();
    On<&TwinMarkerSystem::Show>();
    On<&TwinMarkerSystem::ShowName>();
  }

  template <class View>
  void Hide(ComponentRemovedEvent&, View& view) {
    if (view.Its->FirstMarker && view.Its->SecondMarker) view.Its->SetBothVisible(false);
  }
  void Show(ComponentAddedEvent&, CountedNode& item) {
    item.Its->SetFirstVisible(item.Counter->Quantity == 0 && !item.Entity->HasComponentOf<FlaggedMarker>());
    item.Its->SetSecondVisible(true);
  }
  void ShowName(ComponentAddedEvent&, NamedNode& item) { item.Its->Label->SetContent(item.Text->Name); }
};
INSTALL("MenuScreensInstaller.Install", 500, TwinMarkerSystem);

class ItemCardPanelSystem : public EntityLookup {
 public:
  using MenuNode = NodeWith<ScreenStateManager>;
  struct UserNode : NodeWith<CurrentUserComponent> {
    Has<SecondaryBalanceComponent> Balance;
  };

  ItemCardPanelSystem() {
    On<&ItemCardPanelSystem::Open>();
    On<&ItemCardPanelSystem::Close>();
  }

  void Open(ItemCardPanelEvent& request, Node&, All<MenuNode> menu, All<UserNode> user) {
    request.Panel = menu->Its->GetComponentInChildren<ItemCardPanel>(true);
    // The same panel serves every opening, so what the last one left visible is reset before it
    // shows.
    request.Panel->Offer->SetActive(true);
    request.Panel->Thanks->SetActive(false);
    if (user->Balance->Amount <= ItemCardPanel::LowBalance) request.Panel->SpendMore->SetActive(false);
    request.Panel->GetComponent<PopupBase>()->Show();
  }
  void Close(PurchaseClosedEvent&, Node&, All<MenuNode> menu) {
    if (auto panel = menu->Its->GetComponentInChildren<ItemCardPanel>(true)) panel->GetComponent<PopupBase>()->Close();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemCardPanelSystem);

}  // namespace

}  // namespace game
