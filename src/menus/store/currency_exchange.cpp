/*
 * Lets the player trade the secondary currency for the primary one, with two linked number fields
 * and a confirmation window. A typed amount goes through Follow into the other field and then
 * through Revalidate, which decides whether the button works and which obstacle is shown. Confirm
 * hands the amount to ConfirmSpendPanel, which sends SpendConfirmedEvent to the user's entity.
 * ExchangeRequestSystem then marks the user's purchase as pending and clears the forms. Update
 * watches that mark and validates again when it comes or goes.
 */
#include "menus/store/currency_exchange.h"

#include "framework/system.h"
#include "menus/items/pending_purchase.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/card_frame.h"
#include "menus/store/payment/input_formatters.h"
#include "menus/store/store_dialog.h"
#include "menus/store/store_screen.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/popup_window.h"
#include "ui/text_input/form_keys.h"

namespace game {

namespace {

constexpr int LongestAmount = 9;  // digits

// The result of the parse is not checked here. Validate and Confirm treat an amount below 1 as no
// amount.
std::int64_t AmountIn(std::string_view text) {
  std::int64_t amount = 0;
  TryParseInt64(text, amount);
  return amount;
}

// A rate of 0 makes the division in OnReceiveChanged infinite or NaN, and C++ does not define the
// conversion of such a float to an integer, so it becomes 0 here.
std::int64_t Whole(float amount) { return std::isfinite(amount) ? TruncToInt64(amount) : 0; }
// Fractions are cut off: at a rate of 2.5, spending 3 gives 7.5, and the player receives 7.
std::int64_t ReceivedFor(std::int64_t spend) { return Whole(static_cast<float>(spend) * ExchangeRate()); }

// A new counter shows the balance at once, and later changes are animated. UserNode needs
// CurrentUserComponent too, so balances of other entities do not reach the counters.
class BalanceCounterSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<SecondaryBalanceComponent> Balance;
  };
  using CounterNode = NodeWith<BalanceCounter>;

  BalanceCounterSystem() {
    On<&BalanceCounterSystem::Show>();
    On<&BalanceCounterSystem::Count>();
  }
  void Show(ComponentAddedEvent&, CounterNode& view, All<UserNode> user) {
    view.Its->Counter->SetValue(user->Balance->Amount);
  }
  void Count(BalanceChangedEvent&, UserNode& user, Each<All<CounterNode>> view) {
    view->Its->Counter->AnimateTo(user.Balance->Amount);
  }
};
INSTALL("StoreInstaller.Install", 500, BalanceCounterSystem);

/// Clears the form after the player has confirmed an exchange.
class ExchangeRequestSystem : public EntityLookup {
 public:
  ExchangeRequestSystem() { On<&ExchangeRequestSystem::Begin>(); }

  void Begin(SpendConfirmedEvent&, NodeWith<CurrentUserComponent>& user,
             All<NodeList<NodeWith<CurrencyExchangePanel>>> forms) {
    // The mark must be set before the forms are cleared: Clear ends with Revalidate, which reads
    // the mark and then keeps the button off.
    PendingPurchaseComponent::Begin(*user.Entity);
    for (auto& form : forms) form.Its->Clear();
  }
};
INSTALL("StoreInstaller.Install", 500, ExchangeRequestSystem);

/// Adds a line with a caption, an amount and the sign of the currency. Returns the text for the amount.
Ref<Text> AddAmount(GameObject& panel, std::string_view name, std::string_view caption, bool isSecondary) {
  const Ref<Text> amount = CardFrame::AddFact(panel, name, caption);
  // The sign belongs in the same line as the amount, so it is added to the parent of the text that
  // AddFact returned.
  CardFrame::AddSign(*amount->GetTransform()->Parent()->GetGameObject(), isSecondary ? "gem" : "coin",
                     isSecondary ? UiSurface::Gems : UiSurface::Coins);
  return amount;
}

// The form must have its own entity, because BalanceCounterSystem finds counters through their
// entities.
void AddBalance(GameObject& form) {
  const Ref<DeltaCounterView> counter = form.AddComponent<DeltaCounterView>();
  counter->Label = AddAmount(form, "Balance", "store.youHave", true);
  form.AddComponent<BalanceCounter>()->Counter = counter;
}

void BuildExchange(MenuScene& scene) {
  // The confirmation is built among the popups and not inside the form, so hiding the form does
  // not hide it. OnDisable closes it for that reason.
  CurrencyExchangePanel::Build(StoreScreen::Page(scene, StoreTab::Exchange), ConfirmSpendPanel::Build(*scene.Popups));
}
MENU_PART(610, BuildExchange);

}  // namespace

// Writing a new rate through this reference does not update a form that is already filled in;
// FollowRate does that.
float& ExchangeRate() { return StorePriceDivisor::Value; }

