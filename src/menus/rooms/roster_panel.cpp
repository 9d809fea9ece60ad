/*
 * Builds the view of a battle room and keeps it in step with component events. `Build` creates the
 * controls once, and after that two systems drive the panel. `RosterSystem` handles the room, its
 * members, parties, lock and map picture, while `RosterVehicleSystem` handles the mounted hull and
 * weapon and the list of vehicles. Both rebuild state from the entities when a panel appears, then
 * apply smaller changes as components come and go. The panel's own methods choose the list for a
 * member and pass the player's picks on to the entities or item models. `SetMode` has to run
 * before members are placed, because the choice of list depends on `TwoSided`.
 */
#include "menus/rooms/roster_panel.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/garage/item_details_panel.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_owner_list.h"
#include "menus/results/team_colours.h"
#include "menus/rooms/room_code_panel.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/entity_picture.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

/// Lists the items that the player can use now. The caption names the mounted item.
void Offer(ItemListHeader& list, ItemList items) {
  // Filtering comes first, so the search for the mounted item and the check for an empty list
  // below both see only what the player can pick.
  std::erase_if(items, [](auto& item) { return !item->OwnedItem || item->PurchasePending; });
  list.ShowMarked(items);
  // If no remaining item is mounted, this function sets neither selection nor caption.
  const auto mounted = std::ranges::find_if(items, [](auto& item) { return item->IsFlaggedOwned(); });
  if (mounted != items.end()) {
    list.Model->SetSelected(Boxed(*mounted));
    list.Label->SetContent((*mounted)->Name());
  }
  // With nothing to choose from, the list can't be opened.
  UiExt::SetButtonInteractable(list, !items.empty());
}

// Gives null when the provider's model for the entity is of another type. `Bind` and `FillHolders`
// rely on that to skip such entities, so keep their checks.
std::shared_ptr<ItemModelAccessors> ModelOf(IEntity& item) {
  return std::dynamic_pointer_cast<ItemModelAccessors>(RosterPanel::ItemSource->GetOrCreateFor(item));
}

// Builds a dropdown of type `T` inside a new child of fixed height. The child's callback fills
// `dropdown` by reference, so the reference is valid only once `Ui::Child` has run it.
template <class T>
Ref<T> AddDropdown(GameObject& parent, std::string_view name, const Ref<GameObject>& rowContent) {
  Ref<T> dropdown;
  Ui::Child(parent, name, [&](GameObject& object) {
    BoxLayout::KeepHeight(object, 40);
    dropdown = DropdownPopup::Build<T>(object, rowContent);
    // Shown until the list is filled.
    dropdown->Label->GetGameObject()->template AddComponent<Caption>()->Key = {"room.nothing"};
  });
  return dropdown;
}

// Puts a small caption above a dropdown. Skins and paints share this shape, and both use the item
// details panel as the content of their rows.
Ref<ItemListHeader> AddLooks(GameObject& looks, std::string_view name, std::string_view caption) {
  GameObject& column = *Ui::Column(looks, name);
  BoxLayout::Stack(column, 0)->SetSpacing(2);
  Ui::Note(column, "Caption", caption);
  return AddDropdown<ItemListHeader>(column, "Value", ItemDetailsPanelPrefab());
}

/// Adds the name and value of the hull or weapon, with its skins and paints below.
RosterPanel::ItemPart AddItemPart(GameObject& room, std::string_view name) {
  GameObject& part = *Ui::Column(room, name);
  BoxLayout::Stack(part, 0)->SetSpacing(2);
  RosterPanel::ItemPart made{Ui::Label(part, "Name"), Ui::Note(part, "Value")};
  GameObject& looks = *Ui::Row(part, "Looks");
  // Lets the two columns keep their own heights instead of being stretched to the height of the
  // row.
  looks.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
  made.Skins = AddLooks(looks, "Skins", "room.skin");
  made.Paints = AddLooks(looks, "Paints", "room.paint");
  constexpr int pictureRow = 64;
  // Rows of these lists show pictures, so both get the same row height here, after the dropdowns
  // have been built.
  for (const auto& list : {made.Skins, made.Paints})
    list->Model->GetComponent<OptionListView>()->RowHeight = pictureRow;
  constexpr float more = 200;  // the open lists are wider, so that their rows fit
  // Skins are the left column and paints the right one, so each popup grows towards the other's
  // side: this one moves its right edge 200 to the right, the next moves its left edge 200 to the
  // left. Both lookups need the child to be called "Popup".
  made.Skins->GetTransform()->Find("Popup")->GetComponent<RectTransform>()->SetOffsetMax({more, 0});
  made.Paints->GetTransform()->Find("Popup")->GetComponent<RectTransform>()->SetOffsetMin({-more, 0});
  return made;
}

