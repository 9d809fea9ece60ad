/*
 * Opens the stats panel with a list of items when an EntityListComponent is added, and closes it
 * when the component is removed. LineFor turns each listed entity into a line, and the panel is
 * filled before it opens.
 */
#include "extras/menus/upgrades/entity_list_panel.h"

#include "framework/needs/log.h"
#include "framework/nodes/part_of.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "menus/upgrades/stats/stats_panel_texts.h"

namespace game {

REGISTER(SlotRewardComponent);

namespace {

// Both components must be on one entity, so the lines use the texts of the very panel that shows
// them.
struct PanelNode : Node {
  Has<ItemStatsPanel> Panel;
  Has<StatsPanelTexts> Texts;
};
using Panels = Each<All<PanelNode>>;

/// Lists the items of an EntityListComponent in the stats panel.
class EntityListPanelSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<EntityListComponent>;

  EntityListPanelSystem() {
    On<&EntityListPanelSystem::Show>();
    On<&EntityListPanelSystem::Hide>();
  }

  void Show(ComponentAddedEvent&, ListNode& list, Panels panel) {
    Logger->Format(LogLevel::Debug, "The stats panel shows the items of entity {0}", list.Entity->Id());
    std::vector<StatLine> lines;
    for (const auto& entity : list.Its->Entities) {
      // Entities without an item model give no line, so three entities of which one has no model
      // make a list of two.
      if (auto line = LineFor(*entity, *panel->Texts)) lines.push_back(*line);
    }
    panel->Panel->ShowList(panel->Texts->ListTitle.Text(), panel->Texts->ListSubtitle.Text(), lines);
    panel->Panel->ShowInfo();
    panel->Panel->Open();
  }

  void Hide(ComponentRemovedEvent&, ListNode&, Panels panel) { panel->Panel->Close(); }

 private:
  static std::optional<StatLine> LineFor(const IEntity& entity, const StatsPanelTexts& texts) {
    const auto item = Modules::ItemModels->Find(entity.Id());
    if (!item) return std::nullopt;
    auto* slot = entity.TryGetComponentOf<SlotRewardComponent>();
    // An ordinary item shows the icon and name of its own model; a slot takes both from the
    // panel's texts instead.
    if (!slot) return StatLine{0, item->IconKey, item->Name()};
    const StatsPanelTexts::SlotTexts& slotTexts = slot->IsForWeapon ? texts.WeaponSlot : texts.HullSlot;
    // The slot's kind has picked the set of texts, and this flag picks the name within it: a
    // weapon slot with the flag set shows the weapon icon and the active name.
    const bool isActive = PartOf<SlotFlagComponent>(entity).Flag;
    return StatLine{0, slotTexts.IconKey, (isActive ? slotTexts.ActiveName : slotTexts.PassiveName).Text()};
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityListPanelSystem);

}  // namespace
}  // namespace game
