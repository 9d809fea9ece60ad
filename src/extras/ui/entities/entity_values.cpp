/*
 * Fills views from the components of their entity. Each handler takes a node, whose members name
 * the components an entity needs for it, and runs on the added or removed event. No handler here
 * listens for later changes of a value, so a view shows what the component held when the event
 * came. PopupHolder stands apart and makes its popup without an entity.
 */
#include "extras/ui/entities/entity_values.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "extras/ui/layout/canvas_fader.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/entity_marks.h"
#include "ui/numbers/formatted_value_label.h"
#include "ui/numbers/number_labels.h"
#include "ui/text/server_text.h"

namespace game {
namespace {

// Pairs one kind of view with the number of the same entity, so the icon, text and label handlers
// differ only in `View`.
template <class View>
struct NumberShownNode : Node {
  Has<View> Its;
  Has<NumberComponent> Number;
};

class NumberIconSystem : public EntityLookup {
 public:
  NumberIconSystem() { On<&NumberIconSystem::Show>(); }

  void Show(ComponentAddedEvent&, NumberShownNode<NumberIconView>& view) {
    // With ActivatesIcon off, the icon's object keeps its active state but still gets the number.
    if (view.Its->ActivatesIcon) UiExt::SetActive(view.Its->Icon, true);
    ShowNumberIcon(*view.Its->Icon, view.Number->Value);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, NumberIconSystem);

class IndexedTextSystem : public EntityLookup {
 public:
  IndexedTextSystem() { On<&IndexedTextSystem::Show>(); }

  void Show(ComponentAddedEvent&, NumberShownNode<IndexedTextView>& view) {
    // The number is not printed: it is the position in Texts of the text to show.
    view.Its->Label->SetContent(ServerText::At(view.Its->Texts, view.Number->Value));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, IndexedTextSystem);

class EntityValueSystem : public EntityLookup {
 public:
  struct IdNode : Node {
    Has<PrefixedNumberLabel> Label;
    Has<PopupSubjectComponent> Subject;
  };
  struct FadedNode : Node {
    Has<FadingElement> Element;
    Has<MarkedComponent> Marked;
  };
  struct PopupNode : Node {
    Has<EntityPopupPlace> Place;
    Has<IconKeyComponent> Icon;
  };

  EntityValueSystem() {
    On<&EntityValueSystem::ShowFormattedValue>();
    On<&EntityValueSystem::ShowPrefixedId>();
    On<&EntityValueSystem::ShowEntityPopupWithIcon>();
    On<&EntityValueSystem::FadeOut>();
    On<&EntityValueSystem::FadeIn>();
  }

  void ShowFormattedValue(ComponentAddedEvent&, NumberShownNode<FormattedValueLabel>& label) {
    label.Its->SetValue(label.Number->Value);
  }
  void ShowPrefixedId(ComponentAddedEvent&, IdNode& node) { node.Label->Show(node.Subject->SubjectId); }

  void ShowEntityPopupWithIcon(ComponentAddedEvent&, PopupNode& node) {
    IEntity& entity = *node.Entity;
    auto popup =
        PopupBuilder::Init(entity.Id(), node.Place->Panel, node.Icon->Key, entity.HasComponentOf<ActiveIconMarker>());
    // The level comes from a node of the entity's player group. If none has a level, the popup is
    // built without WithIcon.
    if (auto* player = GroupNodesOfType<PlayerGroupComponent, NodeWith<LevelComponent>>(entity).First()) {
      popup = popup.WithIcon(player->Its->Level);
    }
    popup = popup.SetPanelFlag();
    (node.Place->WithMenu ? popup.EnsureComponentsA() : popup).Show();
  }

  void FadeOut(ComponentAddedEvent&, FadedNode& node) { CanvasFader::Hide(*node.Element); }
  void FadeIn(ComponentRemovedEvent&, FadedNode& node) {
    // The node also breaks up when the element itself goes, so the reference is tested before the
    // element is shown again.
    if (Ref<FadingElement>(*node.Element)) CanvasFader::Show(*node.Element);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityValueSystem);

}  // namespace

// Each call makes another popup, and Popup refers to the latest.
void PopupHolder::Create() {
  Popup = PopupBuilder::Create();
  Popup->GetTransform()->SetParent(GetTransform(), false);
}

}  // namespace game