/// Adds a line in the side's colour above the list.
Ref<Image> AddSideMark(GameObject& list, const Color& colour) {
  const Ref<Image> mark = Ui::Picture(list, "Side");
  mark->SetColor(colour);
  // The negative inset places the mark outside the list, above its top edge, so it covers no row.
  // The line is 4 high.
  mark->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, -Gap::Small, 4);
  return mark;
}

// Fills the left column from top to bottom. The controls are stacked in the order in which they
// are created, so moving a call also moves the control on the screen.
void BuildRoom(RosterPanel& panel, GameObject& room) {
  UiSurface::Window(room);
  BoxLayout::Stack(room);
  panel.Picture = Ui::Add<Image>(room, "Picture");
  // Map pictures may have other proportions than the space of fixed height reserved for them
  // below.
  panel.Picture->SetPreserveAspect(true);
  BoxLayout::KeepHeight(*panel.Picture->GetGameObject(), 192);
  panel.Picture->GetGameObject()->SetActive(false);  // hidden until the room has a picture
  panel.Title = Ui::Title(room, "Title");
  Ui::Column(room, "Rules", [&](GameObject& rules) {
    BoxLayout::Stack(rules, 0)->SetSpacing(4);
    panel.ModeCaption = RosterPanel::AddRule(rules, "Mode", "settingsMode");
    panel.VariantCaption = RosterPanel::AddRule(rules, "Variant", "settingsGravity");
  });
  const Ref<Text> lock = Ui::Label(room, "Lock", "room.locked");
  lock->SetColor(UiSurface::Warning);
  panel.LockObject = lock->GetGameObject();
  // The heading starts hidden and appears only through `SetExtraVisible`. The vehicle list below
  // it is shown or hidden separately by `RebuildHolders`.
  panel.ExtraObject = Ui::Heading(room, "Vehicle", "room.vehicle")->GetGameObject();
  panel.ExtraObject->SetActive(false);
  panel.HolderList = AddDropdown<ItemOwnerList>(room, "Vehicles", HolderRow::Prefab());
  panel.Hull = AddItemPart(room, "Hull");
  panel.Weapon = AddItemPart(room, "Weapon");
}

/// Adds the buttons in the lower right corner: change side, invite friends, start.
void BuildActions(RosterPanel& panel, GameObject& actions) {
  const auto line = actions.GetComponent<HorizontalLayoutGroup>();
  // Buttons keep their own widths and gather at the right end, instead of sharing the whole row.
  line->SetChildForceExpandWidth(false);
  line->SetChildAlignment(TextAnchor::MiddleRight);
  // Kept as a bare object, because the panel only shows or hides it: `SetMode` hides it when the
  // mode has no sides.
  panel.SecondSideSwitch =
      ButtonLook::WithIcon(Ui::AddButton(actions, "ChangeSide", "room.changeSide"), "refresh")->GetGameObject();
  panel.JoinButton = ButtonLook::WithIcon(Ui::AddButton(actions, "Invite", "room.inviteFriends"), "plus");
  panel.ActionButton = Ui::MakeMain(Ui::AddButton(actions, "Start", "room.start"));
  BoxLayout::KeepWidth(*panel.ActionButton->GetGameObject(), 240);
}

/// Shows the room that the player is in.
class RosterSystem : public EntityLookup {
 public:
  // Upper bound for the places shown, whatever limit the room settings carry.
  static constexpr int MostPlaces = 100;
  using PanelNode = NodeWith<RosterPanel>;
  using EachPanel = Each<All<PanelNode>>;
  // The nodes below describe entities by the components they hold. Those derived from `RoomNode`
  // add one marker each, so a handler that takes such a node reacts to that marker coming or going
  // on a room.
  struct RoomNode : NodeWith<RoomSettingsComponent> {
    Has<RoomGroupComponent> Group;
  };
  struct OpenRoomNode : RoomNode {
    Has<RoomOpenMarker> Open;
  };
  struct OwnedRoomNode : RoomNode {
    Has<RoomOwnerMarker> Owned;
  };
  struct StartedRoomNode : RoomNode {
    Has<ProgressStartedMarker> Started;
  };
  // A member needs a side as well as a group before it can be placed, since `Place` and
  // `OfferInvitations` read `Side->Team`.
  struct MemberNode : NodeWith<RoomMemberComponent> {
    Has<RoomGroupComponent> Group;
    Has<TeamComponent> Side;
  };
  struct PartyMemberNode : MemberNode {
    Has<RoomPartyComponent> Party;
  };
  struct UserOfPartyNode : NodeWith<CurrentUserComponent> {
    Has<RoomPartyComponent> Party;
  };
  struct PlayerRowNode : NodeWith<EntityStatusSlotView> {
    Has<RoomMemberComponent> Member;
  };
  struct MemberRowNode : NodeWith<EntityStatusSlotView> {
    Has<ItemPairComponent> Items;
  };
  // A row whose entity also holds `T`. `ShowLook` uses it to react to either of two components
  // with a single handler.
  template <class T>
  struct RowNodeWith : NodeWith<EntityStatusSlotView> {
    Has<T> Look;
  };

