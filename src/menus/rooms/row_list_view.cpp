/*
 * Builds and maintains the list of players in a room: rows with members first, then empty rows up
 * to RowLimit. Adding or removing a member and changing the limit end in Refresh, which restores
 * the row count, height, counter, footer and grouping. CreateRow gives a row its entity while the
 * row is inactive; on activation, Bind sets the state, lends the row's components to the member
 * and builds the name card, and Release takes the components back. Filled rows have to stay ahead
 * of empty ones, because FilledCount stops at the first empty row.
 */
#include "menus/rooms/row_list_view.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "menus/players/player_actions_popup.h"
#include "menus/players/target_options.h"
#include "menus/players/target_popup.h"
#include "menus/results/team_colours.h"
#include "menus/rooms/roster_rows.h"
#include "model/items/entity_looks.h"
#include "model/rooms/party_events.h"
#include "model/rooms/room_components.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/icon_views.h"
#include "ui/entities/popup_builder.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/pointer_events.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_labels.h"
#include "ui/text/text_label_adapter.h"

namespace game {

Ref<EntityStatusSlotView> EntityStatusSlotView::Prefab(bool isOfOwnParty) {
  auto prefab = GameObject::Prefab(isOfOwnParty ? "PartyMemberRow" : "MemberRow", [&](GameObject& object) {
    object.SetActive(false);
    object.AddComponent<Image>()->SetColor(isOfOwnParty ? UiSurface::Hovered : UiSurface::Raised);
    object.AddComponent<LayoutElement>()->SetPreferredHeight(64);
    object.AddComponent<EntityBehaviour>();  // so that the row is not part of the panel's entity
    auto row = object.AddComponent<EntityStatusSlotView>();
    row->CardPrefab = SubjectPopupPrefab();
    row->AlertColour = UiSurface::Own;
    row->Placeholder = Ui::Child(object, "Placeholder", [](GameObject& place) {
      const Ref<Text> text = Ui::Label(place, "Text", "room.free");
      text->SetColor(UiSurface::QuietText);
      Ui::Inset(*text->GetGameObject(), Gap::Inside, Gap::Inside);
    });
    row->Content = Ui::Row(object, "Content", [&](GameObject& content) {
      constexpr int inside = static_cast<int>(Gap::Inside);
      content.GetComponent<HorizontalLayoutGroup>()->SetPadding({inside, inside, 2, 2});
      content.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      GameObject& member = *Ui::Column(content, "Member");
      BoxLayout::Stack(member, 0)->SetSpacing(0);
      member.GetComponent<VerticalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleLeft);
      BoxLayout::TakeRest(member);
      row->Vehicle = Ui::Row(member, "Vehicle", [&](GameObject& vehicle) {
        vehicle.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Inside);
        vehicle.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
        row->TextA = Ui::Note(vehicle, "Hull");
        row->TextB = Ui::Note(vehicle, "Weapon");
        row->TextC = Ui::HiddenLabel(vehicle, "HullId");  // hidden, because item ids mean nothing to players
        row->TextD = Ui::HiddenLabel(vehicle, "WeaponId");
      });
      row->Icon = Ui::Label(content, "Own", "room.member.own")->GetGameObject();
      row->Caption = Ui::Label(content, "State");
      // Equal widths align the columns of all rows.
      for (const auto& state : {row->Icon, row->Caption->GetGameObject()})
        state->AddComponent<LayoutElement>()->SetPreferredWidth(104);
      row->ActionButton = ButtonLook::IconOnly(
          Ui::Action(content, "Action", "entryMore", row, &EntityStatusSlotView::OpenMenu), "more");
      row->ActionButton->GetComponent<LayoutElement>()->SetFlexibleWidth(0);
    });
    // Companion and Party are the optional parts that Registrations lends to the member along with
    // the row itself.
    const auto menu = object.AddComponent<TargetOptionsView>();
    menu->Prefab = EntityActionPopup::Prefab();
    row->Companion = menu;
    row->Party = TeamMarkerView::Add(object);
  });
  return prefab->GetComponent<EntityStatusSlotView>();
}

