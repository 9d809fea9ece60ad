/*
 * Builds the form for the rules of a battle room, fills it from the player's room or the last
 * saved settings, and sends the result as a BattleRoomRequestEvent. The system decides which modes
 * and maps are offered, then the view sets up its dropdowns and later reads the settings back from
 * the selected indexes. So captions must keep the order of the lists behind them. The chosen map
 * is held by a SelectedMapComponent on the form's entity, whose removal and addition drive the
 * preview picture.
 */
#include "menus/rooms/battle_room_form.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/settings/settings_screen.h"
#include "model/battle/mode_rules.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_ext.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

using Texts = std::vector<std::string>;

// DefaultMinutesIndex points into this list: index 2 is 10 minutes, the choice for a saved time
// that is not listed. A value inserted before it shifts the default.
constexpr std::array<std::int32_t, 7> minutes{5, 7, 10, 15, 20, 30, 60};
constexpr int DefaultMinutesIndex = 2, DefaultPlayers = 20;
constexpr float CreateDelay = 0.3f;  // seconds

template <class List, class T>
int IndexOf(const List& list, const T& wanted, int fallback) {
  auto found = std::ranges::find(list, wanted);
  return found == list.end() ? fallback : static_cast<int>(found - list.begin());
}

template <class List>
Texts CaptionsOf(const List& values) {
  Texts captions;
  for (auto value : values) captions.push_back(Localization::Get(FormatText("room{0}", value)));
  return captions;
}

// No is index 0 and Yes is index 1; ReadSettings relies on these numbers.
void SetUpYesOrNo(OptionDropdown& dropdown, bool isYes) {
  dropdown.Setup({Localization::Get("roomNo"), Localization::Get("roomYes")}, isYes ? 1 : 0);
}

// Reads the number before the first space, such as 15 from "15 min". Without a space the whole
// text is parsed, because find then returns npos and substr takes everything.
std::int32_t LeadingNumber(const std::string& text) { return ParseInt32(text.substr(0, text.find(' '))); }

void ShowButton(Selectable& button, bool isShown) {
  button.SetInteractable(isShown);
  UiExt::SetActive(button, isShown);
}

struct FormOverdueEvent : EcsEvent {};

/// Fills the form with the settings of the player's room or of a new one, and sends the form.
class BattleRoomFormSystem : public EntityLookup {
 public:
  using FormNode = NodeWith<BattleRoomFormView>;
  using UserNode = NodeWith<CurrentUserComponent>;
  using RoomNode = NodeWith<RoomSettingsComponent>;
  struct MapNode : NodeWith<MapModesComponent> {
    Has<NameTextComponent> Name;
  };
  struct OwnRoomNode : RoomNode {
    Has<RoomOwnerMarker> IsOwn;
  };
  struct PreviewNode : FormNode {
    Has<SelectedMapComponent> Selected;
  };
  struct PicturedMapNode : MapNode {
    Has<IconKeyComponent> Picture;
  };

  BattleRoomFormSystem() {
    On<&BattleRoomFormSystem::Show>();
    On<&BattleRoomFormSystem::Create>();
    On<&BattleRoomFormSystem::Edit>();
    On<&BattleRoomFormSystem::GiveUp>();
    On<&BattleRoomFormSystem::Back>();
    On<&BattleRoomFormSystem::ShowMapImage>();
    On<&BattleRoomFormSystem::ShowLateMapImage>();
    On<&BattleRoomFormSystem::HideMapImage>();
    On<&BattleRoomFormSystem::BeginAnew>();
  }

  /// Shows the rules of the player's room. Shows them again when they change, or when the player becomes the owner.
  void Show(ComponentAddedEvent&, AnyOf<FormNode, RoomNode, OwnRoomNode>, All<FormNode> form,
            All<Optional<RoomNode>> room, All<UserNode> user, All<NodeList<MapNode>> maps) {
    Fill(*form, room ? &*room : nullptr, *user, maps);
  }
  /// Starts a new form when the player's room has ended.
  void BeginAnew(ComponentRemovedEvent&, RoomNode&, All<FormNode> form, All<UserNode> user,
                 All<NodeList<MapNode>> maps) {
    Fill(*form, nullptr, *user, maps);
  }