  RosterSystem() {
    On<&RosterSystem::ShowRoom>();
    On<&RosterSystem::ApplySettings>();
    On<&RosterSystem::DetachShared>();
    On<&RosterSystem::ApplyPicture>();
    On<&RosterSystem::HideLock>();
    On<&RosterSystem::ShowLock>();
    On<&RosterSystem::ShowPlaces>();
    On<&RosterSystem::OfferInvitations>();
    On<&RosterSystem::PlaceMember>();
    On<&RosterSystem::MoveToParty>();
    OnLate<&RosterSystem::StayWithoutParty>();  // late, so that `RemoveMember` has removed members who leave the room
    On<&RosterSystem::GatherParty>();
    On<&RosterSystem::LeaveParty>();
    On<&RosterSystem::RemoveMember>();
    On<&RosterSystem::FillPairTexts>();
    On<&RosterSystem::ShowName>();
    On<&RosterSystem::ShowLook>();
  }

  // Together with `ApplySettings` this covers both orders of arrival: the panel may appear while a
  // room exists, or the room may appear while the panel is open. Both end in the same full
  // rebuild.
  void ShowRoom(ComponentAddedEvent&, PanelNode& panel, All<RoomNode> room) { Show(panel, *room); }
  void ApplySettings(ComponentAddedEvent&, RoomNode& room, EachPanel panel) { Show(*panel, room); }

  // Undoes what `Show` set up: the panel's entity leaves the room's group and the rows are
  // cleared. Title, captions and picture stay until the next `Show`.
  void DetachShared(ComponentRemovedEvent&, RoomNode&, EachPanel panel) {
    panel->Entity->RemoveComponentIfPresent<RoomGroupComponent>();
    panel->Its->ClearMembers();
  }

  // Completes the request made in `ShowMap`. The id is compared because pictures of other maps can
  // finish loading too, and those must not replace the one shown.
  void ApplyPicture(ComponentAddedEvent&, NodeWith<LoadedPictureComponent>& map, All<RoomNode> room, EachPanel panel) {
    if (map.Entity->Id() == room->Its->Settings.MapEntityId) panel->Its->SetPicture(EntityPicture::Of(*map.Entity));
  }

  // The lock is the reverse of the open marker: adding the marker hides it, removing the marker
  // shows it. `Show` applies the same rule when it reads the room's current state.
  void HideLock(ComponentAddedEvent&, OpenRoomNode&, EachPanel panel) { panel->Its->SetLockVisible(false); }
  void ShowLock(ComponentRemovedEvent&, OpenRoomNode&, EachPanel panel) { panel->Its->SetLockVisible(true); }

  /// Hides the free places once the battle has begun.
  void ShowPlaces(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, StartedRoomNode&, EachPanel panel) {
    // True when the marker was removed, so free places return once the battle is no longer
    // running. This matches the test in `Show`.
    panel->Its->SetDisplayMode(change.Is<ComponentRemovedEvent>());
  }
  void OfferInvitations(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, OwnedRoomNode& room,
                        EachPanel panel) {
    // Both buttons are hidden first. If ownership was lost, that is all there is to do; if it was
    // gained, the button appears only under the side of the player's own member.
    panel->Its->ShowAddButtons(0);
    if (change.Is<ComponentRemovedEvent>()) return;
    for (MemberNode& member : GroupNodesOfType<RoomGroupComponent, MemberNode>(*room.Entity)) {
      if (IsOwn(member)) panel->Its->ShowAddButtonOf(member.Side->Team);
    }
  }

