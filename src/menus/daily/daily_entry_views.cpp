/*
 * Builds the views of the daily rewards and lets other code drive them through small methods. The
 * builders create the object trees and fill in the references of the view classes; the animation
 * controllers then react to the triggers and flags that the views set. A click on the claim button
 * makes an entry view busy, starts a timeout and sends the request to its entity. Entry views with
 * a claim button go into the slots of the list, while the home screen uses a second prefab without
 * one. AddDailyEntries distributes the finished parts over the menu.
 */
#include "menus/daily/daily_entry_views.h"

#include <cmath>
#include <numbers>

#include "content/pictures/named_sprite_switcher.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/needs/log.h"
#include "menus/daily/daily_entries.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/home_areas.h"
#include "menus/navigation/leave_hook.h"
#include "model/items/entity_looks.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/animated_list_view.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/popup_base.h"

namespace game {

void EntryAnimatorView::Play(std::string_view trigger) { Animator->SetTrigger(trigger); }
void EntryAnimatorView::SetFlag(std::string_view flag, bool value) { Animator->SetBool(flag, value); }

// The caption is built hidden, as is the counter below, so new text alone would not appear.
void EntryAnimatorView::ShowCaption(std::string_view text) {
  Caption->SetContent(text);
  UiExt::SetActive(*Caption, true);
}

void EntryAnimatorView::ShowCounter(int number) {
  Counter->SetActive(true);
  UiExt::SetNumber(*CounterText, number);
}

// Without an entity nobody can answer the claim, so the view removes itself and sends nothing.
void EntryAnimatorView::ClaimReward() {
  if (!Entity) return Destroy(GetGameObject());
  EngineAccess::SendEvent(EntryViewRequestEvent(), *Entity);
}

void EntryAnimatorView::MarkBusy() {
  if (!Entity) return;
  // This flag drives two layers of ViewClips: one shows the frame, the other stops the claim
  // button from reacting.
  SetFlag(BusyFlag, true);
  // Stops a timer that is still pending, so that an older timeout cannot end the new wait too
  // early.
  CancelInvoke();
  InvokeAfter(AnswerWait::Ordinary, &EntryAnimatorView::GiveUp);  // the server may never answer
  EngineAccess::SendEvent(EntryViewBusyEvent(), *Entity);
}

void EntryAnimatorView::MarkNoticed() {
  if (Entity) EngineAccess::SendEvent(EntryViewNoticeEvent(), *Entity);
}

// The reference is cleared first, so that a late call of MarkBusy or MarkNoticed on this view no
// longer reaches the entity.
void EntryAnimatorView::Release() {
  Entity = nullptr;
  Destroy(GetGameObject());
}

// A maximum of 0 gives an empty bar and avoids the division. The share is not limited here: 3 of 4
// gives 0.75, and 5 of 4 gives 1.25.
static float ShareOf(float value, float maximum) { return maximum == 0 ? 0 : value / maximum; }

void EntryBarView::SetImmediate(float value, float maximum) {
  Bar->SetImmediate(ShareOf(value, maximum));
  Show(value, maximum);
}

// Only the bar moves gradually. The number and the look of the claim button change to the final
// value at once.
void EntryBarView::AnimateTo(float value, float maximum) {
  Bar->AnimateTo(ShareOf(value, maximum));
  Show(value, maximum);
}

// `Claim` is null in a view without a claim button. The alpha only dims the button (3 of 5 gives
// 0.5, 5 of 5 gives 1); whether it reacts to clicks is decided by the "Button" layer of ViewClips.
// `MaximumText` is not written here, so the caller has to set it.
void EntryBarView::Show(float value, float maximum) const {
  ValueText->SetContent(TextOf(value));
  if (Claim) Claim->Alpha = value >= maximum ? 1 : 0.5f;
}

void EntryBarView::ShowGain(std::string_view text) {
  GainText->SetContent(text);
  Animator->SetTrigger(GainTrigger);
}

void EntryIconView::SetIcon(std::string_view key) {
  Icon->SetKey(key);
  Icon->SetEnabled(true);
}
// Takes the alpha from the field. ShowFull leaves that field unchanged, so a later Apply brings
// the stored value back.
void EntryIconView::Apply() { Group->Alpha = Alpha; }
void EntryIconView::ShowFull() { Group->Alpha = 1; }

// The argument includes inactive objects. The list is built hidden and could not be found without
// it.
Ref<AnimatedListView> EntryListHost::List() const { return GetComponentInChildren<AnimatedListView>(true); }
bool EntryListHost::AlternateShown() const { return List()->Alternate; }

void EntryListOpener::AddTo(const Ref<PopupBase>& popup) {
  popup->GetGameObject()->AddComponent<EntryListOpener>()->Popup = popup;
  EntityEvents::AddButton<EntryRevealOpenListModalFromEvent>(*popup->GetGameObject(), ButtonName, "navDaily");
}

// A slot without children leaves the layout, so it takes up neither width nor spacing in the row.
// The check runs each frame, so the slot returns soon after a view is put into it.
void EntrySlotView::Update() { GetComponent<LayoutElement>()->SetIgnoreLayout(GetTransform()->ChildCount() == 0); }

void EntryRewardSlotView::SetAmount(int value) { UiExt::SetNumber(*Amount, value); }

// The id itself is tried as the name of a sprite first. Only if that gives no picture is the
// entity with this id asked for its icon; if there is no such entity, the slot shows just the
// amount.
void EntryRewardSlotView::SetItem(int value, EntityId id) {
  SetAmount(value);
  Icon->SetSpriteByName({});  // removes the previous picture, which an unknown name would keep
  Icon->SetSpriteByName(platform::ToText(id));
  // This check relies on the sprite having been removed above: a picture left from an earlier item
  // would look like a hit and prevent the fallback.
  if (Icon->Target->Sprite() || !EntityLookup::HasEntity(id)) return;
  Icon->SetSpriteByName(EntityLooks::IconOf(EntityLookup::GetEntityById(id)));
}

// All slots are hidden first, so that a reused card does not keep the slot of its previous kind.
// Kinds 1 and 2 show an item with its picture, kind 0 shows credits and kind 3 gems; both of these
// ignore `id`. Kind 4 leaves the slots hidden without a warning.
void EntryRewardSlotsView::Show(int kind, int value, EntityId id) {
  for (auto& slot : {IconSlot, AmountSlotB, AmountSlotA}) UiExt::SetActive(*slot, false);
  if (kind == 1 || kind == 2) {
    UiExt::SetActive(*IconSlot, true);
    IconSlot->SetItem(value, id);
  } else if (kind == 0 || kind == 3) {
    EntryRewardSlotView& slot = kind == 0 ? *AmountSlotA : *AmountSlotB;
    UiExt::SetActive(slot, true);
    slot.SetAmount(value);
  } else if (kind != 4) {
    Log::LoggerOf<EntryRewardSlotsView>().Format(LogLevel::Warn, "Unknown kind of reward: {0}", kind);
  }
}

// Without a key the icon is switched off, so it leaves no gap in the card's stack.
void EntryCardView::SetIcon(std::string_view key) {
  Icon->SetKey(key);
  UiExt::SetActive(*Icon, !key.empty());
}

// The value is not displayed here. It is kept for PlayIfValue, which does nothing for 0.
void EntryCardView::SetCaption(std::string_view text, int value) {
  Value = value;
  Caption->SetContent(text);
  Animator->SetTrigger(CaptionTrigger);
}

void EntryCardView::Play() { Animator->SetTrigger(PlayTrigger); }

void EntryCardView::PlayIfValue() {
  if (Value != 0) Play();
}

// The event goes out after the card is in the container, so a receiver that looks there finds it.
Ref<GameObject> EntryCardContainerView::AddCard() {
  const Ref<GameObject> card = Instantiate(CardPrefab, Container->GetTransform());
  Send(EntryCardAdded());
  return card;
}

void EntryCardContainerView::Clear() { SceneObjectUtil::DestroyChildren(Container->GetTransform()); }

// Call this only while there is a card. The index is the number of children minus 1, so with three
// cards it removes the child at 2.
void EntryCardContainerView::RemoveLast() {
  const Ref<Transform> cards = Container->GetTransform();
  Destroy(cards->GetChild(cards->ChildCount() - 1)->GetGameObject());
}

namespace {

constexpr float CardWidth = 336;

/// Marks an entry as noticed when the player points at it.
class NoticedByPointer : public Behaviour, public IPointerEnterHandler {
 public:
  void OnPointerEnter(PointerEventData*) override {
    // The exchange returns the old value, so only the first contact is reported. The flag belongs
    // to the view: a new view for the same entry reports once more.
    if (!std::exchange(isNoticed, true)) GetComponent<EntryAnimatorView>()->MarkNoticed();
  }

