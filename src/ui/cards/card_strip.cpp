/*
 * Shows a card for each entity in a strip that scrolls sideways when the cards do not fit. AddCard
 * and RemoveCard end in Layout, which sets the card width and switches paging and arrows on or
 * off. Paging, the wheel and the end of a drag only choose TargetIndex; Update then moves Offset
 * towards it, and ApplyOffset limits Offset and moves Content. ScrollToCard jumps there without
 * the animation. OnGUI does the late work: it destroys stale arrows, reacts to a new viewport
 * width and reads the keyboard.
 */
#include "ui/cards/card_strip.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/ui.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/entity_not_held.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

constexpr float CardHeight = 85, FooterTop = -180, HolderSpacing = 16;

std::shared_ptr<IEntity> EntityOf(const Ref<VirtualListRow>& card) {
  return card->Data ? card->Data.As<std::shared_ptr<IEntity>>() : nullptr;
}

Ref<RectTransform> StripArrowPrefab() {
  return WidgetTree::RectOf(GameObject::Prefab("StripArrow", [](GameObject& arrow) {
    Ui::Place(arrow, {0.5f, 0.5f}, {}, {30, 60});
    ButtonLook::Make(arrow);
  }));
}

}  // namespace

Ref<ReorderableCardStrip> ReorderableCardStrip::Build(GameObject& object, const Ref<EntityBehaviour>& cardView) {
  auto strip = object.AddComponent<ReorderableCardStrip>();
  strip->CardPrefab = VirtualListRow::Prefab();
  strip->CardViewPrefab = cardView;
  strip->ArrowPrefab = StripArrowPrefab();
  // The bar places its children in the order they are added, so Left, Viewport and Right must be
  // built in this order.
  strip->Bar = object.AddComponent<HorizontalLayoutGroup>();
  strip->Bar->SetSpacing(10);
  strip->Bar->SetChildForceExpandWidth(false);
  strip->LeftArrowHolder = object.Child("Left")->AddComponent<LayoutElement>();
  object.Child("Viewport", [&](GameObject& viewport) {
    strip->Viewport = Ui::Place(viewport, {0.5f, 0.5f}, {}, strip->Bar->GetRectTransform()->SizeDelta());
    // The viewport takes the width that the arrow holders leave.
    viewport.AddComponent<LayoutElement>()->SetFlexibleWidth(1);
    viewport.Child("Content", [&](GameObject& content) {
      strip->Content = Ui::Fill(content);
      // SetAnimating needs this group to block clicks, and Layout reads its spacing from the
      // layout group below.
      content.AddComponent<CanvasGroup>();
      content.AddComponent<HorizontalLayoutGroup>()->SetSpacing(10);
    });
  });
  strip->RightArrowHolder = object.Child("Right")->AddComponent<LayoutElement>();
  return strip;
}

void ReorderableCardStrip::Awake() {
  // Must be read before the first Layout, which may set the spacing of the bar to 0 and later
  // needs this value to restore it.
  defaultSpacing = Bar->Spacing();
  viewportWidth = TruncToInt32(Viewport->Rect().Width);
  LeftArrowHolder->SetMinWidth(ArrowPrefab->Rect().Width);
  RightArrowHolder->SetMinWidth(ArrowPrefab->Rect().Width);
}

Ref<VirtualListRow> ReorderableCardStrip::CardOf(IEntity& entity) const {
  // Every access to a card by its entity passes this check, so an unknown entity ends in an error
  // and not in a null card.
  if (!ContainsCard(entity)) throw EntityNotHeldError(entity);
  return cards.Get(entity.Share());
}

Ref<GameObject> ReorderableCardStrip::CardObject(IEntity& entity) const { return CardOf(entity)->GetGameObject(); }

int ReorderableCardStrip::CardSiblingIndex(IEntity& entity) const {
  // Counts within the card's own holder, not over the whole strip.
  return CardOf(entity)->GetTransform()->GetSiblingIndex();
}

void ReorderableCardStrip::SetCardSiblingIndex(IEntity& entity, int index) {
  CardOf(entity)->GetTransform()->SetSiblingIndex(index);
}

std::vector<std::shared_ptr<IEntity>> ReorderableCardStrip::Entities() const {
  std::vector<std::shared_ptr<IEntity>> entities;
  for (auto& card : cards) entities.push_back(EntityOf(card));
  return entities;
}

Ref<Transform> ReorderableCardStrip::NextHolder() const {
  // Deals the cards out in turn: after one card for each holder, the next goes to the first holder
  // again.
  return holders.empty() ? nullptr : holders[CardCount() % HolderCount];
}