// Bind and Release both use this list, so what is lent to the member is also what is taken back.
// Parts that are not set are left out.
std::vector<Ref<IComponent>> EntityStatusSlotView::Registrations() {
  std::vector<Ref<IComponent>> parts{Ref<EntityStatusSlotView>(this)};
  if (Companion) parts.push_back(Companion);
  if (Party) parts.push_back(Party);
  return parts;
}

// Reads Entity and Marked, so both must be set before the row is activated. An empty row gets its
// look but lends nothing and has no card. The action button works for a filled row that is not
// marked.
void EntityStatusSlotView::Bind() {
  ShowState();
  SetDisplayMode(ShowPlaceholder);
  if (auto member = Entity) {
    for (auto& part : Registrations()) WidgetTree::Lend(part, *member);
    const auto* party = member->TryGetComponentOf<RoomPartyComponent>();
    // Members without a party join with id 0.
    if (Party) TeamMarkerView::Join(*member, party ? party->PartyId : 0, Marked);
    BuildCard();
  }
  ActionButton->SetInteractable(Entity && !Marked);
  if (HoverBehaviour && !ActionButton->Interactable()) HoverBehaviour->SetEnabled(false);
}

void EntityStatusSlotView::Release() {
  // An empty row has lent nothing, and without the engine service there is nothing to take the
  // parts back from.
  if (auto member = Entity; member && EngineAccess::EngineService) {
    for (auto& part : Registrations()) WidgetTree::TakeBack(part, *member);
  }
}

// Replaces the old card with a new one, so it can also run again when the entity changes, as
// RefreshCard does. Entity must be set. ShowName comes last because it writes into the new card.
void EntityStatusSlotView::BuildCard() {
  SceneObjectUtil::Discard(Card);
  auto* icon = Entity->TryGetComponentOf<IconKeyComponent>();
  bool isActive = Entity->HasComponentOf<ActiveIconMarker>();
  Card = Instantiate(CardPrefab);
  Card->AddComponent<TargetLabelView>()->Prefab = TargetActionPopup::Prefab();
  PopupBuilder::Init(Entity->Id(), Card, icon ? icon->Key : "", isActive).SetPanelFlag().Show();
  // The parent of Vehicle is the Member column, so as its first child the card sits above the
  // vehicle line.
  Card->GetTransform()->SetParent(Vehicle->GetTransform()->Parent(), false);
  Card->GetTransform()->SetAsFirstSibling();
  const auto name = Card->GetComponentInChildren<Button>(true);
  name->GetComponent<Image>()->SetColor(Color::Clear);  // the row already has a background
  name->SetEnabled(!Marked);
  name->OnClick.Wire(name->GetGameObject()->AddComponent<EntityEventTrigger<PointerClickEvent>>(),
                     &EntityEventTrigger<PointerClickEvent>::Send);
  Ui::Inset(*name->GetComponentInChildren<Text>(true)->GetGameObject(), 0, 0);
  if (!icon) UiExt::SetActive(Card->GetComponentInChildren<StateIconView>(true), false);
  ShowName();
}

void EntityStatusSlotView::RefreshCard() {
  if (Card) BuildCard();  // null while the row is being filled
}

// The entity's own name wins, and the player's name is used if it is empty. If the user is not
// loaded, the card gets no target and the name may stay empty.
void EntityStatusSlotView::ShowName() {
  std::string name = EntityLooks::NameOf(*Entity);
  const auto* member = Entity->TryGetComponentOf<RoomMemberComponent>();
  if (member && EntityLookup::HasEntity(member->UserId)) {
    IEntity& player = EntityLookup::GetEntityById(member->UserId);
    if (name.empty()) name = EntityLooks::NameOf(player);
    Card->GetComponent<TargetLabelView>()->Target = player.Share();
  }
  Card->GetComponentInChildren<TextLabelAdapter>(true)->SetText(name);
}

// Needs a member; Bind disables the button in an empty row.
void EntityStatusSlotView::OpenMenu() { EngineAccess::SendEvent(PointerClickEvent(), *Entity); }

// With placeholders off, an empty row shows neither part but still takes up its height in the
// list.
void EntityStatusSlotView::SetDisplayMode(bool showPlaceholder) {
  ShowPlaceholder = showPlaceholder;
  Placeholder->SetActive(IsEmpty() && showPlaceholder);
  Content->SetActive(!IsEmpty());
}