 private:
  bool isNoticed = false;
};

// The component goes on `parent` itself and only the label becomes a child, so the different text
// views can all be found on the entry view's object.
template <class View>
void AddTextView(GameObject& parent, std::string_view name,
                 Ref<Text> (*add)(GameObject&, std::string_view, std::string_view) = &Ui::Label) {
  parent.AddComponent<View>()->Label = add(parent, name, {});
}

/// Adds a mark to the upper right corner. Layout groups ignore the mark.
void BuildCornerMark(GameObject& mark) {
  mark.AddComponent<Image>()->SetColor(UiSurface::Main);
  mark.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Place(mark, {1, 1}, {-8, -8}, {10, 10});
}

/// Enlarges the object for a moment.
void WriteSwelling(GameObject& object, float t) {
  // While t runs from 0 to 1, the sine rises from 0 to 1 at the middle and returns to 0, so the
  // scale goes from 1 to 1.04 and back. The object ends at its normal size and needs no reset.
  object.GetTransform()->SetLocalScale(Vector3::One * (1 + 0.04f * std::sin(t * std::numbers::pi_v<float>)));
}

/// Fades the view in when it appears. Shows an amber frame from the claim until the server's answer.
Controller ViewClips() {
  using View = EntryAnimatorView;
  // The flag is captured by value because the writers outlive this function inside the controller.
  // The bar is looked up at each write, since the controller is built before the bar exists.
  const auto offerClaim = [](bool isOffered) {
    return [=](GameObject& view, float) {
      const auto bar = view.GetComponentInChildren<EntryBarView>(true);
      if (bar->Claim) bar->Claim->Interactable = isOffered;  // null if the view only shows a gain
    };
  };
  Controller clips;
  clips.State("Rest");
  // Each trigger gets its own state with the same fade. No state follows, so the view stays at
  // full alpha.
  for (std::string_view trigger : {View::AppearTrigger, View::ReplaceTrigger, View::RevealTrigger})
    clips.State(trigger, 0.3f).On(trigger).Write(&CanvasGroup::Alpha, 0, 1);
  // Layers play side by side, so a pulse or a claim does not interrupt the fade of the first
  // layer.
  clips.Layer("Attention");
  clips.State("Rest");
  clips.State("Pulse", 0.4f).On(View::PulseTrigger).Write(&WriteSwelling).Then("Rest");
  clips.Layer("Claim");
  ItemUi::AddSwitch(clips, View::BusyFlag, "Frame");
  clips.Layer("Button");
  // The two states have opposite conditions on the same flag, so clearing BusyFlag is enough to
  // make the button usable again.
  clips.State("Ready").Unless(View::BusyFlag).Write(offerClaim(true));
  clips.State("Waiting").When(View::BusyFlag).Write(offerClaim(false));
  // No state of this controller reads these flags. They are declared so that SetFlag finds them.
  for (std::string_view flag : {View::ReachedFlag, View::FocusedFlag}) clips.Declare(flag, AnimatorParameterType::Bool);
  return clips;
}

void BuildBar(EntryBarView& view) {
  GameObject& object = *view.GetGameObject();
  view.Bar = object.AddComponent<RevealPairTween>();
  GameObject& middle = *Ui::Child(object, "Middle");
  view.Bar->AddParts(middle);
  GameObject& gained = *Ui::Row(object, "Gained");
  BoxLayout::Line(gained)->SetSpacing(0);
  // Stays invisible until a gain is shown.
  gained.AddComponent<CanvasGroup>()->Alpha = 0;
  const Ref<Text> plus = Ui::Label(gained, "Plus");
  plus->SetContent("+");
  view.GainText = Ui::Label(gained, "Gain");
  for (const Ref<Text>& text : {plus, view.GainText}) text->SetColor(UiSurface::Own);
  view.ValueText = Ui::Label(object, "Value");
  Ui::Label(object, "Of")->SetContent("/");
  view.MaximumText = Ui::Label(object, "Maximum");
  BoxLayout::Line(object);
  BoxLayout::KeepHeight(object, 24);
  BoxLayout::KeepHeight(middle, 24);
  // The middle takes the width that the texts leave, so the bar gets shorter when the numbers get
  // longer.
  BoxLayout::TakeRest(middle);
  view.Animator = object.AddComponent<Animator>();
  view.Animator->Controller.State("Rest");
  // The fade ends at alpha 0, the value set above, so the gain disappears after 2 seconds without
  // a further state.
  view.Animator->Controller.State("Gain", 2).On(EntryBarView::GainTrigger).Write(&CanvasGroup::Alpha, 1, 0);
}

void BuildReward(EntryIconView& view) {
  GameObject& object = *view.GetGameObject();
  view.Group = object.AddComponent<CanvasGroup>();
  view.Icon = Ui::Icon(object, "Icon");
  view.Label = Ui::Label(object, "Name");
  view.CountedText = Ui::Label(object, "Counted");
  constexpr float height = 64;
  BoxLayout::Line(object);
  BoxLayout::KeepSize(*view.Icon->GetGameObject(), {96, height});
  BoxLayout::KeepHeight(object, height);
}

Ref<GameObject> SlotPrefab() {
  return Ui::Prefab<EntrySlotView>("EntrySlot",
                                   [](EntrySlotView&, GameObject& slot) {
                                     BoxLayout::Stack(slot, 0)->SetChildForceExpandWidth(false);
                                     // EntrySlotView::Update needs this component to take an empty
                                     // slot out of the layout.
                                     slot.AddComponent<LayoutElement>();
                                     Ui::OwnEntity(slot);
                                   })
      ->GetGameObject();
}

Ref<EntryRewardSlotView> AddRewardSlot(GameObject& parent, std::string_view name, std::string_view icon,
                                       const Color& color = UiSurface::Text) {
  return Ui::Add<EntryRewardSlotView>(parent, name, [&](EntryRewardSlotView& slot) {
    GameObject& object = *slot.GetGameObject();
    slot.Icon = object.AddComponent<NamedSpriteSwitcher>();
    const Ref<SpriteByKeyImage> picture = Ui::Icon(object, "Picture");
    // This is the initial picture. The slots for credits and gems keep it, because
    // EntryRewardSlotsView sets only their amount.
    picture->Key = icon;
    slot.Icon->Target = picture->GetComponent<Image>();
    slot.Icon->Target->SetColor(color);
    slot.Amount = Ui::Label(object, "Amount");
    Ui::Place(*slot.Icon->Target->GetGameObject(), {0, 0.5f}, {16, 0}, {32, 32});
    // The picture is centred 16 from the left edge and is 32 wide, so it ends at 32; the inset of
    // 40 leaves a gap of 8 before the number.
    Ui::Inset(*slot.Amount->GetGameObject(), 40, 0);
  });
}

Ref<GameObject> CardPrefab() {
  return Ui::Prefab<EntryCardView>(
             "EntryCard",
             [](EntryCardView& card, GameObject& object) {
               Ui::OwnEntity(object);
               BoxLayout::Stack(object);
               BoxLayout::KeepWidth(object, CardWidth);
               UiSurface::Page(object);
               card.Animator = object.AddComponent<Animator>();
               card.Animator->Controller.State("Rest");
               // Returning to "Rest" lets the same trigger play the movement again.
               for (std::string_view trigger : {EntryCardView::CaptionTrigger, EntryCardView::PlayTrigger})
                 card.Animator->Controller.State(trigger, 0.4f).On(trigger).Write(&WriteSwelling).Then("Rest");
               card.Title = Ui::Heading(object, "Title");
               card.Icon = Ui::Icon(object, "Icon");
               card.Caption = Ui::Label(object, "Caption");
               card.Count = Ui::Label(object, "Count");
               BoxLayout::KeepHeight(*card.Icon->GetGameObject(), 32);
               card.Slots = Ui::Add<EntryRewardSlotsView>(object, "Reward");
               BoxLayout::KeepHeight(*card.Slots->GetGameObject(), 32);
               // The three slots share one place without a layout, because
               // EntryRewardSlotsView::Show leaves at most one of them visible.
               card.Slots->IconSlot = AddRewardSlot(*card.Slots->GetGameObject(), "Item", "prize");
               card.Slots->AmountSlotB = AddRewardSlot(*card.Slots->GetGameObject(), "Gems", "gem", UiSurface::Gems);
               card.Slots->AmountSlotA =
                   AddRewardSlot(*card.Slots->GetGameObject(), "Credits", "coin", UiSurface::Coins);
             })
      ->GetGameObject();
}

void BuildList(GameObject& object) {
  auto list = object.AddComponent<AnimatedListView>();
  object.AddComponent<Image>()->SetColor(UiSurface::Shade);  // blocks clicks on the objects behind the list
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller.State("Open", 0.3f).Write(&CanvasGroup::Alpha, 0, 1);
  list->Content = Ui::Child(object, "Content", [&](GameObject& content) {
    Ui::Place(content, {0.5f, 0.5f}, {}, {});
    const auto size = content.AddComponent<ContentSizeFitter>();  // fits the window to its content
    size->SetHorizontalFit(FitMode::PreferredSize);
    size->SetVerticalFit(FitMode::PreferredSize);
    UiSurface::Window(content);
    Ui::OwnEntity(content);
    auto panel = content.AddComponent<EntryPanelView>();
    panel->EntryViewPrefab = EntryViewPrefab();
    panel->SlotPrefab = SlotPrefab();
    BoxLayout::Stack(content, Gap::Groups)->SetSpacing(Gap::Inside);
    constexpr float titleWidth = 560;  // leaves room for the close button
    BoxLayout::KeepWidth(*Ui::Title(content, "Title", "navDaily")->GetGameObject(), titleWidth);
    panel->EmptyNote = Ui::HiddenLabel(content, "Empty", "dailyEmpty")->GetGameObject();
    // Four cards take 4 * 336 = 1344, which leaves 96 for the gaps and the visible part of the
    // fifth.
    constexpr float mostWidth = 1440;  // room for four slots and part of a fifth
    panel->SlotContainer = Ref(&GrowingScroll::BuildLine(*Ui::Child(content, "Slots"), mostWidth));
    auto cards = content.AddComponent<EntryCardContainerView>();
    cards->CardPrefab = CardPrefab();
    cards->Container = Ref(&GrowingScroll::BuildLine(*Ui::Child(content, "Cards"), mostWidth));
    for (const auto& row : {panel->SlotContainer, cards->Container})
      row->GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Inside);
    const Ref<Button> close = Ui::Action(content, "Close", "navClose", list, &AnimatedListView::Close);
    // As a normal child of the stack, the button would take up a row of its own below the cards.
    close->GetComponent<LayoutElement>()->SetIgnoreLayout(true);
    // The centre lies 104 to the left of the corner and 48 below it. Half the size is 80 by 24, so
    // a margin of 24 remains on both sides.
    Ui::Place(*close->GetGameObject(), {1, 1}, {-104, -48}, {160, 48});
  });
}

// Contains what the entry view and the view of a gain have in common. The claim button and the
// pointer handler are added by EntryViewPrefab alone.
void BuildEntryView(EntryAnimatorView& view, GameObject& object) {
  object.AddComponent<EntityBehaviour>();
  BoxLayout::Stack(object);
  BoxLayout::KeepWidth(object, CardWidth);
  UiSurface::Page(object);
  object.AddComponent<CanvasGroup>();
  view.Animator = object.AddComponent<Animator>();
  view.Animator->Controller = ViewClips();
  // The name has to match the one that ViewClips passes to AddSwitch. The frame ignores the layout
  // so that it surrounds the view and does not become a row in it.
  Ui::Hidden(object, "Frame", [](GameObject& frame) {
    frame.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    UiSurface::Frame(frame, UiSurface::Main);
  });
  view.Caption = Ui::HiddenLabel(object, "Caption");
  view.Counter = Ui::Hidden(object, "Days", [&](GameObject& days) {
    Ui::Label(days, "Caption", "entryDay")->SetColor(UiSurface::QuietText);
    view.CounterText = Ui::Label(days, "Day");
    BoxLayout::Line(days);
  });
  // The stack places its children in the order of their creation, so moving one of these lines
  // also moves the text on the screen.
  AddTextView<EntryTextView>(object, "Task", &Ui::Heading);
  AddTextView<EntryDetailTextView>(object, "Details", &Ui::Note);
  AddTextView<EntryValueBadge>(object, "Before", &Ui::HiddenLabel);  // hidden, because the bar shows the gain
  object.AddComponent<EntryBadgeView>()->Badge = Ui::Hidden(object, "Badge", &BuildCornerMark);
  Ui::Add<EntryBarView>(object, "Bar", &BuildBar);
  Ui::Add<EntryIconView>(object, "Reward", &BuildReward);
}

// Splits the finished host: the button goes to the activities of the home screen and the area for
// gains to the home screen itself. The list stays under the host, where EntryListHost::List looks
// for it.
void AddDailyEntries(MenuScene& scene) {
  const Ref<EntryListHost> host = BuildDailyEntries(*scene.Popups);
  // With false, the object keeps its local placement and so adapts to the new parent; its old
  // position on the screen is not preserved.
  host->Content->GetTransform()->SetParent(HomeScreen::Activities(scene).GetTransform(), false);
  HomeScreen::AsActivity(host->Content->GetComponent<Button>(), "daily");
  host->Reveals->SetParent(scene.Screen(ScreenState::Home).GetTransform(), false);
}
MENU_PART(505, AddDailyEntries);  // behind the window of received items

}  // namespace

