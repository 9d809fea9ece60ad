/*
 * Computes how far the mounted modules of a kind are upgraded and passes the result to bars,
 * tooltips and previews. Each handler collects the slot index and level of the modules with
 * `Selections` and gives them, with the number of slots and the level table, to
 * `StatBarView::Fraction`. Nothing is cached, so each answer reflects the modules mounted at that
 * moment. A preview works on a changed copy of the list and leaves the entities as they are.
 */
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/stat_bars.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_screen.h"
#include "menus/upgrades/upgrade_window.h"
#include "ui/widgets/selection_events.h"

namespace game {
namespace {

using KindZeroMarker = LinkKindMarker1;  // hulls
using KindOneMarker = LinkKindMarker0;   // weapons

/// Turns the levels of the modules in the slots into one fraction for the hull and one for the weapon.
class UpgradeStatSystem : public EntityLookup {
 public:
  using Table = All<NodeWith<SlotLevelTable>>;
  using ViewNode = NodeWith<KindUpgradeView>;
  using Views = All<NodeList<ViewNode>>;

  UpgradeStatSystem() {
    // The number must match the module's `KindCode`: 0 goes with the hull marker and 1 with the
    // weapon marker.
    On<&UpgradeStatSystem::AnswerFraction<KindZeroMarker, 0>>();
    On<&UpgradeStatSystem::AnswerFraction<KindOneMarker, 1>>();
    On<&UpgradeStatSystem::FillBars<ComponentAddedEvent, ViewNode>>();
    On<&UpgradeStatSystem::FillBars<ComponentAddedEvent, MountedModuleNode>>();
    On<&UpgradeStatSystem::FillBars<ComponentRemovedEvent, MountedModuleNode>>();
    On<&UpgradeStatSystem::FillBars<ItemLevelChangedEvent, MountedModuleNode>>();
    On<&UpgradeStatSystem::ToggleTooltip>();
    On<&UpgradeStatSystem::AnswerStatPreview>();
  }

  template <class Marker, std::uint8_t Kind>
  void AnswerFraction(UpgradeFractionRequest& request, NodeWith<Marker>&, Table table) {
    request.Fraction = Fraction(Kind, Selections(Kind), *table->Its);
  }

  // Refills the bars of both kinds after any change, without checking which kind the module has.
  template <class E, class N>
  void FillBars(E&, N& changed, Views views, Table table) {
    // A module that is being removed must not count any more, even if the node list still has it.
    // For the other events this is null, which matches no module.
    const IEntity* leaving = std::is_same_v<E, ComponentRemovedEvent> ? changed.Entity : nullptr;
    for (ViewNode& view : views)
      view.Its->Bar->SetValue(Fraction(view.Its->Kind, Selections(view.Its->Kind, {leaving}), *table->Its));
  }

  void ToggleTooltip(UpgradeStatToggleTooltipEvent&, ViewNode& view, Table table) {
    const float fraction = Fraction(view.Its->Kind, Selections(view.Its->Kind), *table->Its);
    view.Its->Tooltip->Show(nullptr, fraction, fraction);
  }

  /// As if the module stood in the chosen slot, unless it is in another one already.
  void AnswerStatPreview(StatPreviewRequest& request, Node& target, All<Optional<ChosenSlotNode>> slot, Table table,
                         All<NodeWith<UpgradeWindowHolder>> captions) {
    const UpgradableItem module = Modules::ModelOf(*target.Entity);
    const std::uint8_t kind = module->KindCode();
    // Leaves out the module itself, which is added again below and would otherwise count twice,
    // and the module in the chosen slot, whose place it would take.
    std::vector<LevelSelection> selections =
        Selections(kind, {target.Entity, slot ? Modules::In(*slot->Entity) : nullptr});
    selections.push_back({module->SlotIndex(), LevelOf(*target.Entity)});
    const float current = Fraction(kind, selections, *table->Its);
    // Raises only the previewed module, which is the last entry. If it has level 3, `current` is
    // computed with 3 and `next` with 4, while all other modules stay the same.
    ++selections.back().Level;
    const float next = Fraction(kind, selections, *table->Its);

    const auto carrier = Modules::CarrierOf(kind);
    // Without a carrier there is no range to convert the fractions with, and the request stays
    // unfilled.
    if (!carrier) return;
    const StatRange& range = At(carrier->ListB(), 0);
    request.Caption = (kind != 0 ? captions->Its->Window->CaptionB : captions->Its->Window->CaptionA).Text();
    request.Suffix = range.Suffix;
    // The ends of the bar come from the range: its floor, and its value at fraction 1. The two
    // fractions are converted with the same range, so all four numbers share one scale.
    request.Minimum = range.BarFloor();
    request.Maximum = range.ValueAt(1);
    request.Current = range.ValueAt(current);
    request.Next = range.ValueAt(next);
    request.CurrentText = range.Text(current);
    request.NextText = range.Text(next);
  }

 private:
  // A module without a level component counts as level 0.
  static std::int32_t LevelOf(const IEntity& module) {
    auto* level = module.TryGetComponentOf<ItemLevelComponent>();
    return level ? static_cast<std::int32_t>(level->Level) : 0;
  }

  // Entities in `leftOut` are skipped, and null entries there do no harm. This lets callers pass a
  // module that may not exist.
  static std::vector<LevelSelection> Selections(std::uint8_t kind, std::initializer_list<const IEntity*> leftOut = {}) {
    std::vector<LevelSelection> selections;
    for (MountedModuleNode& module : NodesOfType<MountedModuleNode>()) {
      if (std::find(leftOut.begin(), leftOut.end(), module.Entity) != leftOut.end()) continue;
      const UpgradableItem model = Modules::ModelOf(*module.Entity);
      if (model->KindCode() == kind) selections.push_back({model->SlotIndex(), LevelOf(*module.Entity)});
    }
    return selections;
  }

  // Counts slots and not modules, so the fraction does not depend on the mounted modules alone.
  static std::int32_t CountKind(std::uint8_t kind) {
    std::int32_t count = 0;
    for (ModuleSlotNode& slot : NodesOfType<ModuleSlotNode>()) count += slot.Kind->Kind == kind;
    return count;
  }

  static float Fraction(std::uint8_t kind, const std::vector<LevelSelection>& selections, const SlotLevelTable& table) {
    return StatBarView::Fraction(selections, CountKind(kind), table);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeStatSystem);

}  // namespace
}  // namespace game
