#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "framework/template.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class ClosablePanel;
class ReorderableCardStrip;

struct LanguageCard : PlainComponent {
  std::string Code, Caption;  // `Caption` is in the card's own language
  FIELDS(PlainComponent, Code, Caption)
};
struct LanguageCardTemplate : IEntityTemplate {
  TemplateId Id{0x7802, "", Append};
  Declares<LanguageCard> Card{"language", DeclareOptions::AutoAdd};
};
struct LanguageGroupComponent : GroupComponent {  // groups the page and its cards
  using GroupComponent::GroupComponent;
};

/// From the server, on any entity: mode 1 also offers the language that is still being translated.
struct LanguageModeComponent : PlainComponent, SharedMarker {
  std::int32_t Mode = 0;
  FIELDS(PlainComponent, Mode)
};

class LanguageCardView : public Behaviour, public IComponent {
 public:
  Ref<Text> Caption;
  FIELDS(Behaviour, Caption)
};

class LanguagePage : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view HiddenLanguage = "zh";

  std::vector<std::string> Paths{"languages/en", "languages/de", "languages/zh"};
  Ref<ReorderableCardStrip> Strip;
  Ref<ClosablePanel> Confirmation;
  FIELDS(Behaviour, Paths, Strip, Confirmation)
  std::string SelectedCode;
};

/// To a card: requests the page that shows the card. `Page` stays null if no page is open.
struct LanguagePageQuery : EcsEvent {
  std::shared_ptr<IEntity> Page;
};

struct LanguageSelectionConfirmEvent : EcsEvent {};

void BuildLanguagePage(GameObject& page);

}  // namespace game