Ref<GameObject> EntryViewPrefab() {
  return Ui::Prefab<EntryAnimatorView>("EntryView",
                                       [](EntryAnimatorView& view, GameObject& object) {
                                         BuildEntryView(view, object);
                                         const Ref<EntryAnimatorView> self(&view);
                                         // One click runs both handlers: MarkBusy blocks the
                                         // button and starts the timeout, and ClaimReward sends
                                         // the request. If the entity is gone, MarkBusy does
                                         // nothing and ClaimReward removes the view.
                                         const Ref<Button> claim = Ui::MakeMain(Ui::Action(
                                             object, "Claim", "navClaim", self, &EntryAnimatorView::MarkBusy));
                                         claim->OnClick.Wire(self, &EntryAnimatorView::ClaimReward);
                                         // The bar dims the button through this group, and
                                         // ViewClips blocks it through the same group.
                                         // BuildEntryView has to run first, because it creates the
                                         // bar.
                                         object.GetComponentInChildren<EntryBarView>(true)->Claim =
                                             claim->GetGameObject()->AddComponent<CanvasGroup>();
                                         object.AddComponent<NoticedByPointer>();
                                       })
      ->GetGameObject();
}

// No claim button is added, so the bar's `Claim` stays null; EntryBarView::Show and ViewClips both
// check for that.
Ref<GameObject> EntryRevealPrefab() {
  return Ui::Prefab<EntryAnimatorView>("EntryReveal", &BuildEntryView)->GetGameObject();
}

