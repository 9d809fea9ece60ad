/*
 * Copies numbers and names from components into the text labels of the same entity. One system
 * follows the points through several events, and the other fills a `TextHolder` when a component
 * is added.
 */
#include "extras/ui/text/entity_number_labels.h"

#include "framework/system.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"

namespace game {

void DecimalNumberLabel::SetNumber(std::int64_t value) { Label->SetContent(platform::ToText(value)); }

namespace {

class DecimalNumberLabelSystem : public EntityLookup {
 public:
  struct LabelNode : Node {
    Has<DecimalNumberLabel> Label;
    Has<PointsComponent> Number;
  };

  DecimalNumberLabelSystem() { On<&DecimalNumberLabelSystem::Show>(); }

  // The event only says when to refresh. The number is read from `PointsComponent` each time, so
  // the three causes share one handler.
  void Show(AnyOf<ComponentAddedEvent, BalanceChangedEvent, LevelChangedEvent>, LabelNode& view) {
    view.Label->SetNumber(view.Number->Points);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, DecimalNumberLabelSystem);

class CountTextSystem : public EntityLookup {
 public:
  // Matches an entity that has both a `TextHolder` and a `T`, so the handlers can copy without
  // checking for either.
  template <class T>
  struct HolderWith : NodeWith<TextHolder> {
    Has<T> Data;
  };

  CountTextSystem() {
    On<&CountTextSystem::ShowCount>();
    On<&CountTextSystem::ShowName>();
  }

  void ShowCount(ComponentAddedEvent&, HolderWith<ShownCountComponent>& holder) {
    holder.Its->Label->SetContent(ToText(holder.Data->Count));
  }
  void ShowName(ComponentAddedEvent&, HolderWith<NameTextComponent>& holder) {
    holder.Its->Label->SetContent(holder.Data->Text);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountTextSystem);

}  // namespace

REGISTER(ShownCountComponent);

}  // namespace game