void ReorderableCardStrip::EnsureHolders() {
  // The holders are built once, with the first card, and also survive Clear.
  if (!holders.empty()) return;
  if (auto parent = GetTransform()->Parent()) footerGraphic = parent->GetComponentInChildren<Graphic>();
  if (auto image = Viewport->GetComponent<Image>()) image->SetEnabled(false);
  if (auto mask = Viewport->GetComponent<Mask>()) mask->SetEnabled(false);
  for (int i = 0; i < HolderCount; ++i) {
    Content->GetGameObject()->Child("Holder", [&](GameObject& holder) {
      holders.push_back(Ui::Fill(holder));
      holder.AddComponent<Image>()->SetEnabled(false);
      auto column = holder.AddComponent<VerticalLayoutGroup>();
      // The column leaves the size of its cards alone, so AddCard sets their height and Layout
      // their width.
      column->SetChildControlWidth(false);
      column->SetChildControlHeight(false);
      column->SetSpacing(HolderSpacing);
    });
  }
}

void ReorderableCardStrip::AddCard(IEntity& entity) {
  // Checked before anything is created, so a refused entity leaves no stray objects behind.
  if (ContainsCard(entity)) throw DuplicateKeyError("the entity " + entity.ToText() + " already has a card");
  EnsureHolders();
  auto view = Instantiate(CardViewPrefab);
  auto card = Instantiate(CardPrefab, NextHolder());
  WidgetTree::SetHeight(WidgetTree::RectOf(card), CardHeight);
  if (footerGraphic) {
    // CardCount does not include the new card yet. The whole-number division gives its row: the
    // footer stays at -180 for the first row of cards and moves to -180 - 85 = -265 with the first
    // card of the second.
    WidgetTree::SetY(footerGraphic->GetRectTransform(), FooterTop - CardHeight * (CardCount() / HolderCount));
  }
  card->SetContent(view->GetTransform());
  // Must come before Add, which gets nothing but the card, although cards are later found by their
  // entity.
  card->SetData(entity.Share());
  cards.Add(card);
  view->AttachEntity(entity);
  Layout();
}

/// Removes the card's components from its entity, then destroys the card.
void ReorderableCardStrip::DestroyCard(const Ref<VirtualListRow>& card, bool immediate) {
  if (!card) return;
  for (auto& view : card->GetComponentsInChildren<EntityBehaviour>(true)) {
    // Views with EnableScoped are left out; the others would stay attached to an entity that
    // outlives the card.
    if (!view->EnableScoped) view->DetachEntity();
  }
  immediate ? DestroyImmediate(card->GetGameObject()) : SceneObjectUtil::Discard(card->GetGameObject());
}

void ReorderableCardStrip::RemoveCard(IEntity& entity) {
  auto card = CardOf(entity);
  if (card == SelectedCard) SelectedCard = nullptr;
  cards.RemoveKey(entity.Share());
  // Destroyed at once, so the card is already gone from its holder when Layout runs.
  DestroyCard(card, true);
  Layout();
}

void ReorderableCardStrip::Clear(bool immediate) {
  // Empties the list first, so code that runs while a card is detached no longer finds any cards
  // in the strip.
  for (auto& card : std::exchange(cards, {})) DestroyCard(card, immediate);
  SelectedCard = nullptr;
  TargetIndex = 0;
  Offset = 0;
  SetAnimating(false);
  Content->SetAnchoredPosition({});
  UpdateArrows();
}

void ReorderableCardStrip::SelectCard(const Ref<VirtualListRow>& card) {
  if (SelectedCard) SelectedCard->Deselect();
  SelectedCard = card;
  EngineAccess::SendEventToOwnEntity<RowSelectedEvent>(EntityOf(card));
}

void ReorderableCardStrip::On(const RowSelected& message) {
  // FocusCard has already selected the card when the row reports it; without this test the card
  // would be deselected and its event sent twice.
  if (message.Row != SelectedCard) SelectCard(message.Row);
}

void ReorderableCardStrip::FocusCard(IEntity& entity) {
  auto card = CardOf(entity);
  SelectCard(card);
  if (card) card->SelectAndNotify(true);
}

void ReorderableCardStrip::StepSelection(int direction) {
  auto selected = std::find(cards.begin(), cards.end(), SelectedCard);
  auto index = selected - cards.begin() + direction;
  // The selection stops at both ends and does not wrap round: with 5 cards and the last one
  // selected, +1 gives index 5 and nothing happens.
  if (!SelectedCard || selected == cards.end() || index < 0 || index >= CardCount()) return;
  auto card = cards.begin()[index];
  TargetIndex = card->GetTransform()->GetSiblingIndex();
  card->SelectAndNotify(true);
}

float ReorderableCardStrip::WidthOf(int count, float each) const {
  // There is one gap less than there are cards: 3 cards of 100 with a spacing of 10 take 2 * 10 +
  // 300 = 320.
  return static_cast<float>(TruncToInt32((count - 1) * spacing + count * each));
}

