/*
 * Connects rows of the user interface with entities through keys. When a row appears or is
 * removed, Announce schedules a KeyEvent on it with one of its two keys. Events that carry a
 * source entity and a key come back to OnShowLabel and OnAttach, which search all rows for that
 * key and fill each match from the source's KeyedValueComponent. OnShowPair is separate: it needs
 * no keys and fills one widget from two entities.
 */
#include "extras/devtools/entities/entity_rows.h"

#include "extras/ui/text/text_lines.h"
#include "framework/system.h"
#include "services/scene/entity_extensions.h"
#include "ui/text/state_captions.h"

namespace game {

REGISTER(KeyEvent);
REGISTER(KeyedValueComponent);
REGISTER(KeyedLabelEvent);
REGISTER(KeyedAttachEvent);
REGISTER(ShowPairEvent);

namespace {

/// Shows data that the server sends for an entity, in the rows of this entity.
class EntityLabelBridgeSystem : public EntityLookup {
 public:
  struct RowNode : Node {
    Has<EntityKeys> Keys;
  };
  struct LabelNode : RowNode {
    Has<LocalizedStateLabel> Label;
  };
  struct ViewNode : Node {
    Has<PairViewComponent> Pair;
    Has<KeyedValueComponent> Own;
  };
  // `HasNoView` keeps the entity with the widget from matching as its own partner, so the two
  // nodes of OnShowPair are different entities.
  struct PartnerNode : Node {
    Has<KeyedValueComponent> Own;
    Lacks<PairViewComponent> HasNoView;
  };

  EntityLabelBridgeSystem() {
    On<&EntityLabelBridgeSystem::OnShowLabel>();
    On<&EntityLabelBridgeSystem::OnAttach>();
    On<&EntityLabelBridgeSystem::OnAnnounceA>();
    On<&EntityLabelBridgeSystem::OnAnnounceB>();
    On<&EntityLabelBridgeSystem::OnShowPair>();
  }

  void OnShowLabel(KeyedLabelEvent& event, Node&, All<NodeList<LabelNode>> rows) {
    const std::shared_ptr<KeyedValueComponent> source = ValueOf(event.Source);
    for (LabelNode& row : rows) {
      // Several rows can have the same key, so the loop goes on after a match. Without a source
      // value, the labels keep their text.
      if (source && row.Keys->Key == event.Key) row.Label->ShowWithValue(event.Text, source->Value);
    }
  }

  void OnAttach(KeyedAttachEvent& event, Node&, All<NodeList<RowNode>> rows) {
    const std::shared_ptr<KeyedValueComponent> source = ValueOf(event.Source);
    for (RowNode& row : rows) {
      // Skips before anything is removed, so an event without a usable source leaves the row's
      // earlier data in place.
      if (!source || row.Keys->SecondKey != event.Key) continue;
      // Both components may remain from an earlier event for this row, and the new ones replace
      // them.
      row.Entity->RemoveComponentIfPresent<KeyedDataComponent>();
      row.Entity->RemoveComponentIfPresent<KeyedValueComponent>();
      row.Entity->AddComponentOf<KeyedDataComponent>([&](auto& attached) { attached.Data = event.Data; });
      EntityExtensions::AddTo(source, *row.Entity);
    }
  }

  void OnAnnounceA(ComponentAddedEvent&, RowNode& row) { Announce(row.Keys->SecondKey, row); }
  void OnAnnounceB(ComponentRemovedEvent&, RowNode& row) { Announce(row.Keys->Key, row); }

  void OnShowPair(ShowPairEvent&, ViewNode& viewer, PartnerNode& partner) {
    InfoPairView& view = *viewer.Pair->View;
    view.SetFirst(partner.Own->Value);
    view.SetSecond(viewer.Own->Value);
    view.SetShown(true);
  }

 private:
  // Returns null if there is no source or if it has no value; both callers then leave the rows as
  // they are.
  static std::shared_ptr<KeyedValueComponent> ValueOf(const std::shared_ptr<IEntity>& source) {
    if (!source || !source->HasComponentOf<KeyedValueComponent>()) return nullptr;
    return source->ShareComponentOf<KeyedValueComponent>();
  }

  void Announce(EntityId key, const RowNode& row) {
    KeyEvent event;
    event.Key = key;
    ScheduleEventOnNode(event, row);
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 500, EntityLabelBridgeSystem);

}  // namespace game