Ref<ConfirmSpendPanel> ConfirmSpendPanel::Build(GameObject& parent) {
  const Ref<GameObject> frame = Ui::Hidden(parent, "ConfirmSpend", [](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {}, {480, 0});
    MakeWindow(object);
    FitHeight(object);
    Controller& clips = object.AddComponent<platform::Animator>()->Controller;
    clips.State("Open").When(StateBool);
    // The Closed state deactivates the window, so Close only clears the flag, while Open has to
    // activate the object itself.
    clips.State("Closed").Unless(StateBool).Deactivate();
    const Ref<ConfirmSpendPanel> panel = object.AddComponent<ConfirmSpendPanel>();
    Ui::Title(object, "Title", "store.exchangeQuestion");
    panel->CountLabel = AddAmount(object, "Count", "store.youGive", true);
    panel->PriceLabel = AddAmount(object, "Price", "store.received", false);
    Ui::MakeMain(Ui::Action(object, "Confirm", "store.exchange", panel, &ConfirmSpendPanel::Confirm));
    Ui::Action(object, "Cancel", "store.cancel", panel, &ConfirmSpendPanel::Close);
  });
  return frame->GetComponent<ConfirmSpendPanel>();
}

// `count` is what the player gives and `price` is what the player receives. Only `count` is kept
// for the event; `price` is just shown.
void ConfirmSpendPanel::Open(IEntity& entity, std::int64_t count, std::int64_t price) {
  target = entity.Share();
  spent = count;
  BackOverride::Take(this, &ConfirmSpendPanel::Close);
  GetComponent<platform::Animator>()->SetBool(StateBool, true);
  GetGameObject()->SetActive(true);
  PriceLabel->SetContent(NumberText::FormatLong(price));
  CountLabel->SetContent(NumberText::FormatLong(count));
}

void ConfirmSpendPanel::Close() {
  target = nullptr;
  BackOverride::Leave(*this);
  GetComponent<platform::Animator>()->SetBool(StateBool, false);
}

void ConfirmSpendPanel::Confirm() {
  // Close resets target, so it is copied first. A second click while the window is closing finds
  // no target and sends nothing.
  const std::shared_ptr<IEntity> payer = target;
  Close();
  SpendConfirmedEvent confirmed;
  confirmed.Count = spent;
  if (payer) EngineAccess::SendEvent(confirmed, *payer);
}

Ref<CurrencyExchangePanel> CurrencyExchangePanel::Build(GameObject& parent,
                                                        const Ref<ConfirmSpendPanel>& confirmation) {
  const Ref<GameObject> form = Ui::Child(parent, "Form", [&](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {}, {480, 0});
    UiSurface::Window(object);
    BoxLayout::Stack(object, Gap::Groups);
    FitHeight(object);
    Ui::OwnEntity(object);
    object.AddComponent<TabNavigation>();
    const Ref<CurrencyExchangePanel> panel = object.AddComponent<CurrencyExchangePanel>();
    panel->ConfirmPanel = confirmation;
    Ui::Title(object, "Title", "store.exchangeTitle");
    AddBalance(object);
    const auto addInput = [&](std::string_view name, std::string_view caption, int limit = 0) {
      Ui::Label(object, FormatText("{0}Caption", name), caption)->SetColor(UiSurface::QuietText);
      const Ref<InputField> input = Ui::Input(object, name, caption, limit);
      input->GetGameObject()->AddComponent<DigitsOnlyFilter>();
      return input;
    };
    panel->SpendInput = addInput("Spend", "store.spend", LongestAmount);
    panel->SpendInput->OnValueChanged.Wire(panel, &CurrencyExchangePanel::OnSpendChanged);
    panel->ReceiveInput = addInput("Receive", "store.receive");
    panel->ReceiveInput->OnValueChanged.Wire(panel, &CurrencyExchangePanel::OnReceiveChanged);
    // Typing in this field may leave an amount that no whole spend gives. At a rate of 3, typing
    // 10 puts 3 into SpendInput, and when editing ends, Recompute turns the 10 into 9.
    panel->ReceiveInput->OnEndEdit.Wire(panel, &CurrencyExchangePanel::Recompute);
    panel->Obstacle = Ui::Label(object, "Obstacle");
    panel->Obstacle->SetColor(UiSurface::Warning);
    // The fixed height keeps the form from changing its size when the message appears or
    // disappears.
    BoxLayout::KeepHeight(*panel->Obstacle->GetGameObject(), 24);
    const Ref<Button> confirm =
        Ui::MakeMain(Ui::Action(object, "Confirm", "store.exchange", panel, &CurrencyExchangePanel::Confirm));
    panel->Animator = EnableByFlag(confirm, StateBool);
  });
  return form->GetComponent<CurrencyExchangePanel>();
}

void CurrencyExchangePanel::CloseConfirmation() const {
  if (ConfirmPanel && ConfirmPanel->IsActiveAndEnabled()) ConfirmPanel->Close();
}

void CurrencyExchangePanel::OnDisable() {
  CloseConfirmation();
  // Clear uses both inputs without checking them.
  if (SpendInput && ReceiveInput) Clear();
}