  // The order matters: FormEntity must be set before view.Show, which puts the selected map on it,
  // and Offer must have filled the modes and maps that the dropdowns list. A null room means a new
  // form.
  void Fill(FormNode& form, const RoomNode* room, const UserNode& user, const NodeList<MapNode>& maps) {
    BattleRoomFormView& view = *form.Its;
    view.FormEntity = form.Entity->Share();
    AvailabilityRule access = SettingsConfigReader::Read(*config);
    if (room) access.FixedId = static_cast<std::int32_t>(room->Its->Settings.Mode);
    Offer(view, access, *user.Entity, maps);
    view.Show(room ? room->Its->Settings : BattleRoomSettings::LoadLast());
    // The rules can be changed in a new form, or by the owner until the room has a
    // ProgressStartedMarker. Other players still see them, but disabled.
    view.FormGroup->Interactable = !room || (room->Entity->HasComponentOf<RoomOwnerMarker>() &&
                                             !room->Entity->HasComponentOf<ProgressStartedMarker>());
    // Filling the form shows one of the two buttons and also enables it again after Submit has
    // disabled it.
    ShowButton(*view.EditButton, room);
    ShowButton(*view.CreateButton, !room);
    UiExt::SetActive(*view.Message, false);
  }

  // A party member who is not the leader is refused; a player without a party passes. Submit runs
  // at the click, so the request holds the settings of that moment although it is sent 0.3 seconds
  // later.
  void Create(BattleRoomFormCreateEvent&, FormNode& form, All<UserNode> user) {
    if (user->Entity->HasComponentOf<PartyMemberMarker>() && !user->Entity->HasComponentOf<PartyLeaderMarker>()) {
      return Refuse(*form.Its, "roomOnlyLeader");
    }
    if (form.Its->MapId() == 0) return Refuse(*form.Its, "roomNoMap");
    NewEvent(Submit(form, *form.Its->CreateButton)).AttachNode(*user).ScheduleDelayed(CreateDelay);
  }

  void Edit(BattleRoomFormEditEvent&, FormNode& form, All<UserNode> user) {
    if (form.Its->MapId() == 0) return Refuse(*form.Its, "roomNoMap");
    NewEvent(Submit(form, *form.Its->EditButton)).AttachNode(*user).Schedule();
  }
  /// Enables the buttons again if the server has not answered.
  void GiveUp(FormOverdueEvent&, FormNode& form) {
    for (const auto& button : {form.Its->CreateButton, form.Its->EditButton}) button->SetInteractable(true);
  }

  void Back(BattleRoomFormBackEvent&, FormNode&) {
    ScreenStateManager::Instance()->GoToState(ScreenState::RoomList, false);
  }

  // Runs when OnMapChosen puts a new SelectedMapComponent on the form. A map without a picture key
  // is asked for one, and ShowLateMapImage takes over once the key has arrived.
  void ShowMapImage(ComponentAddedEvent&, PreviewNode& form) {
    if (!HasEntity(form.Selected->MapEntityId)) return;
    IEntity& map = GetEntityById(form.Selected->MapEntityId);
    auto* picture = map.TryGetComponentOf<IconKeyComponent>();
    form.Its->MapImage->SetKey(picture ? picture->Key : "");
    if (!picture) ScheduleEventOfType<MapImageRequestEvent>(map);
  }

  void HideMapImage(ComponentRemovedEvent&, PreviewNode& form) {
    if (form.Its->MapImage) form.Its->MapImage->SetKey("");
  }
  void ShowLateMapImage(ComponentAddedEvent&, PicturedMapNode& map, All<PreviewNode> form) {
    // The key can arrive after the player has moved on to another map, so it is used only if its
    // map is still the selected one.
    if (form->Selected->MapEntityId == map.Entity->Id()) form->Its->MapImage->SetKey(map.Picture->Key);
  }

