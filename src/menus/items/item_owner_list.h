#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"
#include "ui/dropdowns/dropdown.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// A vehicle to choose in an ItemOwnerList.
struct HolderEntry {
  std::string Name;
  bool Enabled = false;                   // whether the vehicle is mounted
  std::string TextA, TextB;               // names of the hull and the weapon
  std::int64_t NumberA = 0, NumberB = 0;  // levels of the hull and the weapon
  std::shared_ptr<IEntity> Holder;        // the vehicle's entity, which has an ItemHolder

  bool operator==(const HolderEntry&) const = default;
  std::string ToText() const { return Name; }
};

/// On a user who drives a borrowed vehicle.
struct BorrowedSlotComponent : PlainComponent, SharedMarker {
  EntityId GroupEntity = 0;
  FIELDS(PlainComponent, GroupEntity)
};

/// A dropdown of vehicles. Its options are HolderEntry records.
class ItemOwnerList : public DropdownPopup {
 public:
  ItemOwnerList() { MaxHeight = 210; }
  FIELDS(DropdownPopup)
  void Rebuild(const std::vector<HolderEntry>& entries);
  static bool IsPreferred(const HolderEntry& candidate, const HolderEntry* current);
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

class HolderRow : public Behaviour, public IListRowContent {
 public:
  Ref<Text> Title, Detail;
  FIELDS(Behaviour, Title, Detail)
  static Ref<GameObject> Prefab();
  void FillRow(const HolderEntry& entry);
  void SetData(const Boxed& data) override { FillRow(data.As<HolderEntry>()); }
  void OnSelected() override {}
};

}  // namespace game
