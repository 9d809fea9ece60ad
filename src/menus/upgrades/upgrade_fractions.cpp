/*
 * Works out from the modules in the slots how far hull and weapon are upgraded, and feeds the
 * result to requests, bars, a tooltip and stat previews. The event handlers build a short-lived
 * `ModulePartition`, which takes a snapshot of the modules and can add or leave out one. It turns
 * them into row and level pairs that `StatBarView::Fraction` rates with the slot level table. Kind
 * 0 means the hull, other values the weapon.
 */
#include "menus/upgrades/upgrade_fractions.h"

#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "ui/buttons/toggle_events.h"

namespace game {
namespace {

/// Calculates from the modules in the slots how far the hull and the weapon are upgraded.
class UpgradeStatSystem : public EntityLookup {
 public:
  using HullNode = NodeWith<LinkKindMarker1>;
  using WeaponNode = NodeWith<LinkKindMarker0>;
  using Table = All<NodeWith<SlotLevelTable>>;
  using ViewNode = NodeWith<KindUpgradeView>;
  using Views = All<NodeList<ViewNode>>;

  UpgradeStatSystem() {
    On<&UpgradeStatSystem::AnswerFraction>();
    On<&UpgradeStatSystem::FillBars>();
    On<&UpgradeStatSystem::ToggleTooltip>();
    On<&UpgradeStatSystem::AnswerStatPreview>();
  }

  void AnswerFraction(UpgradeFractionRequest& request, AnyOf<HullNode, WeaponNode> part, Table table) {
    request.Fraction = ModulePartition().WithoutTarget(part.Is<WeaponNode>() ? 1 : 0, *table->Its);
  }

  /// Updates the bars. A module that is being removed is still in its slot, so it is ignored.
  void FillBars(AnyOf<When<ComponentAddedEvent, ViewNode>, When<ComponentAddedEvent, MountedModuleNode>,
                      When<ComponentRemovedEvent, MountedModuleNode>, When<ItemLevelChangedEvent, MountedModuleNode>>
                    change,
                Views views, Table table) {
    if (views.empty()) return;
    // On removal the leaving module is passed as `replaced`: with three mounted and one leaving,
    // the bars are computed from two.
    const ModulePartition modules(nullptr, change.Is<ComponentRemovedEvent>() ? change.Entity : nullptr);
    for (ViewNode& view : views) view.Its->Bar->SetValue(modules.WithoutTarget(view.Its->Kind, *table->Its));
  }

  void ToggleTooltip(UpgradeStatToggleTooltipEvent&, ViewNode& view, Table table) {
    const float fraction = ModulePartition().WithoutTarget(view.Its->Kind, *table->Its);
    // A null model makes the tooltip take the item from its `ItemSource`. Equal fractions mean
    // that no stat shows a change.
    view.Its->Tooltip->Show(nullptr, fraction, fraction);
  }

  /// Calculates the stat as if the module were in a slot, even if it is not.
  void AnswerStatPreview(StatPreviewRequest& request, Node& target, All<Optional<ChosenSlotNode>> slot, Table table,
                         All<NodeWith<UpgradeWindowHolder>> captions) {
    const std::uint8_t kind = Modules::ModelOf(*target.Entity)->KindCode();
    // Covers both cases: a mounted module displaces nothing and is counted once, while a loose one
    // takes the place of the module it would push out.
    const ModulePartition modules(target.Entity, DisplacedBy(*target.Entity, slot));
    // Both values include the module; `next` merely raises it by one level.
    const float current = modules.WithTarget(kind, *table->Its), next = modules.WithTarget(kind, *table->Its, 1);

    const auto carrier = Modules::CarrierOf(kind);
    // The request then keeps the values it came with.
    if (!carrier) return;
    const StatRange& range = At(carrier->ListB(), 0);
    request.Caption = (kind != 0 ? captions->Its->Window->CaptionB : captions->Its->Window->CaptionA).Text();
    request.Suffix = range.Suffix;
    request.Minimum = range.BarFloor();
    request.Maximum = range.ValueAt(1);
    request.Current = range.ValueAt(current);
    request.Next = range.ValueAt(next);
    request.CurrentText = range.Text(current);
    request.NextText = range.Text(next);
  }