  void PlaceMember(ComponentAddedEvent&, MemberNode& member, Joined<RoomGroupComponent, RoomNode> room,
                   EachPanel panel) {
    Place(*panel->Its, member, *room);
  }
  // The row is taken out and added again, because the party highlight is passed when a row is
  // added. `Place` then compares the member's party with the player's.
  void MoveToParty(ComponentAddedEvent&, PartyMemberNode& member, Joined<RoomGroupComponent, RoomNode> room,
                   EachPanel panel) {
    panel->Its->RemoveMember(*member.Entity);
    Place(*panel->Its, member, *room);
  }
  // Adds the row again with the party highlight off. Without the check for an existing row, a
  // member who lost the party by leaving the room would be put back into the list.
  void StayWithoutParty(ComponentRemovedEvent&, PartyMemberNode& member, EachPanel panel) {
    if (!panel->Its->HasMember(*member.Entity)) return;  // the member has left the room
    panel->Its->RemoveMember(*member.Entity);
    panel->Its->PlaceMember(*member.Entity, IsOwn(member), false);
    TeamMarkerView::Join(*member.Entity, 0, IsOwn(member));
  }
  // The player's own party decides the highlight of each row, so a change to it rebuilds the whole
  // roster instead of one row.
  void GatherParty(ComponentAddedEvent&, UserOfPartyNode&, All<RoomNode> room, EachPanel panel) { Show(*panel, *room); }
  void LeaveParty(ComponentRemovedEvent&, UserOfPartyNode&, All<RoomNode> room, EachPanel panel) {
    // With false, `Place` ignores the player's party. The component can still be on the entity
    // while its removal is being handled, and would otherwise keep the old highlights.
    Show(*panel, *room, false);
  }
  // Tries both lists, so the member's side doesn't matter. When the player's own row goes, the add
  // buttons go too, since they are tied to the player's side.
  void RemoveMember(ComponentRemovedEvent&, MemberNode& member, EachPanel panel) {
    panel->Its->RemoveMember(*member.Entity);
    if (IsOwn(member)) panel->Its->ShowAddButtons(0);
  }

  // Passes the second item of the pair before the first, each as a name followed by its id. Keep
  // this order when changing the arguments.
  void FillPairTexts(ComponentAddedEvent&, MemberRowNode& row) {
    auto nameOf = [](EntityId item) {  // empty for an item that is no longer sold
      const auto model = RosterPanel::ItemSource->GetOrCreate(item);
      return model ? model->Name() : "";
    };
    row.Its->SetTexts(nameOf(row.Items->Second), row.Items->Second, nameOf(row.Items->First), row.Items->First);
  }

  // A name can arrive after the row was made. Rows are matched by user id, because the name
  // belongs to the user's entity and not to the member's.
  void ShowName(ComponentAddedEvent&, NodeWith<NameTextComponent>& player, All<NodeList<PlayerRowNode>> rows) {
    for (PlayerRowNode& row : rows) {
      if (row.Member->UserId == player.Entity->Id()) row.Its->ShowName();
    }
  }
  // The event may come from a name or an icon. Only the row view, which both node types share, is
  // needed to redraw the card.
  void ShowLook(ComponentAddedEvent&, AnyOf<RowNodeWith<NameTextComponent>, RowNodeWith<IconKeyComponent>> changed) {
    NodeWith<EntityStatusSlotView>& member = changed;
    member.Its->RefreshCard();
  }

 private:
  // Rebuilds the panel from the room's present state, so it can be called again at any time for
  // the same room. Old rows are cleared before the mode changes, and members are placed last, once
  // sides, limits and buttons are set.
  static void Show(PanelNode& node, RoomNode& room, bool isInParty = true) {
    RosterPanel& panel = *node.Its;
    const BattleRoomSettings& settings = room.Its->Settings;
    panel.ClearMembers();
    const int places = Mathf::Clamp(settings.PrimaryLimit, 0, MostPlaces);  // limited, because each place becomes a row
    // Halves are rounded up, so an odd limit still fits on two sides. A limit of 7 gives 4 places
    // a side, or 7 in a single list; a limit of 250 is first cut to 100 and gives 50 a side; a
    // negative one gives 0.
    panel.SetMode(ModeRules::HasSides(settings.Mode), (places + 1) / 2, places);
    panel.ModeCaption->SetContent(Localization::Get(FormatText("room{0}", settings.Mode)));
    panel.VariantCaption->SetContent(Localization::Get(FormatText("room{0}", settings.Variant)));
    panel.SetDisplayMode(!room.Entity->HasComponentOf<ProgressStartedMarker>());
    panel.SetLockVisible(!room.Entity->HasComponentOf<RoomOpenMarker>());
    panel.ShowAddButtons(0);
    // The map's entity may not exist yet. In that case the title and picture are left as they
    // were.
    if (HasEntity(settings.MapEntityId)) ShowMap(panel, GetEntityById(settings.MapEntityId));
    // The panel may still belong to the group of an earlier room, so that is removed before it
    // joins this one.
    node.Entity->RemoveComponentIfPresent<RoomGroupComponent>();
    node.Entity->JoinGroup<RoomGroupComponent>(room.Group->Key);
    for (MemberNode& member : GroupNodesOfType<RoomGroupComponent, MemberNode>(*room.Entity))
      Place(panel, member, room, isInParty);
  }