// The second pair comes first in the parameters. TextA and TextC, the hull labels in the prefab,
// take the first name and id; TextB and TextD, the weapon labels, take the second.
void EntityStatusSlotView::SetTexts(std::string_view secondName, std::int64_t secondId, std::string_view firstName,
                                    std::int64_t firstId) {
  TextA->SetContent(firstName);
  TextB->SetContent(secondName);
  TextC->SetContent(PrefixedNumberLabel::Write(firstId));
  TextD->SetContent(PrefixedNumberLabel::Write(secondId));
}

void EntityStatusSlotView::ShowState() { ShowState(Entity && Entity->HasComponentOf<ProgressStartedMarker>()); }
void EntityStatusSlotView::ShowState(bool isFighting) {
  // The order sets the priority: fighting, then watching, then ready. An empty row ends up with
  // the default look.
  if (isFighting) return ShowThird();
  if (Entity && Entity->HasComponentOf<MemberWatchesMarker>()) return ShowCaption(WatchingKey, NormalColour);
  const bool isReady =
      Entity && (Entity->HasComponentOf<ActiveOptionComponent>() || Entity->HasComponentOf<MemberReadyMarker>());
  isReady ? ShowSecond() : ShowDefault();
}
// Icon and Caption share one column of the row, so showing one means hiding the other. ShowCaption
// does the reverse.
void EntityStatusSlotView::ShowMarkedLook() {
  UiExt::SetActive(Caption, false);
  Icon->SetActive(true);
  Caption->SetContent("");
  Caption->SetColor(NormalColour);
}

void EntityStatusSlotView::ShowCaption(const LocalizedKey& key, const Color& colour) {
  Icon->SetActive(false);
  UiExt::SetActive(Caption, true);
  Caption->SetContent(key.Text());
  Caption->SetColor(colour);
}

Ref<RowListView> RowListView::Build(GameObject& object) {
  auto list = object.AddComponent<RowListView>();
  object.AddComponent<LayoutElement>()->SetMinWidth(400);
  list->RowPrefab = EntityStatusSlotView::Prefab();
  list->AlternateRowPrefab = EntityStatusSlotView::Prefab(true);
  list->Content = WidgetTree::BuildScrollView(*Ui::Child(object, "Rows"))->Content;
  list->Content->GetGameObject()->AddComponent<VerticalLayoutGroup>()->SetSpacing(4);
  Ui::Row(object, "Footer", [&](GameObject& footer) {
    list->Footer = Ui::Fill(footer);
    list->Footer->SetAnchorMin({0, 1});
    list->Footer->SetSizeDelta({0, 32});
    footer.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    Ui::Label(footer, "Caption", "roomPlayers")->SetColor(UiSurface::QuietText);
    list->CounterText = Ui::Label(footer, "Counter");
    list->AddButton = ButtonLook::IconOnly(Ui::AddButton(footer, "Add", "room.invite"), "plus");
  });
  return list;
}

RowListView::Row RowListView::FindRow(const IEntity& member) const {
  for (auto& row : Rows()) {
    if (row->Entity && *row->Entity == member) return row;
  }
  return nullptr;
}

// The index of the first empty row equals the number of members as long as filled rows come first.
// If no row is empty, it is the number of rows.
int RowListView::FilledCount() const {
  auto rows = Rows();
  return static_cast<int>(std::ranges::find_if(rows, [](const Row& row) { return row->IsEmpty(); }) - rows.begin());
}

bool RowListView::HasRoom() const {
  return std::ranges::count_if(Rows(), [](const Row& row) { return row->Content->ActiveSelf(); }) < RowLimit;
}

// A null member makes an empty row. Marked rows use the alternate prefab even if alternate is
// false.
RowListView::Row RowListView::CreateRow(std::shared_ptr<IEntity> member, bool marked, bool alternate) {
  auto row = Instantiate(marked || alternate ? AlternateRowPrefab : RowPrefab, Content);
  UiExt::SetActive(row, false);  // the row calls `Bind` when it is activated
  row->Entity = std::move(member);
  row->Marked = marked;
  row->SetDisplayMode(ShowPlaceholders);
  UiExt::SetActive(row, true);
  return row;
}

