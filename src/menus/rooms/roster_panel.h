#pragma once

#include "framework/injected.h"
#include "menus/rooms/row_list_view.h"
#include "net/protocol/shared_marker.h"
#include "ui/building/ui_area.h"

namespace platform {
class Graphic;
class Image;
class Texture2D;
}  // namespace platform

namespace game {

class ItemListHeader;
class ItemModelAccessors;
class ItemModelProvider;
class ItemOwnerList;
class VirtualListRow;
struct HolderEntry;

/// The layout of a roster: the room on the left, its members on the right, the buttons below.
struct RosterAreas {
  UiArea Room, Columns, States, Controls, Actions;
  RosterAreas();
};

/// Shows the members of a battle room by side, the map, and the player's vehicle.
class RosterPanel : public Behaviour, public IComponent {
 public:
  /// The controls for the hull or the weapon.
  struct ItemPart {
    Ref<Text> Name, Value;
    Ref<ItemListHeader> Skins, Paints;
    RECORD(Name, Value, Skins, Paints)
  };

  Ref<RowListView> FirstList, SecondList;
  Ref<GameObject> SecondSideRoot, SecondSideSwitch;
  Ref<Image> Picture;
  Ref<Text> Title, ModeCaption, VariantCaption;
  Ref<ItemOwnerList> HolderList;
  ItemPart Hull, Weapon;
  Ref<GameObject> LockObject, ActionDecor, ExtraObject;
  std::vector<Ref<GameObject>> SideParts;                 // visible while there are two sides
  std::vector<Ref<Graphic>> FirstColours, SecondColours;  // parts of each list that show the colour of its side
  Ref<Selectable> JoinButton, ActionButton;
  FIELDS(Behaviour, FirstList, SecondList, SecondSideRoot, SecondSideSwitch, Picture, Title, ModeCaption,
         VariantCaption, HolderList, Hull, Weapon, LockObject, ActionDecor, ExtraObject, SideParts, FirstColours,
         SecondColours, JoinButton, ActionButton)
  bool TwoSided = false;
  std::shared_ptr<ItemModelAccessors> FirstItem, SecondItem;  // hull and weapon

  static inline Injected<ItemModelProvider> ItemSource;

  /// Makes the object a roster. Its entity exists while the roster is visible.
  static Ref<RosterPanel> Build(GameObject& object);
  // Adds a line with a caption. Returns the label for the value.
  static Ref<Text> AddRule(GameObject& rules, std::string_view name, std::string_view caption);

  void SetMode(bool twoSided, int limitTwoSided, int limitSingle);
  void PlaceMember(IEntity& member, bool marked, bool alternate);  // team 1 is listed in `SecondList`
  void MoveToFirst(IEntity& member, bool marked, bool alternate);
  void MoveToSecond(IEntity& member, bool marked, bool alternate);
  void RemoveMember(const IEntity& member);
  bool HasMember(const IEntity& member) const;
  void ClearMembers();
  void UpdateJoinButton();
  void SetDisplayMode(bool showPlaceholders);
  void ShowAddButtons(int side);
  void ShowAddButtonOf(int team);  // the button is below the list of this team

  void SetPicture(const Ref<Texture2D>& texture);  // null hides the picture
  void SetLockVisible(bool visible) { LockObject->SetActive(visible); }
  void SetExtraVisible(bool visible) { ExtraObject->SetActive(visible); }
  void SetActionState(bool shown, bool enabled);

  void ShowFirstItem() { ShowItem(Hull, *FirstItem); }
  void ShowSecondItem() { ShowItem(Weapon, *SecondItem); }
  void RefreshFirstHeaders();
  void RefreshSecondHeaders();
  void RebuildHolders(const std::vector<HolderEntry>& entries);

  void OnEnable() override;
  void OnDisable() override;

 private:
  static void ShowItem(const ItemPart& part, const ItemModelAccessors& item);
  void OnHolderPicked(const Ref<VirtualListRow>& row);
  void OnItemPicked(const Ref<VirtualListRow>& row);
};

}  // namespace game