  // Shows the name at once and the picture if it is already loaded. Otherwise the picture is
  // hidden, and requested if the map has a key for one; `ApplyPicture` shows it when it arrives.
  static void ShowMap(RosterPanel& panel, IEntity& map) {
    panel.Title->SetContent(EntityLooks::NameOf(map));
    auto picture = EntityPicture::Of(map);
    panel.SetPicture(picture);
    if (!picture && map.HasComponentOf<PictureKeyComponent>()) EntityPicture::Request(map);
  }

  // False for all members while there is no current user.
  static bool IsOwn(const MemberNode& member) {
    auto* user = NodesOfType<NodeWith<CurrentUserComponent>>().First();
    return user && member.Its->UserId == user->Entity->Id();
  }

  /// Adds a member's row. The rows of the player and the player's party are highlighted.
  static void Place(RosterPanel& panel, MemberNode& member, RoomNode& room, bool isInParty = true) {
    auto* user = NodesOfType<NodeWith<CurrentUserComponent>>().First();
    const bool isOwn = IsOwn(member);
    auto *party = member.Entity->TryGetComponentOf<RoomPartyComponent>(),
         *ownParty = user && isInParty ? user->Entity->TryGetComponentOf<RoomPartyComponent>() : nullptr;
    // The highlight needs both parties to exist and their ids to match. Two players without a
    // party are therefore not treated as party members of each other.
    panel.PlaceMember(*member.Entity, isOwn, party && ownParty && party->PartyId == ownParty->PartyId);
    // The add button depends on the player's side, which is known only when the player's own
    // member is placed.
    if (isOwn && room.Entity->HasComponentOf<RoomOwnerMarker>()) panel.ShowAddButtonOf(member.Side->Team);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterSystem);

// Carries no data. It exists only to run `ShowMounted` one step later than the removal of the
// mark.
struct VehicleUnmountedEvent : EcsEvent {};

/// Shows the player's mounted vehicle in the roster, and the vehicles that the player can choose.
class RosterVehicleSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<RosterPanel>;
  using HolderNode = NodeWith<OwnerEntryComponent>;
  struct MountedHolderNode : HolderNode {
    Has<FlaggedMarker> Mounted;
  };
  // Matches mounted items of other kinds too, such as paints. `Bind` sorts out which of them are a
  // hull or a weapon.
  struct MountedNode : NodeWith<ItemLinkComponent> {
    Has<FlaggedMarker> Mounted;
  };

  RosterVehicleSystem() {
    On<&RosterVehicleSystem::ShowVehicle>();
    OnLate<&RosterVehicleSystem::FollowItem>();
    On<&RosterVehicleSystem::FollowHolder>();
    On<&RosterVehicleSystem::ForgetHolder>();
    On<&RosterVehicleSystem::NoteUnmounted>();
    On<&RosterVehicleSystem::ShowMounted>();
  }

  // All mounted items are bound before the dropdowns are filled, so the lists are filled once,
  // with both hull and weapon known.
  void ShowVehicle(ComponentAddedEvent&, PanelNode& panel, All<NodeList<MountedNode>> items) {
    for (MountedNode& item : items) Bind(*panel.Its, *item.Entity);
    RefreshHeaders(*panel.Its);
    FillHolders(*panel.Its);
  }

  // The headers are refreshed even if `Bind` ignores the item. Mounting a paint changes neither
  // hull nor weapon, but the caption of its dropdown has to follow.
  void FollowItem(ComponentAddedEvent&, MountedNode& item, Each<All<PanelNode>> panel) {
    Bind(*panel->Its, *item.Entity);
    RefreshHeaders(*panel->Its);
  }

