/*
 * Sells the user a new name, shows the current name with the mail address, and opens the popups of
 * the account page. Typing in the popup blocks the buy button; once the text settles, the name
 * goes to the server, and only a positive verdict on the very text in the field unblocks it.
 * Buying sends the name with its price, and the result event then updates the popup and the
 * labels. Price, balance, free change and lock are components on the user's entity, which the
 * handlers read afresh each time instead of keeping copies.
 */
#include "menus/account/name_change.h"

#include "account/login/form_state.h"
#include "account/login/name_check.h"
#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/account/account_page.h"
#include "menus/account/user_level_view.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/navigation/store_tabs.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/application.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/color_palette.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_labels.h"
#include "ui/numbers/stat_value_label.h"
#include "ui/popups/colored_value_message.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/slot_hint_message.h"
#include "ui/text/color_tags.h"
#include "ui/text/text_label_adapter.h"
#include "ui/text/tinted_label.h"
#include "ui/text_input/delayed_text_event.h"
#include "ui/text_input/text_input_events.h"

namespace game {

REGISTER(NameChangePriceComponent);
REGISTER(FreeNameChangeComponent);
REGISTER(NameChangeLockComponent);
REGISTER(OfferPurchaseEvent);
REGISTER(OfferIdEvent);

// Builds a template that still contains the placeholders, then hands the values to the label. With
// a second value, `FirstColoured` gives three lines: the first value, the caption and the coloured
// second value. `SecondThenFirst` leaves the first of these lines empty, and `SecondPlain` has no
// third line, so there the second value appears only if the caption contains its placeholder.
void OfferValueView::Compose(std::string_view first, const std::string* second) const {
  const auto coloured = [&](std::string_view text) {
    return FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(Colour), text);
  };
  const auto described = [&](std::string_view placeholder) {
    // Only the placeholder inside the caption is coloured, not the caption itself. A caption
    // "Mail" stays "Mail" with a `Count` of 0 and becomes "Mail (3)" with 3.
    const std::string caption = ReplaceAll(CaptionKey.Text(), placeholder, coloured(placeholder));
    return Count == 0 ? caption : FormatText("{0} ({1})", caption, Count);
  };
  const std::string value(StatValueLabel::ValuePlaceholder), other(StatValueLabel::SecondPlaceholder);
  switch (Variant) {
    case Style::FirstColoured:
      Label->Template = second ? value + "\n" + described(value) + "\n" + coloured(other) : value;
      break;
    case Style::SecondThenFirst:
      Label->Template = second ? "\n" + described(value) + "\n" + coloured(other) : described(other);
      break;
    case Style::SecondPlain:
      Label->Template = second ? value + "\n" + described(other) : value;
      break;
  }
  if (second) Label->SecondText = *second;
  // Comes last, when the template and the second text already belong to the new values.
  Label->SetText(first);
}

namespace {

/// Sells a new name to the player, and opens the popups of the account page.
class OfferPurchaseSystem : public EntityLookup {
 public:
  struct BuyerNode : UserEntity {
    Has<NameChangePriceComponent> Price;
    Has<SecondaryBalanceComponent> Balance;
  };
  struct PopupNode : Node {
    Has<OfferPurchaseView> View;
    Has<ColoredValueMessage> Popup;

    // The check, the purchase and the comparison with the verdict all use this trimmed text, so
    // spaces around a name cannot make them disagree.
    std::string Item() const { return Trim(Popup->InputField->Text()); }
  };

  struct ValueNode : Node {
    Has<OfferValueView> View;
  };
  // Matches when the view and the mail address are on one entity, which `ViewOfUser` brings about
  // by attaching the view to the user.
  struct MailValueNode : ValueNode {
    Has<KnownTextComponent> Mail;
  };

  OfferPurchaseSystem() {
    On<&OfferPurchaseSystem::ShowOffer>();
    On<&OfferPurchaseSystem::ShowBalance>();
    On<&OfferPurchaseSystem::TryPurchase>();
    On<&OfferPurchaseSystem::OnPurchaseResult>();
    On<&OfferPurchaseSystem::ForgetVerdict>();
    On<&OfferPurchaseSystem::SendIdAndMark>();
    On<&OfferPurchaseSystem::ClearMark>();
    On<&OfferPurchaseSystem::ComposeValue>();
    On<&OfferPurchaseSystem::ForgetMail>();
    On<&OfferPurchaseSystem::OpenLink>();
    On<&OfferPurchaseSystem::ShowPopup<MailPopupRequest, MailPopup>>();
    On<&OfferPurchaseSystem::ShowPopup<CodePopupRequest, CodePopup>>();
    On<&OfferPurchaseSystem::ShowPopup<PasswordPopupRequest, PasswordPopup>>();
    On<&OfferPurchaseSystem::ShowHintOrPopup>();
  }