Ref<EntryListHost> BuildDailyEntries(GameObject& parent) {
  return Ui::Add<EntryListHost>(parent, "DailyEntries", [](EntryListHost& host) {
    GameObject& object = *host.GetGameObject();
    Ui::OwnEntity(object);
    using Opener = EntityEventTrigger<EntryRevealOpenListModalEvent>;  // finds the entity even if the button is moved
    host.Content =
        Ui::Action(object, "Open", "navDaily", object.AddComponent<Opener>(), &Opener::Send)->GetGameObject();
    host.Highlight = Ui::Hidden(*host.Content, "New", &BuildCornerMark);
    UiArea rest = UiArea().Inset(Gap::Edge);
    rest.CutLeft(400, Gap::Inside);  // width of the home screen's left column
    // The area is as wide as one card, so a gain looks as wide here as its entry in the list.
    host.Reveals = rest.CutTop(176).CutLeft(CardWidth).Add(object, "Reveals").GetTransform();  // above the vehicle
    BoxLayout::Stack(*host.Reveals->GetGameObject(), 0);
    const Ref<AnimatedListView> list = Ui::Hidden(object, "List", &BuildList)->GetComponent<AnimatedListView>();
    // The hook sits on this object because AddDailyEntries moves it into the home screen. The list
    // lives among the popups and would otherwise stay open when the player leaves that screen.
    host.Reveals->GetGameObject()->AddComponent<LeaveHook>()->Left.Wire(list, &AnimatedListView::Close);
  });
}

}  // namespace game