  // Covers a new vehicle as well as one that has just been mounted, since either changes what the
  // list shows.
  void FollowHolder(ComponentAddedEvent&, AnyOf<HolderNode, MountedHolderNode>, Each<All<PanelNode>> panel) {
    FillHolders(*panel->Its);
  }
  // The entity is passed along so that it is left out, because it can still be found among the
  // nodes while its removal is being handled.
  void ForgetHolder(ComponentRemovedEvent&, HolderNode& gone, Each<All<PanelNode>> panel) {
    FillHolders(*panel->Its, gone.Entity);
  }
  /// Lists the vehicles again in the next frame, because the removed mark still exists in this one.
  void NoteUnmounted(ComponentRemovedEvent&, MountedHolderNode&, Each<All<PanelNode>> panel) {
    NewEventOfType<VehicleUnmountedEvent>().AttachNode(*panel).ScheduleDelayed(0);
  }
  void ShowMounted(VehicleUnmountedEvent&, PanelNode& panel) { FillHolders(*panel.Its); }

 private:
  // Stores the model before showing it, since `ShowFirstItem` and `ShowSecondItem` dereference the
  // stored pointer. Any model that isn't a hull is taken as the weapon.
  static void Bind(RosterPanel& panel, IEntity& item) {
    auto model = ModelOf(item);
    if (!model) return;  // null for other items, such as paints
    const bool isHull = model->KindIndex == ItemModelAccessors::Hull;
    (isHull ? panel.FirstItem : panel.SecondItem) = model;
    isHull ? panel.ShowFirstItem() : panel.ShowSecondItem();
  }

  // Either item may still be unset when the first of the two arrives, and the refresh methods
  // dereference it.
  static void RefreshHeaders(RosterPanel& panel) {
    if (panel.FirstItem) panel.RefreshFirstHeaders();
    if (panel.SecondItem) panel.RefreshSecondHeaders();
  }

  // Builds the list anew from the vehicles that exist now. `gone` names a vehicle to leave out;
  // null leaves none out.
  static void FillHolders(RosterPanel& panel, const IEntity* gone = nullptr) {
    std::vector<HolderEntry> entries;
    for (HolderNode& holder : NodesOfType<HolderNode>()) {
      // A vehicle can be known before its hull or weapon entity is. It is skipped here, because
      // `GetEntityById` is called for both ids below.
      if (holder.Entity == gone || !HasEntity(holder.Its->FirstId) || !HasEntity(holder.Its->SecondId)) continue;
      auto hull = ModelOf(GetEntityById(holder.Its->FirstId)), weapon = ModelOf(GetEntityById(holder.Its->SecondId));
      if (!hull || !weapon) continue;
      // The entry keeps a shared reference to the vehicle's entity, which `OnHolderPicked` needs
      // when the row is chosen.
      entries.push_back({holder.Its->Name, holder.Entity->HasComponentOf<FlaggedMarker>(), hull->Name(), weapon->Name(),
                         hull->Level(), weapon->Level(), holder.Entity->Share()});
    }
    // Ordering by the entities themselves keeps the rows in a steady order, whichever order the
    // nodes are found in.
    SafeSort(entries, [](const HolderEntry& a, const HolderEntry& b) { return *a.Holder < *b.Holder; });
    panel.RebuildHolders(entries);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterVehicleSystem);

}  // namespace

// Divides the screen by cutting pieces off `Columns`, so the order of the cuts matters. The room
// takes 400 on the left first and keeps the full height. The buttons and then the controls are cut
// from the bottom of what is left, and the remainder holds the member lists.
RosterAreas::RosterAreas() {
  Columns = UiArea().Inset(Gap::Edge, Gap::Groups);
  Room = Columns.CutLeft(400, Gap::Groups);
  Actions = Columns.CutBottom(56, Gap::Inside);
  constexpr float listFooter = 48;  // height of the footer below each list
  // The gap above the controls is as high as the list footer, so the footer has space below the
  // lists.
  Controls = Columns.CutBottom(136, listFooter);
  States = Controls.CutLeft(360, Gap::Groups);
}

