/*
 * Copies colours, icons, numbers and texts from the components of an entity into the views on that
 * entity. Each handler reacts to a component being added or removed, and its node type names the
 * components that the entity must have or lack. The systems keep no state of their own: what is
 * shown follows from the components and the fields of the view.
 */
#include "ui/entities/entity_text_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "platform/ui/graphic.h"
#include "ui/entities/icon_views.h"
#include "ui/lists/entity_marks.h"
#include "ui/text/state_captions.h"
#include "ui/text/text_label_adapter.h"

namespace game {

// An assigned label wins. Otherwise the adapter is looked up on each call, so one that is added
// after this view is found too.
Ref<TextLabelAdapter> EntityTextView::GetLabel() const { return Label ? Label : GetComponent<TextLabelAdapter>(); }

namespace {

/// Updates the colours, icons and captions of views from the components of their entities.
class EntityViewStyleSystem : public EntityLookup {
 public:
  // Together with SecondLookNode this splits the texts by SecondLookMarker: without it they get
  // ColourA and OptionA, with it ColourB and OptionB. No entity matches both, so the handlers
  // cannot overwrite each other.
  template <class Style>
  struct FirstLookNode : Node {
    Has<EntityTextView> View;
    Has<Style> Look;
    Lacks<SecondLookMarker> First;
  };
  template <class Style>
  struct SecondLookNode : Node {
    Has<EntityTextView> View;
    Has<Style> Look;
    Has<SecondLookMarker> Second;
  };
  struct IconNode : Node {
    Has<StateIconView> View;
    Has<IconKeyComponent> Icon;
  };
  struct MarkedIconNode : IconNode {
    Has<MarkedIconMarker> Marked;
  };
  // One template covers both badge markers. It extends MarkedIconNode, so a badge marker on an
  // icon that is not marked changes nothing.
  template <class Marker>
  struct BadgedIconNode : MarkedIconNode {
    Has<Marker> Badge;
  };
  struct WaitingNode : Node {
    Has<LocalizedStateLabel> Caption;
    Has<MarkedComponent> Waiting;
  };
  struct NumberNode : Node {
    Has<IconView> View;
    Has<NumberComponent> Number;
  };

  EntityViewStyleSystem() {
    On<&EntityViewStyleSystem::ApplyColourA>();
    On<&EntityViewStyleSystem::ApplyColourB>();
    On<&EntityViewStyleSystem::ApplyOptionA>();
    On<&EntityViewStyleSystem::ApplyOptionB>();
    On<&EntityViewStyleSystem::ShowIconIfUnset>();
    On<&EntityViewStyleSystem::ShowMarkedIcon>();
    On<&EntityViewStyleSystem::ShowBadge>();
    On<&EntityViewStyleSystem::ClearIcon>();
    On<&EntityViewStyleSystem::CaptionNormal>();
    On<&EntityViewStyleSystem::CaptionInactive>();
    On<&EntityViewStyleSystem::ShowNumberIcon>();
    On<&EntityViewStyleSystem::ShowNumberIcons>();
  }

  void ApplyColourA(ComponentAddedEvent&, FirstLookNode<TextColoursComponent>& text) {
    text.View->GetLabel()->SetColor(text.Look->ColourA);
  }
  void ApplyColourB(ComponentAddedEvent&, SecondLookNode<TextColoursComponent>& text) {
    text.View->GetLabel()->SetColor(text.Look->ColourB);
  }
  void ApplyOptionA(ComponentAddedEvent&, FirstLookNode<TmpOptionComponent>& text) {
    text.View->GetLabel()->SetTmpOption(text.Look->OptionA);
  }
  void ApplyOptionB(ComponentAddedEvent&, SecondLookNode<TmpOptionComponent>& text) {
    text.View->GetLabel()->SetTmpOption(text.Look->OptionB);
  }

  void ShowIconIfUnset(ComponentAddedEvent&, IconNode& icon) {
    // Marked icons belong to ShowMarkedIcon, and ResetIcon would undo their colour and badge.
    // ShowIcon means that the view was given its own icon, as PopupBuilder::Init does, and the key
    // of the entity must not replace it.
    if (icon.Entity->HasComponentOf<MarkedIconMarker>() || icon.View->ShowIcon) return;
    icon.View->Icon->SetKey(icon.Icon->Key);
    ResetIcon(*icon.View);
  }
  void ShowMarkedIcon(ComponentAddedEvent&, MarkedIconNode& icon) {
    icon.View->Icon->SetKey(icon.Icon->Key);
    icon.View->Icon->GetComponent<Graphic>()->SetColor(icon.View->ColourMarked);
    // The badge markers can be on the entity already, so their state is read here as well as in
    // ShowBadge.
    SetBadge(icon);
  }
  void ShowBadge(ComponentAddedEvent&,
                 AnyOf<BadgedIconNode<ActiveIconMarker>, BadgedIconNode<AlternateIconMarker>> icon) {
    SetBadge(icon);
  }
  // Resets the colour and the badge but leaves the last key in the icon.
  void ClearIcon(ComponentRemovedEvent&, IconNode& icon) {
    if (icon.View->Icon) ResetIcon(*icon.View);  // null if the view is being destroyed
  }

  void CaptionNormal(ComponentRemovedEvent&, WaitingNode& view) {
    if (view.Caption->Label) view.Caption->ShowNormal();
  }
  void CaptionInactive(ComponentAddedEvent&, WaitingNode& view) { view.Caption->ShowInactive(); }

  void ShowNumberIcon(ComponentAddedEvent&, NumberNode& icon) {
    icon.View->NumberIcon->GetGameObject()->SetActive(true);
    icon.View->SetNumber(icon.Number->Value);
  }
  // Handles the same event and node as ShowNumberIcon. Both set the same number, so their order
  // does not matter; this one also refreshes the level.
  void ShowNumberIcons(ComponentAddedEvent&, NumberNode& icon) {
    if (!icon.View->ShowsUserLevel) return;
    icon.View->SetNumber(icon.Number->Value);
    icon.View->ShowUserLevel();
  }

 private:
  static void SetBadge(const MarkedIconNode& icon) {
    // The order matters, because SetActiveIcon(false) clears the small icon while
    // SetAlternateIcon(false) does nothing. With only the alternate marker the index goes 0, then
    // 1; in reverse it would end at 0. With both markers it goes 3, then 1, so the alternate icon
    // wins.
    icon.View->SetActiveIcon(icon.Entity->HasComponentOf<ActiveIconMarker>());
    icon.View->SetAlternateIcon(icon.Entity->HasComponentOf<AlternateIconMarker>());
  }
  static void ResetIcon(StateIconView& view) {
    view.Icon->GetComponent<Graphic>()->SetColor(view.ColourNormal);
    view.SetActiveIcon(false);
    view.SetAlternateIcon(false);
  }
};
INSTALL("MenuPanelsInstaller.Install", 2, EntityViewStyleSystem);

// Listens only to added components, so it does not notice when the Text of an existing component
// is changed in place.
class EntityTextLabelSystem : public EntityLookup {
 public:
  struct LabelNode : Node {
    Has<EntityTextView> View;
    Has<TextComponent> Text;
  };

  EntityTextLabelSystem() { On<&EntityTextLabelSystem::ApplyText>(); }

  void ApplyText(ComponentAddedEvent&, LabelNode& label) { label.View->GetLabel()->SetText(label.Text->Text); }
};
INSTALL("MenuPanelsInstaller.Install", 5, EntityTextLabelSystem);

}  // namespace

}  // namespace game