/// Returns the width of a card: as many cards as possible share the viewport, none below the minimum width.
int ReorderableCardStrip::CardWidthFor() const {
  if (CardCount() == 0) return 0;
  float least = CardPrefab->GetComponent<LayoutElement>()->MinWidth(), room = Viewport->Rect().Width;
  int shown = 1;
  while (shown < CardCount() && WidthOf(shown + 1, least) < room) ++shown;
  // In a viewport of 500 with a minimum of 150 and a spacing of 10, three cards need 470 and four
  // need 630. The remaining 30 are shared, so each card becomes 150 + 10 = 160 wide. One card is
  // counted in any case and gets the full width of the viewport, even if that is below the
  // minimum.
  return TruncToInt32(static_cast<float>(TruncToInt32((room - WidthOf(shown, least)) / shown)) + least);
}

void ReorderableCardStrip::Layout() {
  CardWidth = CardWidthFor();
  spacing = Content->GetComponent<HorizontalOrVerticalLayoutGroup>()->Spacing();
  float needed = WidthOf(VisibleCardCount(), CardPrefab->GetComponent<LayoutElement>()->MinWidth());
  // Compares with the whole strip, not the viewport, because the arrow holders give up their room
  // when all cards fit.
  AllFit = !(needed > WidgetTree::RectOf(GetGameObject())->Rect().Width);
  Bar->SetSpacing(AllFit ? 0 : defaultSpacing);
  LeftArrowHolder->SetIgnoreLayout(AllFit);
  RightArrowHolder->SetIgnoreLayout(AllFit);
  AllFit ? DisablePaging() : EnablePaging();
  // Has to follow the paging step, since DisablePaging may still reduce CardWidth.
  for (auto& card : cards) {
    const Ref<RectTransform> place = WidgetTree::RectOf(card);
    // The column does not set the width of its cards.
    place->SetSizeDelta({static_cast<float>(CardWidth), place->SizeDelta().Y});
    card->GetComponent<LayoutElement>()->SetMinWidth(static_cast<float>(CardWidth));
  }
}

void ReorderableCardStrip::EnablePaging() {
  arrowsStale = false;  // cancels the removal of the arrows by an earlier layout in this frame
  CreateArrows();
  UpdateArrows();
}

void ReorderableCardStrip::DisablePaging() {
  // The arrows are destroyed in the next OnGUI, so a layout that needs them again before then can
  // keep them.
  arrowsStale = true;
  SetAnimating(false);
  TargetIndex = 0;
  Offset = 0;
  ApplyOffset();
  // The flexible width of the prefab serves as an upper limit here: with 200, a CardWidth of 500
  // becomes 200. Zero or less means no limit.
  float widest = CardPrefab->GetComponent<LayoutElement>()->FlexibleWidth();
  if (widest > 0) CardWidth = std::min(CardWidth, TruncToInt32(widest));
}

void ReorderableCardStrip::RefreshAndSnap() {
  Layout();
  SnapToCard();
}

void ReorderableCardStrip::CreateArrows() {
  if (!LeftArrow) LeftArrow = CreateArrow(LeftArrowHolder, -1, &ReorderableCardStrip::PreviousPage);
  if (!RightArrow) RightArrow = CreateArrow(RightArrowHolder, +1, &ReorderableCardStrip::NextPage);
}

Ref<RectTransform> ReorderableCardStrip::CreateArrow(const Ref<LayoutElement>& holder, float direction,
                                                     void (ReorderableCardStrip::*action)()) {
  auto arrow = Instantiate(ArrowPrefab, holder->GetTransform());
  arrow->GetComponent<Button>()->OnClick.AddListener(this, action);
  arrow->SetLocalScale({direction, 1, 1});
  // The left arrow is the same picture mirrored by a scale of -1. Its pivot is at x = 1 and that
  // of the right arrow at x = 0, so after mirroring both extend to the right from the left edge of
  // their holder.
  arrow->SetPivot({0.5f - direction * 0.5f, 0.5f});
  arrow->SetAnchorMin({0, 0.5f});
  arrow->SetAnchorMax({0, 0.5f});
  return arrow;
}

void ReorderableCardStrip::DestroyArrows() {
  // Clears the fields together with the objects, so CreateArrows will build new ones when paging
  // returns.
  for (auto& arrow : {std::exchange(LeftArrow, nullptr), std::exchange(RightArrow, nullptr)}) {
    if (arrow) Destroy(arrow->GetGameObject());
  }
}

void ReorderableCardStrip::UpdateArrows() {
  if (LeftArrow) UiExt::SetActive(LeftArrow, Offset < 0);
  if (RightArrow) UiExt::SetActive(RightArrow, MinOffset() < Offset);
}