 private:
  static void Offer(BattleRoomFormView& view, const AvailabilityRule& access, const IEntity& user,
                    const NodeList<MapNode>& maps) {
    const bool seesAllMaps = user.HasComponentOf<FullPrivilegeMarker>() || user.HasComponentOf<TesterPrivilegeMarker>();
    view.OfferedModes.clear();
    view.MapsByMode.clear();
    for (BattleModeKind mode : AllOf<BattleModeKind>()) {
      if (!access.Allows(static_cast<std::int32_t>(mode), user)) continue;
      view.OfferedModes.push_back(mode);
      // The brackets create the entry even if no map fits, which FillMaps and MapId need, since
      // they look the mode up with At. Such a mode stays on offer, but MapId gives 0 and both
      // Create and Edit refuse it.
      auto& offered = view.MapsByMode[mode];
      for (MapNode& map : maps) {
        if (!seesAllMaps && !map.Entity->HasComponentOf<MapOpenMarker>()) continue;
        if (IndexOf(map.Its->Modes, mode, -1) >= 0) offered.push_back({map.Entity->Id(), map.Name->Text});
      }
    }
  }

  static void Refuse(BattleRoomFormView& view, std::string_view reasonKey) {
    view.Message->SetContent(Localization::Get(reasonKey));
    UiExt::SetActive(*view.Message, true);
  }

  // The button stays disabled until the form is filled again or FormOverdueEvent arrives, so the
  // same form is not sent twice meanwhile. The settings are saved before any answer from the
  // server and become the start of the next new form.
  std::shared_ptr<EcsEvent> Submit(const FormNode& form, Selectable& button) {
    BattleRoomFormView& view = *form.Its;
    button.SetInteractable(false);
    NewEventOfType<FormOverdueEvent>().AttachNode(form).ScheduleDelayed(AnswerWait::Ordinary);
    auto request = std::make_shared<BattleRoomRequestEvent>();
    request->Settings = view.ReadSettings();
    BattleRoomSettings::SaveLast(request->Settings, view.VariantDropdown->SelectedIndex());
    return request;
  }

  static inline Injected<IConfigProvider> config;
};
INSTALL("SettingsInstaller.Install", 500, BattleRoomFormSystem);

void BuildRoomForm(MenuScene& scene) {
  GameObject& screen = scene.Screen(ScreenState::RoomForm);
  UiSurface::Page(screen);
  BattleRoomFormView::Build(*Ui::Child(screen, "Form"));
}
MENU_PART(500, BuildRoomForm);

}  // namespace

static void AddChoices(BattleRoomFormView& view, GameObject& column) {
  const auto add = [&](std::string_view name) {
    return DropdownPopup::Build<OptionDropdown>(*SettingsScreen::AddRow(column, name));
  };
  SettingsScreen::AddHeading(column, "roomRules");
  view.ModeDropdown = add("Mode");
  view.MapDropdown = add("Map");
  view.PrimaryLimitDropdown = add("Players");
  view.PrimaryLimitCaption = view.PrimaryLimitDropdown->GetTransform()->Parent()->GetComponentInChildren<Text>(true);
  view.SecondaryLimitDropdown = add("Time");
  view.ExtraDropdown = add("Score");
  // Hidden, because rooms have no limit for the score.
  view.ExtraDropdown->GetTransform()->Parent()->GetGameObject()->SetActive(false);
  view.FlagADropdown = add("FriendlyFire");
  view.VariantDropdown = add("Gravity");
  view.FlagBDropdown = add("DeadlyBorder");
  view.FlagCDropdown = add("NoModules");
}

/// Keeps an object usable while the form around it is disabled.
static void StandAlone(GameObject& object) { object.AddComponent<CanvasGroup>()->IgnoreParentGroups = true; }