  void ShowOffer(ComponentAddedEvent&, PopupNode& popup, All<BuyerNode> user) {
    popup.Popup->InputField->SetText("");  // also clears the result of the last name check
    // The popup's entity has to receive the `TextSettledEvent`, because `SendIdAndMark` looks for
    // it there.
    popup.Popup->InputField->GetComponent<DelayedTextEvent>()->Bind(*popup.Entity);
    ShowCaption(popup, *user);
    ShowPrice(popup, *user);
    SetAmount(popup, user->Balance->Amount);
  }
  // A balance can change while the popup is open. At a price of 80, going from 50 to 100 makes the
  // name affordable, so the price is drawn again along with the amount.
  void ShowBalance(BalanceChangedEvent&, BuyerNode& user, All<PopupNode> popup) {
    ShowPrice(*popup, user);
    SetAmount(*popup, user.Balance->Amount);
  }

  void TryPurchase(OfferPurchaseTryPurchaseEvent&, PopupNode& popup, All<BuyerNode> user, TheMenu menu) {
    if (CanPay(*user)) {
      OfferPurchaseEvent purchase;
      purchase.Item = popup.Item();
      purchase.Price = IsFree(*user) ? 0 : user->Price->Price;
      // Prevents a second purchase while the first one is under way.
      popup.Popup->ConfirmButton->SetInteractable(false);
      // The server may never answer. The game then checks the name again, which enables the button.
      NewEventOfType<TextSettledEvent>().AttachNode(popup).ScheduleDelayed(AnswerWait::Payment);
      return ScheduleEventOnNode(purchase, *user);
    }
    // The balance is too low, so the player is taken from the popup to the store's money tab.
    popup.Popup->Close();
    menu->Manager->ClearHistoryAndGoHome();
    StoreTabs::Open(StoreTab::Money);
  }
  void OnPurchaseResult(OfferPurchaseResultEvent& result, BuyerNode& user, All<Optional<PopupNode>> popup,
                        All<NodeList<NodeWith<ServiceTextLabel>>> labels) {
    if (popup && !result.Success) popup->Popup->Close();
    if (!result.Success) return;
    // Read from the user and not from the input field, so the component must already hold the new
    // name when this event arrives.
    const std::string& name = PartOf<NameTextComponent>(*user.Entity).Text;
    if (popup) {  // null if the player has closed the popup
      ShowMessage(*popup, name);
      SetAmount(*popup, user.Price->Price);
    }
    for (auto& label : labels) label.Its->SetFromService();
  }

  // A verdict holds for one text only, so each change withdraws it. If only spaces are left, the
  // note is empty too, since no check will follow.
  void ForgetVerdict(InputTextChangedEvent&, PopupNode& popup) {
    popup.Popup->ConfirmButton->SetInteractable(false);
    popup.View->Refusal->SetContent(popup.Item().empty() ? "" : Localization::Get("field.checking"));
  }
  void SendIdAndMark(TextSettledEvent&, PopupNode& popup, TheUser user) {
    OfferIdEvent check;
    check.Value = popup.Item();
    if (check.Value.empty()) return;
    ScheduleEventOnNode(check, *user);
    // The mark stays until a verdict arrives. It may still be there from an earlier check that has
    // not been answered.
    popup.Entity->AddComponentIfAbsent<MarkedComponent>();
  }
  void ClearMark(CheckedNameEvent& verdict, UserEntity&, All<PopupNode> popup) {
    popup->Entity->RemoveComponentIfPresent<MarkedComponent>();
    FormState::Leave<FormStateMarkerB>(*popup->Entity);
    // Drops verdicts on outdated text. If the player types "Ann", pauses and goes on to "Anna",
    // the answer for "Ann" must not enable the button; it waits for the answer for "Anna".
    if (verdict.Text != popup->Item()) return;
    // The kind of verdict lies in the event's exact type. Anything other than free or taken counts
    // as rejected.
    const bool isFree = typeid(verdict) == typeid(NameFreeEvent), isTaken = typeid(verdict) == typeid(NameTakenEvent);
    popup->Popup->ConfirmButton->SetInteractable(isFree);
    popup->View->Refusal->SetContent(isFree ? "" : Localization::Get(isTaken ? "field.taken" : "field.rejected"));
  }