// Creates the component first, then fills its references area by area. Handlers and panel methods
// use these references without checking them, so a control added here must be assigned before the
// panel is used.
Ref<RosterPanel> RosterPanel::Build(GameObject& object) {
  const RosterAreas areas;
  auto panel = object.AddComponent<RosterPanel>();
  Ui::OwnEntity(object);
  Ui::Column(object, "Room", [&](GameObject& room) {
    areas.Room.Place(room);
    BuildRoom(*panel, room);
  });
  Ui::Row(object, "Actions", [&](GameObject& actions) {
    areas.Actions.Place(actions);
    BuildActions(*panel, actions);
  });
  const Ref<Text> hint = Ui::Note(object, "StartHint", "room.startHint");
  hint->SetAlignment(TextAnchor::MiddleRight);
  // The object is kept rather than the text, so `SetActionState` looks up the text inside it.
  panel->ActionDecor = hint->GetGameObject();
  Ui::Row(object, "Columns", [&](GameObject& columns) {
    columns.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Groups);
    areas.Columns.Place(columns);
    panel->FirstList = RowListView::Build(*Ui::Child(columns, "FirstSide"));
    // Starting colours only: `PlaceMember` sets them again once the player's side is known.
    panel->FirstColours = {AddSideMark(*panel->FirstList->GetGameObject(), UiSurface::Foe)};
    // Only the first mark needs to be listed. The second sits inside `SecondSideRoot`, which is
    // hidden as a whole when there are no sides.
    panel->SideParts = {panel->FirstColours[0]->GetGameObject()};
    panel->SecondSideRoot = Ui::Child(columns, "SecondSide");
    panel->SecondList = RowListView::Build(*panel->SecondSideRoot);
    panel->SecondColours = {AddSideMark(*panel->SecondSideRoot, UiSurface::Friend)};
  });
  return panel;
}

Ref<Text> RosterPanel::AddRule(GameObject& rules, std::string_view name, std::string_view caption) {
  GameObject& rule = *Ui::Row(rules, name);
  BoxLayout::Line(rule);
  const Ref<Text> label = Ui::Label(rule, "Caption", caption);
  label->SetColor(UiSurface::QuietText);
  // A fixed caption width makes the values of all rules start at the same position.
  BoxLayout::KeepWidth(*label->GetGameObject(), 160);
  return Ui::Label(rule, "Value");
}

// Subscribes to the vehicle list and the four item lists. `OnDisable` must name the same lists and
// methods, or a panel that is shown again would handle one pick several times.
void RosterPanel::OnEnable() {
  HolderList->ChosenCallback.AddListener(this, &RosterPanel::OnHolderPicked);
  for (auto& header : {Hull.Skins, Hull.Paints, Weapon.Skins, Weapon.Paints}) {
    header->ChosenCallback.AddListener(this, &RosterPanel::OnItemPicked);
  }
}

void RosterPanel::OnDisable() {
  HolderList->ChosenCallback.RemoveListener(this, &RosterPanel::OnHolderPicked);
  for (auto& header : {Hull.Skins, Hull.Paints, Weapon.Skins, Weapon.Paints}) {
    header->ChosenCallback.RemoveListener(this, &RosterPanel::OnItemPicked);
  }
}

// Expects rows that carry a `HolderEntry`. The event goes to the chosen vehicle's entity, and the
// list isn't changed here: it is filled again when `FlaggedMarker` is added or removed.
void RosterPanel::OnHolderPicked(const Ref<VirtualListRow>& row) {
  EngineAccess::SendEventToOwnEntity<ItemSelectedEvent>(std::shared_ptr(row->Data.As<HolderEntry>().Holder));
}

// Serves all four skin and paint lists, so each of their rows has to carry a shared
// `ItemViewModel`.
void RosterPanel::OnItemPicked(const Ref<VirtualListRow>& row) {
  const auto item = row->Data.As<std::shared_ptr<ItemViewModel>>();
  item->QueryServiceForItem();
  item->IsFlaggedOwnedOrByService();
}

// Doesn't move rows that are already listed, so `Show` clears the members before calling it and
// places them again afterwards.
void RosterPanel::SetMode(bool twoSided, int limitTwoSided, int limitSingle) {
  TwoSided = twoSided;
  SecondSideSwitch->SetActive(twoSided);
  SecondSideRoot->SetActive(twoSided);
  for (const Ref<GameObject>& part : SideParts) part->SetActive(twoSided);
  FirstList->SetRowLimit(twoSided ? limitTwoSided : limitSingle);
  // The limit of the second list is left alone in a single list mode, where that list is hidden
  // and `UpdateJoinButton` ignores it.
  if (twoSided) SecondList->SetRowLimit(limitTwoSided);
  UpdateJoinButton();
}

void RosterPanel::PlaceMember(IEntity& member, bool marked, bool alternate) {
  // The team is read only when there are two sides. Without sides everyone goes to the first list;
  // with sides, team 1 goes to the second and any other team to the first.
  const bool isSecond = TwoSided && PartOf<TeamComponent>(member).Team == 1;
  isSecond ? MoveToSecond(member, marked, alternate) : MoveToFirst(member, marked, alternate);
  UpdateJoinButton();
  // Only the player's own row decides the colours. If the player is in team 1, the second list
  // turns to `Friend` and the first to `Foe`; for other members the colours stay as they are.
  if (!marked) return;
  for (const auto& part : FirstColours) part->SetColor(isSecond ? UiSurface::Foe : UiSurface::Friend);
  for (const auto& part : SecondColours) part->SetColor(isSecond ? UiSurface::Friend : UiSurface::Foe);
}