Ref<BattleRoomFormView> BattleRoomFormView::Build(GameObject& object) {
  Ui::OwnEntity(object);
  auto view = object.AddComponent<BattleRoomFormView>();
  view->FormGroup = object.AddComponent<CanvasGroup>();
  SettingsScreen::AddColumns(object, [&](GameObject& columns) {
    SettingsScreen::AddColumn(columns, "Choices", [&](GameObject& column) { AddChoices(*view, column); });
    SettingsScreen::AddColumn(columns, "Preview", [&](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsMap");
      const Ref<SpriteByKeyImage> map = view->MapImage = Ui::Icon(column, "Map");
      map->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(200);
    });
    SettingsScreen::AddColumn(columns, "Code", [](GameObject& column) {
      // The room code stays usable while FormGroup disables the rules, for example for a player
      // who does not own the room.
      StandAlone(column);
      SettingsScreen::AddHeading(column, "roomCode");
      RoomCodePanel::Build(column);
    });
  });
  const Ref<GameObject> footer = SettingsScreen::AddFooter(object, "Room");
  view->Message = Ui::Label(*footer, "Message");
  view->Message->SetColor(UiSurface::Warning);
  const Ref<Button> cancel = EntityEvents::AddButton<BattleRoomFormBackEvent>(*footer, "Cancel", "settingsCancel");
  cancel->GetComponent<LayoutElement>()->SetPreferredWidth(160);
  StandAlone(*cancel->GetGameObject());
  Ui::Row(*footer, "Value", [&](GameObject& submit) {
    const auto size = submit.AddComponent<LayoutElement>();
    size->SetPreferredWidth(280);
    size->SetFlexibleWidth(0);
    view->CreateButton =
        Ui::MakeMain(EntityEvents::AddButton<BattleRoomFormCreateEvent>(submit, "Create", "roomCreate"));
    view->EditButton = Ui::MakeMain(EntityEvents::AddButton<BattleRoomFormEditEvent>(submit, "Edit", "settingsApply"));
  });
  return view;
}

void BattleRoomFormView::Awake() {
  ModeDropdown->ChosenCallback.AddListener(this, &BattleRoomFormView::OnModeChosen);
  MapDropdown->ChosenCallback.AddListener(this, &BattleRoomFormView::OnMapChosen);
  SecondaryLimitDropdown->ChosenCallback.AddListener(this, &BattleRoomFormView::OnSecondaryLimitChosen);
}

// The mode comes first, because the maps, the limits and FlagA depend on Mode(), which reads the
// dropdown. If the wanted mode is not offered, the first one is taken and the rest follows it.
// OnMapChosen comes last, to start the preview for the selected map.
void BattleRoomFormView::Show(BattleRoomSettings settings) {
  ModeDropdown->Setup(CaptionsOf(OfferedModes), IndexOf(OfferedModes, settings.Mode, 0));
  FillMaps(settings.MapEntityId);
  Texts times;
  for (std::int32_t time : minutes) times.push_back(FormatText("{0} {1}", time, UnitText.Text()));
  SecondaryLimitDropdown->Setup(times, IndexOf(minutes, settings.SecondaryLimit, DefaultMinutesIndex));
  FillExtra(-1, settings.ExtraValue);
  // Modes with sides list the players per side: 16 in the settings selects 8 there, but 16 in a
  // mode without sides. ReadSettings doubles the number again.
  FillPrimaryLimit(-1, ModeRules::HasSides(Mode()) ? settings.PrimaryLimit / 2 : settings.PrimaryLimit);
  SetUpYesOrNo(*FlagADropdown, settings.FlagA);
  UpdateFlagA();
  VariantDropdown->Setup(CaptionsOf(AllOf<RoomVariantKind>()), IndexOf(AllOf<RoomVariantKind>(), settings.Variant, 0));
  SetUpYesOrNo(*FlagBDropdown, settings.FlagB);
  // The dropdown asks the opposite of FlagC, so its index 0 means that FlagC is true; ReadSettings
  // turns it back the same way.
  SetUpYesOrNo(*FlagCDropdown, !settings.FlagC);
  OnMapChosen();
}

BattleRoomSettings BattleRoomFormView::ReadSettings() const {
  const Boxed& limit = PrimaryLimitDropdown->SelectedOption();
  const std::int32_t players = limit ? LeadingNumber(limit.ToText()) : DefaultPlayers;
  return {.Mode = Mode(),
          .MapEntityId = MapId(),
          .PrimaryLimit = ModeRules::HasSides(Mode()) ? 2 * players : players,
          .SecondaryLimit = LeadingNumber(SecondaryLimitDropdown->SelectedOption().ToText()),
          .FlagA = FlagADropdown->SelectedIndex() == 1,
          .Variant = At(AllOf<RoomVariantKind>(), VariantDropdown->SelectedIndex()),
          .FlagB = FlagBDropdown->SelectedIndex() == 1,
          .FlagC = FlagCDropdown->SelectedIndex() == 0};
}

