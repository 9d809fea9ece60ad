/*
 * Turns the caption sources of an entity into its `CaptionTextComponent`: plain text is copied,
 * and a format is filled with the number, text or argument found on the same entity. The handlers
 * run when components are added, so assigning a new value to a component that is already there
 * does not rewrite the caption here. They write to the same component, so with several kinds of
 * source on one entity the result depends on which handler runs last.
 */
#include "menus/lists/entity_captions.h"

#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/server_text.h"

namespace game {

REGISTER(CaptionSourceComponent);
REGISTER(CaptionFormatComponent);
REGISTER(CaptionNumberComponent);
REGISTER(CaptionArgumentComponent);
REGISTER(CaptionTemplateComponent);

namespace {

// Matches an entity that has both a format and a value of type `Argument`; a format alone gives no
// caption.
template <class Argument>
struct FormatNode : Node {
  Has<CaptionFormatComponent> Caption;
  Has<Argument> With;
};

class CaptionFormatSystem : public EntityLookup {
 public:
  CaptionFormatSystem() {
    On<&CaptionFormatSystem::CaptionFromNumber>();
    On<&CaptionFormatSystem::CaptionFromValue>();
    On<&CaptionFormatSystem::CaptionFromText>();
  }

  void CaptionFromNumber(ComponentAddedEvent&, FormatNode<CaptionNumberComponent>& node) {
    CaptionTextComponent::Set(*node.Entity, ServerText::Fill(node.Caption->Format, node.With->Number));
  }
  void CaptionFromValue(ComponentAddedEvent&, FormatNode<TextComponent>& node) {
    CaptionTextComponent::Set(*node.Entity, ServerText::Fill(node.Caption->Format, node.With->Text));
  }
  void CaptionFromText(ComponentAddedEvent&, NodeWith<CaptionTemplateComponent>& node) {
    CaptionTextComponent::Set(*node.Entity, ServerText::Fill(node.Its->Text));
  }
};
INSTALL("RowListInstaller.Install", 3, CaptionFormatSystem);

class CaptionCopySystem : public EntityLookup {
 public:
  using SourceNode = NodeWith<CaptionSourceComponent>;

  CaptionCopySystem() {
    On<&CaptionCopySystem::CopyCaptionOnAdd>();
    On<&CaptionCopySystem::CaptionAll>();
    On<&CaptionCopySystem::FormatCaption>();
    On<&CaptionCopySystem::ClearCaption>();
  }

  void CopyCaptionOnAdd(ComponentAddedEvent&, SourceNode& node) {
    CaptionTextComponent::Set(*node.Entity, node.Its->Text);
  }
  // Repeats the copy for the sources that already exist when a screen state manager is added.
  void CaptionAll(ComponentAddedEvent& event, NodeWith<ScreenStateManager>&, Each<All<SourceNode>> node) {
    CopyCaptionOnAdd(event, *node);
  }
  // This pair is handled here and not in `CaptionFormatSystem`, so it depends on the installer of
  // this system.
  void FormatCaption(ComponentAddedEvent&, FormatNode<CaptionArgumentComponent>& node) {
    CaptionTextComponent::Set(*node.Entity, ServerText::Fill(node.Caption->Format, node.With->Argument));
  }

  /// Clears the text but keeps the component, because an entity that is being deleted cannot get a new one.
  void ClearCaption(ComponentRemovedEvent&, SourceNode& node) {
    if (auto* caption = node.Entity->TryGetComponentOf<CaptionTextComponent>()) caption->Text.clear();
  }
};
INSTALL("PopupFeatureInstaller.Install", 8, CaptionCopySystem);

}  // namespace

}  // namespace game