  using ValueChange = AnyOf<When<ComponentAddedEvent, ValueNode>, When<ComponentAddedEvent, MailValueNode>,
                            When<OfferPurchaseResultEvent, ValueNode>>;
  // Runs when the view joins an entity, when a mail address joins the view, and after a purchase
  // result. The name comes from the user, the address from the view's own entity, where it may be
  // absent.
  void ComposeValue(ValueChange change, TheUser user, Self<Optional<NodeWith<KnownTextComponent>>> mail) {
    const std::string& name = PartOf<NameTextComponent>(*user->Entity).Text;
    change.Visit([&](auto& when) { when.Target.View->Compose(name, mail ? &mail->Its->Text : nullptr); });
  }
  void ForgetMail(ComponentRemovedEvent&, MailValueNode& view, TheUser user) {
    // The address is passed as null outright, because it is the very thing that goes away. Without
    // a label there is nothing to write.
    if (view.View->Label) view.View->Compose(PartOf<NameTextComponent>(*user->Entity).Text, nullptr);
  }
  void OpenLink(OfferPurchaseOpenLinkEvent&, NodeWith<OfferLink>& link) {
    Application::OpenURL(link.Its->Address.Text());
  }

  template <class Request, class Popup>
  void ShowPopup(Request&, TheMenu menu) {
    menu->Find<Popup>()->Show(menu->Background());
  }
  void ShowHintOrPopup(OfferPurchaseShowPopupEvent&, TheUser user, TheMenu menu) {
    // The mere presence of the lock decides. `Until` is only shown and not compared with the
    // clock.
    const auto* lock = user->Entity->TryGetComponentOf<NameChangeLockComponent>();
    if (!lock) return menu->Find<OfferPurchaseView>()->GetComponent<PopupBase>()->Show(menu->Background());
    auto hint = menu->Find<NameChangeLockPopup>();
    hint->GetComponent<SlotHintMessage>()->Show(lock->Until);
    hint->Show(menu->Background());
  }