// Skips a member who already has a row. The new row is created at the end and moved to the first
// empty place: with 3 members and a limit of 8, it goes from index 8 to 3, and TrimExcess then
// drops the empty row pushed to index 8.
void RowListView::AddRow(IEntity& member, bool marked, bool alternate) {
  if (FindRow(member)) return;
  auto row = CreateRow(member.Share(), marked, alternate);
  row->GetTransform()->SetSiblingIndex(FilledCount());
  Refresh();
}

void RowListView::RemoveRow(const IEntity& member) {
  auto row = FindRow(member);
  if (!row) return;
  SceneObjectUtil::Discard(row->GetGameObject());
  Refresh();
}

// Does not call Refresh, so no empty rows replace the old ones here.
void RowListView::Clear() {
  for (auto& row : Rows()) SceneObjectUtil::Discard(row->GetGameObject());
}

void RowListView::SetRowLimit(int limit) {
  RowLimit = limit;
  Refresh();
}

void RowListView::SetDisplayMode(bool showPlaceholders) {
  ShowPlaceholders = showPlaceholders;
  for (auto& row : Rows()) row->SetDisplayMode(showPlaceholders);
}

void RowListView::SetAddButtonVisible(bool visible) { UiExt::SetActive(AddButton, visible); }

// The height depends on the number of rows, so it comes after trimming and filling. The footer
// reads that height, so it comes later still.
void RowListView::Refresh() {
  TrimExcess();
  FillPlaceholders();
  UpdateContentHeight();
  UpdateCounter();
  PlaceFooter(HasRoom());
  SortByGroup();
}

void RowListView::RefreshAndScrollToTop() {
  Refresh();
  if (auto scroll = GetComponentInChildren<ScrollRect>()) scroll->SetVerticalNormalizedPosition(1);
}

void RowListView::OnRectTransformDimensionsChange() {
  // Build sets AddButton last, so once it is there, the Content and Footer that PlaceFooter needs
  // are there too.
  if (AddButton) PlaceFooter(HasRoom());
}

void RowListView::TrimExcess() {
  auto rows = Rows();
  // A negative limit counts as 0, which keeps the index in range.
  for (int i = std::max(RowLimit, 0); i < std::ssize(rows); ++i) SceneObjectUtil::Discard(rows[i]->GetGameObject());
}

void RowListView::FillPlaceholders() {
  for (auto count = std::ssize(Rows()); count < RowLimit; ++count) CreateRow(nullptr, false, false);
}

void RowListView::UpdateContentHeight() {
  // A row takes 64 plus the spacing of 4, so 8 rows make 8 * 68 = 544.
  float pitch = Content->GetComponent<HorizontalOrVerticalLayoutGroup>()->Spacing() +
                RowPrefab->GetComponent<LayoutElement>()->PreferredHeight();
  WidgetTree::SetHeight(Content, Content->ChildCount() * pitch);
}

void RowListView::UpdateCounter() { CounterText->SetContent(FormatText("{0} / {1}", FilledCount(), RowLimit)); }

void RowListView::PlaceFooter(bool canAdd) {
  // The footer follows the rows but stops at the end of the list: with 544 of rows in a list 400
  // high, it goes to -420.
  float visible = std::min(Content->Rect().Height, WidgetTree::RectOf(GetGameObject())->Rect().Height);
  WidgetTree::SetY(Footer, -(visible + 20));
  AddButton->SetInteractable(canAdd);
}

// Brings the rows of a party together at the top. Rows without a party keep their order below, and
// since empty rows have no party, they stay behind the filled ones, as FilledCount requires.
void RowListView::SortByGroup() {
  OrderedMap<EntityId, std::vector<Row>> parties;
  for (auto& row : Rows()) {
    auto* party = row->Entity ? row->Entity->TryGetComponentOf<RoomPartyComponent>() : nullptr;
    if (party) parties[party->PartyId].push_back(row);
  }
  for (auto& [id, rows] : parties) {
    for (auto& row : rows) row->GetTransform()->SetAsFirstSibling();
  }
}

}  // namespace game
