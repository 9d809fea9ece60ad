/*
 * Lets the player choose the language of the game from a strip of cards. `BuildLanguagePage`
 * creates the strip and a hidden confirmation footer, and the arrival of the page component makes
 * the selection system create a card entity per offered path. Selecting a card records its code on
 * the page and opens or closes the confirmation. Confirming stores the language and raises
 * `MajorSettingChangedEvent` on the page, which the restart system answers by relaunching the
 * game.
 */
#include "menus/settings/language_page.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/system.h"
#include "menus/settings/settings_screen.h"
#include "menus/settings/settings_views.h"
#include "model/options/game_settings.h"
#include "model/options/option_events.h"
#include "services/application/relauncher.h"
#include "services/config/language_setting.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/cards/card_strip.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/list_row.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

using PageNode = NodeWith<LanguagePage>;

/// Shows a card for each language. Asks for a confirmation when the player selects another language.
class LanguageSelectionSystem : public EntityLookup {
 public:
  using CardNode = NodeWith<LanguageCard>;
  // Needs both the card's data and its view, because `ShowCard` copies the caption from one to the
  // other.
  struct ShownCardNode : CardNode {
    Has<LanguageCardView> View;
  };

  LanguageSelectionSystem() {
    On<&LanguageSelectionSystem::BuildCards>();
    On<&LanguageSelectionSystem::AnswerPage>();
    On<&LanguageSelectionSystem::ShowCard>();
    On<&LanguageSelectionSystem::ChooseCard>();
    On<&LanguageSelectionSystem::Confirm>();
    On<&LanguageSelectionSystem::ClosePage>();
  }

  void BuildCards(ComponentAddedEvent&, PageNode& page, All<NodeList<NodeWith<LanguageModeComponent>>> modes) {
    // One entity with mode 1 is enough. Without any mode entity the result is false, and the
    // hidden language is left out.
    const bool offersHidden = std::any_of(modes.begin(), modes.end(), [](auto& mode) { return mode.Its->Mode == 1; });
    for (const std::string& path : page.Its->Paths) {
      static const TextPattern slash("/");
      // The code is the part after the slash: "languages/zh" splits into "languages" and "zh", and
      // index 1 gives "zh". Each path therefore needs that second part.
      if (At(slash.Split(path), 1) == LanguagePage::HiddenLanguage && !offersHidden) continue;
      IEntity& card = CreateEntityWithTemplateType<LanguageCardTemplate>(path);
      Debug::Log("Language added to the settings: " + path);
      page.Its->Strip->AddCard(card);
      card.JoinGroup<LanguageGroupComponent>(*page.Entity);
    }
  }

  // Fills in the query that `ChooseCard` sends to a card. The shared pointer keeps the page's
  // entity alive while the sender works with it.
  void AnswerPage(LanguagePageQuery& query, CardNode&, All<PageNode> page) { query.Page = page->Entity->Share(); }

  void ShowCard(ComponentAddedEvent&, ShownCardNode& card, All<PageNode> page) {
    card.View->Caption->SetContent(card.Its->Caption);
    // Just the card of the current language goes on to set the initial selection and take the
    // focus.
    if (card.Its->Code != LanguageSetting::Current()) return;
    page->Its->SelectedCode = card.Its->Code;
    page->Its->Strip->FocusCard(*card.Entity);
  }

  void ChooseCard(RowSelectedEvent&, CardNode& card) {
    LanguagePageQuery query;
    // The answer is read from the local `query` on the next line, so `AnswerPage` has to run
    // during this call.
    ScheduleEventOnNode(query, card);
    if (!query.Page) return;
    auto& page = query.Page->GetComponentOf<LanguagePage>();
    page.SelectedCode = card.Its->Code;
    // The current language needs no confirmation. If it is "en", selecting "de" opens the footer,
    // and going back to "en" closes it again and resets `SelectedCode` to "en".
    if (card.Its->Code == LanguageSetting::Current()) {
      page.Confirmation->Close();
    } else {
      page.Confirmation->Open();
    }
  }

  void Confirm(LanguageSelectionConfirmEvent&, PageNode& page) {
    // Stored before the event is raised, because the event leads to the restart and the new
    // language must be saved by then.
    LanguageSetting::Set(page.Its->SelectedCode);
    ScheduleEventOfTypeOnNode<MajorSettingChangedEvent>(page);
  }

  // Undoes `BuildCards`: the strip is emptied first, then the card entities are deleted. Otherwise
  // they would outlive the page, and opening it again would add a second set.
  void ClosePage(ComponentRemovedEvent&, PageNode& page, All<NodeList<CardNode>> cards) {
    page.Its->Strip->Clear(false);
    for (CardNode& card : cards) DeleteEntityWithEvent(*card.Entity);
    page.Its->Confirmation->Close();
  }
};
INSTALL("SettingsInstaller.Install", 1, LanguageSelectionSystem);

/// Restarts the game when the language changes, because texts are only read at start-up.
class LanguageRestartSystem : public EntityLookup {
 public:
  LanguageRestartSystem() { On<&LanguageRestartSystem::Restart>(); }

  // The event is also used for other settings, such as the graphics quality. The `PageNode`
  // parameter limits the restart to events raised on the language page.
  void Restart(MajorSettingChangedEvent&, PageNode&) {
    GameSettings::Existing().KeepWindowMode();
    Relauncher::Restart();
  }
};
INSTALL("MenuSceneInstaller.Install", 500, LanguageRestartSystem);

// `BuildCards` creates its entities from this template, so it must be registered before the page
// is opened.
void RegisterCardTemplate(IEngineService& engine) { engine.Templates().Register<LanguageCardTemplate>(); }
INSTALL("SettingsInstaller.Install", 10, RegisterCardTemplate);

Ref<GameObject> CardPrefab() {
  return GameObject::Prefab("LanguageCard", [](GameObject& card) {
    Ui::Fill(card);
    card.AddComponent<EntityBehaviour>();
    card.AddComponent<ListEntityContent>();
    // The view keeps the caption so that `ShowCard` can fill it in for each card.
    const Ref<Text> caption = card.AddComponent<LanguageCardView>()->Caption = Ui::Heading(card, "Caption");
    caption->SetAlignment(TextAnchor::MiddleCenter);
  });
}

}  // namespace

REGISTER(LanguageCard);
REGISTER(LanguageModeComponent);

void BuildLanguagePage(GameObject& object) {
  Ui::OwnEntity(object);
  auto page = object.AddComponent<LanguagePage>();
  Ui::Child(*Ui::Child(object, "Cards"), "Strip", [&](GameObject& strip) {
    UiArea().Inset(Gap::Edge, Gap::Groups).CutTop(64).CutLeft(648).Place(strip);
    page->Strip = ReorderableCardStrip::Build(strip, CardPrefab()->GetComponent<EntityBehaviour>());
  });
  page->Confirmation = object.AddComponent<ClosablePanel>();
  const Ref<GameObject> footer = SettingsScreen::AddFooter(object, "Confirmation");
  // Hidden until `ChooseCard` opens the confirmation for a different language.
  footer->SetActive(false);
  Ui::Label(*footer, "Question", "settingsLanguageQuestion");
  const Ref<Button> confirm =
      EntityEvents::AddButton<LanguageSelectionConfirmEvent>(*footer, "Confirm", "settingsConfirm");
  Ui::MakeMain(confirm)->GetComponent<LayoutElement>()->SetPreferredWidth(280);
  page->Confirmation->Panel = page->Confirmation->Extra = footer;
}

}  // namespace game