 private:
  /// Returns the module that `module` would replace in a slot, or null.
  static const IEntity* DisplacedBy(IEntity& module, const Optional<ChosenSlotNode>& chosen) {
    const UpgradableItem item = Modules::ModelOf(module);
    // Already mounted, so nothing has to make room.
    if (item->AttachedObject) return nullptr;
    const auto fits = [&](const ModuleSlotNode& slot) {
      return slot.Kind->Kind == item->KindCode() && slot.Grade() == item->GradeCode();
    };
    // The chosen slot decides if its kind and grade match, even when other slots are free.
    if (chosen && fits(*chosen)) return Modules::In(*chosen->Entity);
    const IEntity* last = nullptr;
    // If the fitting unlocked slots hold A, B and C, the result is C. If B's slot is empty, it is
    // null, as nothing needs replacing.
    for (const ModuleSlotNode* slot : Modules::Slots()) {
      if (!fits(*slot) || slot->Entity->HasComponentOf<SlotLockComponent>()) continue;
      last = Modules::In(*slot->Entity);
      if (!last) return nullptr;  // the slot is free
    }
    return last;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeStatSystem);

std::int32_t LevelOf(const IEntity& module) {
  auto* level = module.TryGetComponentOf<ItemLevelComponent>();
  return level ? static_cast<std::int32_t>(level->Level) : 0;
}

std::int32_t CountKind(std::uint8_t kind) {
  std::int32_t count = 0;
  // Checks only the kind, not whether the slot is filled or locked.
  for (const ModuleSlotNode* slot : Modules::Slots()) count += slot->Kind->Kind == kind;
  return count;
}

}  // namespace

// The target is stored apart and skipped in the loop, so a mounted one is not counted twice.
// Levels are copied, so a new object is needed after a module changes.
ModulePartition::ModulePartition(IEntity* target, const IEntity* replaced) {
  if (target) this->target = Describe(*target);
  for (MountedModuleNode& module : IEngine::NodesOfType<MountedModuleNode>()) {
    if (module.Entity != target && module.Entity != replaced && Modules::BelongsToPlayer(*module.Entity) &&
        Modules::IsOnMarket(module))
      others.push_back(Describe(*module.Entity));
  }
}

ModulePartition::Module ModulePartition::Describe(IEntity& module) {
  const UpgradableItem model = Modules::ModelOf(module);
  return {model->KindCode() != 0, {model->SlotIndex(), LevelOf(module)}};
}

std::vector<LevelSelection> ModulePartition::Selections(std::uint8_t kind) const {
  std::vector<LevelSelection> selections;
  for (const Module& module : others) {
    if (module.IsForWeapon == (kind != 0)) selections.push_back(module.Selection);
  }
  return selections;
}

float ModulePartition::WithoutTarget(std::uint8_t kind, const SlotLevelTable& table) const {
  return StatBarView::Fraction(Selections(kind), CountKind(kind), table);
}

float ModulePartition::WithTarget(std::uint8_t kind, const SlotLevelTable& table, std::int32_t furtherLevels) const {
  std::vector<LevelSelection> selections = Selections(kind);
  // A target of the other kind adds nothing. For example, a weapon module at level 4 with
  // `furtherLevels` 1 enters the weapon's fraction as level 5 and leaves the hull's selections
  // unchanged.
  if (target && target->IsForWeapon == (kind != 0)) {
    selections.push_back({target->Selection.Row, target->Selection.Level + furtherLevels});
  }
  return StatBarView::Fraction(selections, CountKind(kind), table);
}

UpgradeFractions ModulePartition::Fractions(const SlotLevelTable& table) const {
  // The order must match the fields of `UpgradeFractions`: hull and weapon without the target,
  // then both with it.
  return {WithoutTarget(0, table), WithoutTarget(1, table), WithTarget(0, table), WithTarget(1, table)};
}

}  // namespace game