 private:
  static bool IsFree(const Node& user) {
    const auto* gift = user.Entity->TryGetComponentOf<FreeNameChangeComponent>();
    return gift && gift->IsUnused;
  }
  // A free change ignores the balance. Otherwise the exact price is enough: with a price of 100, a
  // balance of 100 passes and 99 does not.
  static bool CanPay(const BuyerNode& user) { return IsFree(user) || user.Balance->Amount >= user.Price->Price; }
  static void ShowPrice(const PopupNode& popup, const BuyerNode& user) {
    TintedLabel& label = *popup.View->PriceLabel;
    IsFree(user) ? label.SetText(Localization::Get("accountFree"))
                 : label.Label->SetContent(DecimalText(user.Price->Price));
    // A price that the user cannot pay is not highlighted and so keeps `NormalColour`, which
    // `BuildOffer` sets to the colour for foes.
    label.SetHighlighted(CanPay(user));
  }
  static void SetAmount(const PopupNode& popup, std::int64_t amount) { popup.View->Amount->SetValue(amount); }
  static void ShowCaption(const PopupNode& popup, const Node& user) { popup.Popup->SetTitleShown(!IsFree(user)); }
  static void ShowMessage(const PopupNode& popup, std::string_view name) { popup.Popup->Show(name); }
};
INSTALL("MenuScreensInstaller.Install", 500, OfferPurchaseSystem);

/// Attaches the object to the user's entity while the object is visible.
class ViewOfUser : public Behaviour {
 public:
  // Attaching again at each opening of the page makes the view join the user's entity anew, so
  // `ComposeValue` refreshes the text. Without a user, the object stays unattached until it is
  // next enabled.
  void OnEnable() override {
    if (const auto user = CurrentUser::Entity()) GetComponent<EntityBehaviour>()->AttachEntity(*user);
  }
  void OnDisable() override { GetComponent<EntityBehaviour>()->DetachEntity(); }
};

// Wraps a plain colour in a palette with one entry, for fields that take a palette reference.
// `Rebuild` must follow the change of the entries.
PaletteColorRef PaletteOf(const Color& color) {
  PaletteColorRef reference{New<ColorPalette>()};
  reference.Palette->Entries = {{.Color = color, .OverrideRgb = true}};
  reference.Palette->Rebuild();
  return reference;
}

/// Adds a caption and a number of gems to a row.
Ref<Text> AddGems(GameObject& line, std::string_view caption) {
  // With forced expansion off, the caption's flexible width takes all the spare room and pushes
  // the gem and the amount to the right edge. The row must already have its layout group.
  line.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
  Ui::Label(line, "Caption", caption)->GetGameObject()->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
  const Ref<SpriteByKeyImage> gem = WidgetTree::Sign(line, "Gem", "gem", UiSurface::Gems);
  gem->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(24);
  line.AddComponent<LayoutElement>()->SetPreferredHeight(32);
  return Ui::Heading(line, "Amount");
}

void BuildOffer(ColoredValueMessage& popup, GameObject& window) {
  FitHeight(window);
  // On the same object as the message popup, because `PopupNode` needs both on one entity.
  auto view = window.AddComponent<OfferPurchaseView>();
  popup.TitleKey = {"accountNameCosts"};
  popup.MessageKey = {"accountNameChanged"};
  popup.ValueColour = PaletteOf(UiSurface::Main);
  popup.TitleText = Ui::Heading(window, "Title");
  popup.MessageText = Ui::HiddenLabel(window, "Message");
  popup.MessageState = popup.MessageText->GetGameObject();
  popup.InputState = Ui::Column(window, "Form", [&](GameObject& form) {
    popup.InputField = Ui::Input(form, "Name", "accountNewName", 20);
    popup.InputField->GetGameObject()->AddComponent<DelayedTextEvent>();
    auto typed = popup.InputField->GetGameObject()->AddComponent<EntityEventTrigger<InputTextChangedEvent>>();
    // Each change of the text goes out as an event at once and leads to `ForgetVerdict`, whereas
    // `DelayedTextEvent` waits until typing has paused.
    popup.InputField->OnValueChanged.Wire(typed, &EntityEventTrigger<InputTextChangedEvent>::Send);
    view->Refusal = Ui::Note(*popup.InputField->GetGameObject(), "Refusal");
    view->Refusal->SetColor(UiSurface::Warning);
    view->Refusal->SetAlignment(TextAnchor::MiddleRight);
    Ui::Inset(*view->Refusal->GetGameObject(), Gap::Inside, Gap::Inside);
    const Ref<GameObject> price = Ui::Row(form, "Price");
    TintedLabel& label = *(view->PriceLabel = price->AddComponent<TintedLabel>());
    label.Label = AddGems(*price, "accountNamePrice");
    label.NormalColour = PaletteOf(UiSurface::Foe);
    const Ref<GameObject> balance = Ui::Row(form, "Balance");
    view->Amount = balance->AddComponent<ValueLabel>();
    view->Amount->Text = AddGems(*balance, "accountBalance");
    popup.ConfirmButton =
        Ui::MakeMain(EntityEvents::AddButton<OfferPurchaseTryPurchaseEvent>(form, "Buy", "accountNameTitle"));
    form.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  });
  Ui::Action(window, "Close", "panelsClose", Ref<PopupBase>(&popup), &PopupBase::Close);
}

void BuildLockHint(NameChangeLockPopup& popup, GameObject& window) {
  FitHeight(window);
  auto hint = window.AddComponent<SlotHintMessage>();
  hint->Label = Ui::Label(window, "Text");
  hint->Template = {"accountNameLocked"};
  hint->ValueColour = PaletteOf(UiSurface::Main);
  Ui::Action(window, "Close", "panelsClose", Ref<PopupBase>(&popup), &PopupBase::Close);
}

}  // namespace

void AddAccountName(GameObject& page) {
  Ui::Column(page, "Name", [](GameObject& object) {
    // Must be there before `ViewOfUser`, whose `OnEnable` fetches it.
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<ViewOfUser>();
    const auto view = object.AddComponent<OfferValueView>();
    view->Colour = UiSurface::QuietText;
    view->CaptionKey = {"accountMail"};
    const Ref<Text> text = Ui::Heading(object, "Text");
    view->Label = text->GetGameObject()->AddComponent<StatValueLabel>();
    view->Label->Text = text;
    view->Label->Detailed = true;  // shows the whole address
  });
}

void AddNameChangeButtons(GameObject& page) {
  const LocalizedKey rules{"accountRulesAddress"};
  page.AddComponent<OfferLink>()->Address = rules;
  EntityEvents::AddButton<OfferPurchaseShowPopupEvent>(page, "ChangeName", "accountNameTitle");
  // If the language has no address for the rules, the button is left out. `OpenLink` finds the
  // address through the `OfferLink` on the page's entity.
  if (!rules.Text().empty()) EntityEvents::AddButton<OfferPurchaseOpenLinkEvent>(page, "NameRules", "accountNameRules");
}

void BuildNameChangePopup(GameObject& parent) {
  AddPopupWindow<ColoredValueMessage>(parent, "NamePopup", {600, 384}, &BuildOffer);
  AddPopupWindow<NameChangeLockPopup>(parent, "NameLockPopup", {600, 160}, &BuildLockHint);
}

}  // namespace game
