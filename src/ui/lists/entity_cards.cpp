/*
 * Connects entity components to the views that show them. The systems react when an entity gains
 * or loses the components of a node, and write its data into labels, icons, popups and faders.
 * They keep no state of their own: what is shown comes from the components at the time of the
 * event. At the end, the card components are registered and the popup holder builds its popup.
 */
#include "ui/lists/entity_cards.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/layout/canvas_fader.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/entity_looks.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/popup_builder.h"
#include "ui/text/formatted_value_label.h"

namespace game {
namespace {

// Keeps a card's look in step with its covered and tint markers. Covering and uncovering go
// through Show, which redraws the whole card, while a change of tint touches the label's colour
// alone.
class CardTintSystem : public EntityLookup {
 public:
  struct CardNode : Node {
    Has<CardTintView> View;
    Has<CardDataComponent> Data;
  };
  struct OpenNode : CardNode {
    Lacks<CardCoveredMarker> Open;
  };
  struct CoveredNode : CardNode {
    Has<CardCoveredMarker> Covered;
  };
  struct TintedNode : CardNode {
    Has<CardTintMarker> Tinted;
  };

  CardTintSystem() {
    On<&CardTintSystem::ShowWithLabel>();
    On<&CardTintSystem::ShowWithoutLabel>();
    On<&CardTintSystem::Uncover>();
    On<&CardTintSystem::ApplyTint>();
    On<&CardTintSystem::ClearTint>();
  }

  void ShowWithLabel(ComponentAddedEvent&, OpenNode& card) { Show(card, true); }
  // The node here still includes the covered marker that is being removed, so the open look is
  // passed to Show explicitly instead of being read from the entity.
  void Uncover(ComponentRemovedEvent&, CoveredNode& card) {
    if (card.View->Label) Show(card, true);
  }
  void ShowWithoutLabel(ComponentAddedEvent&, CoveredNode& card) { Show(card, false); }
  void ApplyTint(ComponentAddedEvent&, TintedNode& card) { card.View->Label->SetColor(card.View->Tint); }
  void ClearTint(ComponentRemovedEvent&, TintedNode& card) {
    // The label can be null by the time the marker goes, so it is checked first.
    if (card.View->Label) card.View->Label->SetColor(Color::White);
  }

 private:
  static void Show(CardNode& card, bool isOpen) {
    CardTintView& view = *card.View;
    view.FirstObject->SetActive(!isOpen);
    view.SecondObject->SetActive(isOpen);
    UiExt::SetActive(view.Label, isOpen);
    view.KeyIcon->SetKey(isOpen ? card.Data->Key : card.Data->CoveredKey);
    // The badge is read at this point and has no handler of its own, so its marker must be on the
    // entity before the card is shown.
    view.Badge->SetActive(card.Entity->HasComponentOf<CardBadgeMarker>());
    ShowLevelIcon(*view.IndexIcon, card.Data->Index);
    // A covered card has its label inactive, so text and colour can wait until it is opened.
    if (!isOpen) return;
    view.Label->SetContent(card.Data->Text);
    // The tint marker may have arrived while the card was covered. Reading it again gives the
    // right colour whichever marker came first.
    view.Label->SetColor(card.Entity->HasComponentOf<CardTintMarker>() ? view.Tint : Color::White);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CardTintSystem);

// Matches an entity that has both a number and the given kind of view, so one node template serves
// the icon, text and formatted label handlers.
template <class View>
struct NumberShownNode : Node {
  Has<View> Its;
  Has<NumberComponent> Number;
};

class NumberIconSystem : public EntityLookup {
 public:
  NumberIconSystem() { On<&NumberIconSystem::Show>(); }

  void Show(ComponentAddedEvent&, NumberShownNode<NumberIconView>& view) {
    // With ActivatesIcon off, the icon gets its picture but its object stays as active or inactive
    // as it was.
    if (view.Its->ActivatesIcon) UiExt::SetActive(view.Its->Icon, true);
    ShowNumberIcon(*view.Its->Icon, view.Number->Value);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, NumberIconSystem);

class IndexedTextSystem : public EntityLookup {
 public:
  IndexedTextSystem() { On<&IndexedTextSystem::Show>(); }

  void Show(ComponentAddedEvent&, NumberShownNode<IndexedTextView>& view) {
    // The number serves as an index, so Texts needs an entry for every value the entity can have.
    view.Its->Label->SetContent(At(view.Its->Texts, view.Number->Value));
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
    // Looks in the entity's player group for a node with a level. First gives null if there is
    // none, and the popup is then shown without the level icon.
    if (auto* player = GroupNodesOfType<PlayerGroupComponent, NodeWith<LevelComponent>>(entity).First()) {
      popup = popup.WithIcon(player->Its->Level);
    }
    popup = popup.SetPanelFlag();
    (node.Place->WithMenu ? popup.EnsureComponentsA() : popup).Show();
  }

  void FadeOut(ComponentAddedEvent&, FadedNode& node) { CanvasFader::Hide(*node.Element); }
  void FadeIn(ComponentRemovedEvent&, FadedNode& node) {
    // The marker can be removed after the element was destroyed. The Ref is then false, and there
    // is nothing to fade in.
    if (Ref<FadingElement>(*node.Element)) CanvasFader::Show(*node.Element);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityValueSystem);

}  // namespace

REGISTER(CardDataComponent);
REGISTER(CardCoveredMarker);
REGISTER(CardBadgeMarker);
REGISTER(CardTintMarker);

// Start calls this already, so a further call would add a second popup below the holder.
void PopupHolder::Create() {
  Popup = PopupBuilder::Create();
  Popup->GetTransform()->SetParent(GetTransform(), false);
}

}  // namespace game