// Removing the row from the other list first means that a member who changes sides is never listed
// twice.
void RosterPanel::MoveToFirst(IEntity& member, bool marked, bool alternate) {
  SecondList->RemoveRow(member);
  FirstList->AddRow(member, marked, alternate);
}

void RosterPanel::MoveToSecond(IEntity& member, bool marked, bool alternate) {
  FirstList->RemoveRow(member);
  SecondList->AddRow(member, marked, alternate);
}

// Callers needn't know the side. For most members one of the two calls finds no row.
void RosterPanel::RemoveMember(const IEntity& member) {
  FirstList->RemoveRow(member);
  SecondList->RemoveRow(member);
  UpdateJoinButton();
}

bool RosterPanel::HasMember(const IEntity& member) const {
  return FirstList->FindRow(member) || SecondList->FindRow(member);
}

void RosterPanel::ClearMembers() {
  FirstList->Clear();
  SecondList->Clear();
  UpdateJoinButton();
}

// Has to run after any change to rows, limits or mode, as the methods above do. Inviting is
// possible while a list in use has a free place; the second counts only with two sides.
void RosterPanel::UpdateJoinButton() {
  JoinButton->SetInteractable(FirstList->HasRoom() || (TwoSided && SecondList->HasRoom()));
}

void RosterPanel::SetDisplayMode(bool showPlaceholders) {
  FirstList->SetDisplayMode(showPlaceholders);
  SecondList->SetDisplayMode(showPlaceholders);
}

// Takes a list number, not a team: 1 is the first list, 2 the second, and any other value, such as
// 0, hides both buttons.
void RosterPanel::ShowAddButtons(int side) {
  FirstList->SetAddButtonVisible(side == 1);
  SecondList->SetAddButtonVisible(side == 2);
}

// Turns a team into a list number by the rule of `PlaceMember`: with two sides, team 1 gives 2 and
// team 0 gives 1. Without sides the result is 1 for each team.
void RosterPanel::ShowAddButtonOf(int team) { ShowAddButtons(TwoSided && team == 1 ? 2 : 1); }

void RosterPanel::SetPicture(const Ref<Texture2D>& texture) {
  UiExt::SetActive(*Picture, static_cast<bool>(texture));
  // The sprite is dropped as well, so the hidden image doesn't hold on to the previous map's
  // picture.
  if (!texture) return Picture->SetSprite(nullptr);
  const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  // Uses the whole texture, with the pivot in its centre.
  Picture->SetSprite(Sprite::Create(texture, whole, {0.5f, 0.5f}));
}

// Shows or hides the start and invite buttons together, while `enabled` affects only the start
// button. The hint stays visible in both cases and changes its text.
void RosterPanel::SetActionState(bool shown, bool enabled) {
  UiExt::SetActive(ActionButton, shown);
  ActionButton->SetInteractable(enabled);
  // Says who starts the battle.
  ActionDecor->GetComponentInChildren<Text>(true)->SetContent(
      Localization::Get(shown ? "room.startHint" : "room.waitHint"));
  UiExt::SetActive(JoinButton, shown);
}

void RosterPanel::ShowItem(const ItemPart& part, const ItemModelAccessors& item) {
  part.Name->SetContent(item.Name());
  part.Value->SetContent(item.ValueOf());
}

// Needs `FirstItem` to be set. Skins come from the mounted hull itself, so they change with it,
// while paints come from a set of the item provider.
void RosterPanel::RefreshFirstHeaders() {
  Offer(*Hull.Skins, FirstItem->Children);
  Offer(*Hull.Paints, ItemSource->ItemSetB1());
}

// The same for the weapon, with `SecondItem` set beforehand and the provider's other set for
// paints.
void RosterPanel::RefreshSecondHeaders() {
  Offer(*Weapon.Skins, SecondItem->Children);
  Offer(*Weapon.Paints, ItemSource->ItemSetB2());
}

// Without any vehicle the dropdown is hidden instead of being shown empty.
void RosterPanel::RebuildHolders(const std::vector<HolderEntry>& entries) {
  UiExt::SetActive(HolderList, !entries.empty());
  HolderList->Rebuild(entries);
}

}  // namespace game