BattleModeKind BattleRoomFormView::Mode() const { return At(OfferedModes, ModeDropdown->SelectedIndex()); }

// Gives 0 when the mode has no maps. The dropdown then holds a single caption that stands for no
// map, so its index must not be used.
EntityId BattleRoomFormView::MapId() const {
  const std::vector<Map>& maps = MapsByMode.At(Mode());
  return maps.empty() ? 0 : At(maps, MapDropdown->SelectedIndex()).Id;
}

// Keeps the selected positions of the limits but returns to the first map, since the map lists
// differ by mode. Both player lists have ten steps, so position 4 means 5 per side or 10 players,
// the same total.
void BattleRoomFormView::OnModeChosen() {
  FillPrimaryLimit(PrimaryLimitDropdown->SelectedIndex(), -1);
  FillExtra(ExtraDropdown->SelectedIndex(), 0);
  UpdateFlagA();
  FillMaps(0);
  OnMapChosen();
}

// Removes and adds the component rather than changing it, because the preview handlers react to
// these two events. Without a map the component stays away.
void BattleRoomFormView::OnMapChosen() {
  FormEntity->RemoveComponentIfPresent<SelectedMapComponent>();
  if (MapId() == 0) return;
  FormEntity->AddComponentOf<SelectedMapComponent>([this](SelectedMapComponent& map) { map.MapEntityId = MapId(); });
}

void BattleRoomFormView::OnSecondaryLimitChosen() { FillExtra(ExtraDropdown->SelectedIndex(), 0); }

// An id that is not in the list, such as the 0 from OnModeChosen, selects the first map.
void BattleRoomFormView::FillMaps(EntityId selected) {
  Texts names;
  int index = 0;
  for (const Map& map : MapsByMode.At(Mode())) {
    if (map.Id == selected) index = static_cast<int>(names.size());
    names.push_back(map.Name);
  }
  if (names.empty()) names.push_back(Localization::Get("roomNoMap"));
  MapDropdown->Setup(names, index);
}

// An index of 0 or more wins. Otherwise the fallback is looked up by its text, and if it is not
// listed, the last of the ten entries is taken: 10 per side or 20 players.
void BattleRoomFormView::FillPrimaryLimit(int index, std::int32_t fallback) {
  Texts limits;
  for (int step = 1; step <= 10; ++step) limits.push_back(FormatNumber(ModeRules::HasSides(Mode()) ? step : 2 * step));
  PrimaryLimitCaption->SetContent((Mode() == BattleModeKind::FreeForAll ? PrimaryCaptionA : PrimaryCaptionB).Text());
  PrimaryLimitDropdown->Setup(limits, index >= 0 ? index : IndexOf(limits, FormatNumber(fallback), 9));
}

// Compares modes by their order in the enum, so a mode placed before Teams gets the larger
// numbers. Both lists have five entries after the insertion, so a kept index stays valid: index 2
// goes from 25 to 5.
void BattleRoomFormView::FillExtra(int index, std::int32_t fallback) {
  Texts limits = Mode() <= BattleModeKind::Teams ? Texts{"10", "25", "50", "100"} : Texts{"3", "5", "10", "15"};
  limits.insert(limits.begin(), ExtraFirstText.Text());
  ExtraDropdown->Setup(limits, index >= 0 ? index : IndexOf(limits, FormatNumber(fallback), 0));
}

// Without sides the flag is also set to No, so a Yes left from the mode before does not reach
// ReadSettings.
void BattleRoomFormView::UpdateFlagA() {
  UiExt::SetButtonInteractable(*FlagADropdown, ModeRules::HasSides(Mode()));
  if (!ModeRules::HasSides(Mode())) FlagADropdown->SetSelectedIndex(0);
}

}  // namespace game