float ReorderableCardStrip::MinOffset() const {
  // The lowest offset puts the last card at the right edge. Five cards of 160 with a spacing of 10
  // are 840 wide, so a viewport of 500 allows -340. It is 0 if everything fits.
  return std::min(0.0f, Viewport->Rect().Width - WidthOf(CardCount(), static_cast<float>(CardWidth)));
}

int ReorderableCardStrip::IndexAtOffset(float offset) const {
  return Pitch() > 0 ? Mathf::RoundToInt(-offset / Pitch()) : 0;
}

void ReorderableCardStrip::ApplyOffset() {
  // Offset is never positive: 0 shows the first card, and lower values move the content to the
  // left.
  Offset = Offset >= 0 ? 0 : std::max(Offset, MinOffset());
  Content->SetAnchoredPosition({Offset, 0});
  UpdateArrows();
}

void ReorderableCardStrip::GoToIndex() {
  Offset = OffsetForIndex(ClampIndex(TargetIndex));
  ApplyOffset();
}

void ReorderableCardStrip::SetAnimating(bool value) {
  Animating = value;
  // Cards cannot be clicked while they move.
  Content->GetComponent<CanvasGroup>()->BlocksRaycasts = !value;
}

void ReorderableCardStrip::ScrollToCard(IEntity& entity) {
  SetTargetToCard(entity);
  GoToIndex();
  SetAnimating(false);
}

void ReorderableCardStrip::ScrollToCardOf(const Component& component) {
  auto entity = component.GetComponent<EntityBehaviour>()->Entity;
  if (entity && ContainsCard(*entity)) ScrollToCard(*entity);
}

void ReorderableCardStrip::PreviousPage() {
  // TargetIndex may lie beyond the last page, so it is limited first. With a target of 6 and a
  // MaxIndex of 3 the result is 2, and the strip moves on the first click.
  if (TargetIndex > 0) TargetIndex = std::min(TargetIndex, MaxIndex()) - 1;
}

void ReorderableCardStrip::NextPage() {
  if (TargetIndex < MaxIndex()) ++TargetIndex;
}

void ReorderableCardStrip::SnapToCard() {
  float beyond = Pitch() > 0 ? std::fmod(Offset, Pitch()) : 0;
  // Snaps in the direction of the last drag. With a Pitch of 170 and an Offset of -200, `beyond`
  // is -30: a drag to the right gives -170 and index 1, a drag to the left gives -340 and index 2.
  TargetIndex = IndexAtOffset(dragDistance >= 0 ? Offset - beyond : Offset - (Pitch() + beyond));
  ApplyOffset();
}

void ReorderableCardStrip::Update() {
  // The last page ends at the last card, so its offset can lie between two cards.
  float target = std::max(OffsetForIndex(ClampIndex(TargetIndex)), MinOffset()), way = target - Offset;
  if (Dragging || (way == 0 && !Animating)) return;
  float step = Time::DeltaTime() * (Pitch() / SecondsPerCard);
  // The speed is constant, and a step that would reach or pass the target lands exactly on it and
  // ends the animation.
  SetAnimating(step < std::fabs(way));
  Offset = Animating ? Offset + std::copysign(step, way) : target;
  ApplyOffset();
}

void ReorderableCardStrip::OnScroll(PointerEventData* data) {
  if (!AllFit && !Dragging) data->ScrollDelta.Y > 0 ? PreviousPage() : NextPage();
}

void ReorderableCardStrip::OnBeginDrag(PointerEventData*) {
  if (AllFit) return;
  Dragging = true;
  dragDistance = 0;
}

void ReorderableCardStrip::OnDrag(PointerEventData* data) {
  if (AllFit) return;
  // The pointer moves in screen pixels, the content in canvas units: 30 pixels at a scale of 1.5
  // are 20 units.
  float way = data->Delta.X / GetComponentInParent<Canvas>()->ScaleFactor;
  Offset += way;
  dragDistance += way;
  ApplyOffset();
}

void ReorderableCardStrip::OnEndDrag(PointerEventData*) {
  // Reset before the test of AllFit, because a layout during the drag may have set it, and Update
  // stands still while Dragging is true.
  Dragging = false;
  if (AllFit) return;
  SnapToCard();
  SetAnimating(false);
}

void ReorderableCardStrip::OnGUI() {
  if (std::exchange(arrowsStale, false)) DestroyArrows();
  // Compares whole units, as stored by Awake, so a change of a fraction causes no new layout.
  if (int width = TruncToInt32(Viewport->Rect().Width); width != viewportWidth) {
    viewportWidth = width;
    Layout();
    GoToIndex();
  }
  // Reacts to key presses alone; otherwise a held axis would step with every other GUI event too.
  if (!KeyboardEnabled || AllFit || GuiEvent::Current()->Type != EventType::KeyDown) return;
  if (float axis = InputNames::Axis0(); axis != 0) StepSelection(axis > 0 ? +1 : -1);
}

}  // namespace game