void CurrencyExchangePanel::OnEnable() {
  // OnDisable empties the inputs, so a reopened form starts with DefaultSpend again. FillDefault
  // does nothing if an amount is present, so the validation is called separately.
  FillDefault();
  Revalidate();
}

bool CurrencyExchangePanel::IsExchanging() { return PendingPurchaseComponent::IsOn(CurrentUser::Entity()); }

void CurrencyExchangePanel::Update() {
  const bool isExchanging = IsExchanging();
  // The pending state is polled, and std::exchange stores the new state while it returns the old
  // one, so the form is validated only in the frame of a change.
  if (std::exchange(wasExchanging, isExchanging) != isExchanging) Revalidate();
}

void CurrencyExchangePanel::Recompute() {
  if (!SpendInput->Text().empty()) OnSpendChanged(std::string(SpendInput->Text()));
}

void CurrencyExchangePanel::FollowRate() {
  Recompute();
  CloseConfirmation();
}

// Writes the converted amount into the other input. If that change calls back into this method,
// busy makes it return at once; otherwise the inputs would keep rewriting each other, and rounding
// could change the number while the player types it. ScopeExit resets the flag on every way out.
void CurrencyExchangePanel::Follow(InputField& other, std::int64_t amount) {
  if (std::exchange(busy, true)) return;
  ScopeExit done([this] { busy = false; });
  other.SetText(FormatNumber(amount));
  Revalidate();
}

void CurrencyExchangePanel::OnReceiveChanged(const std::string& text) {
  Follow(*SpendInput, Whole(static_cast<float>(AmountIn(text)) / ExchangeRate()));
}
void CurrencyExchangePanel::OnSpendChanged(const std::string& text) {
  Follow(*ReceiveInput, ReceivedFor(AmountIn(text)));
}

void CurrencyExchangePanel::SetReceive(std::int64_t amount) {
  ReceiveInput->SetText(FormatNumber(amount));
  // Called directly, so that SpendInput follows even if setting the text has raised no change
  // event.
  OnReceiveChanged(FormatNumber(amount));
}

void CurrencyExchangePanel::SetSpend(std::int64_t amount) {
  SpendInput->SetText(FormatNumber(amount));
  Recompute();
}

void CurrencyExchangePanel::FillDefault() {
  if (SpendInput->Text().empty()) SetSpend(DefaultSpend);
}

void CurrencyExchangePanel::Revalidate() const {
  Validate(AmountIn(ReceiveInput->Text()), AmountIn(SpendInput->Text()));
}

void CurrencyExchangePanel::Validate(std::int64_t receive, std::int64_t spend) const {
  // An inactive form can be skipped because OnEnable validates it again.
  if (!GetGameObject()->ActiveInHierarchy()) return;
  const std::shared_ptr<IEntity> user = CurrentUser::Entity();
  const auto* balance = user ? user->TryGetComponentOf<SecondaryBalanceComponent>() : nullptr;
  if (!balance) return Animator->SetBool(StateBool, false);  // the game may end while the player types an amount
  const bool isExchanging = IsExchanging(), isAmount = receive >= 1 && spend >= 1;
  const bool isEmpty = ReceiveInput->Text().empty() && SpendInput->Text().empty();
  // With 100 to spend and a balance of 70, 30 are missing. Zero or less means that the balance is
  // enough.
  const std::int64_t missing = spend - balance->Amount;
  Animator->SetBool(StateBool, isAmount && missing <= 0 && !isExchanging);
  // The first reason that applies is shown. The pending exchange comes first because the inputs
  // are empty by then, which would otherwise hide the message. At a rate of 0.5, spending 1 gives
  // 0, which counts as too little.
  Obstacle->SetContent(isExchanging  ? Localization::Get("store.stillPaying")
                       : isEmpty     ? ""
                       : !isAmount   ? Localization::Get("store.exchangeTooLittle")
                       : missing > 0 ? FormatText(Localization::Get("items.purchase.secondary_shortfall"),
                                                  NumberText::FormatLong(missing))
                                     : "");
}

void CurrencyExchangePanel::Clear() {
  // Without the flag, emptying one input would write a converted number into the other.
  busy = true;
  ReceiveInput->SetText("");
  SpendInput->SetText("");
  busy = false;
  Revalidate();
}

void CurrencyExchangePanel::Confirm() const {
  const std::int64_t spend = AmountIn(SpendInput->Text());
  // The received amount is calculated again from `spend` and not read from its input, so the
  // window shows what this amount gives at the current rate. A current user must exist here.
  if (spend >= 1) ConfirmPanel->Open(*CurrentUser::Entity(), spend, ReceivedFor(spend));
}

REGISTER(CurrencyRateComponent);

void CurrencyRateComponent::OnReplace(IEntity& user) { EngineAccess::SendEvent(CurrencyRateChangedEvent(), user); }

}  // namespace game
