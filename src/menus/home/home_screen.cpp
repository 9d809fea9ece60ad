
/*
 * Fills the home screen, the battle and message screens, the footer counter and the navigation bar
 * with widgets. Four build functions, registered through MENU_PART, each receive the MenuScene and
 * hang objects on its screens, panels or bar. The small behaviours above them are attached to
 * those objects and do the work at run time, such as filtering double clicks or hiding a bell. The
 * ScreenStateManager in scene.Menu is the shared state: buttons call its methods, and
 * BuildCounters stores the counter's objects and text keys in it. Within a function the order
 * matters, because later steps look up or copy references that earlier ones created.
 */
#include "menus/account/user_level_view.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/home/balance_counters.h"
#include "menus/home/level_progress_view.h"
#include "menus/home/rotating_tip_label.h"
#include "menus/navigation/home_areas.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/rewards/level_reward_rows.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/battle_search.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_area.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/popup_builder.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/first_click.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/info_line_view.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// Builds the screens that lead into a battle, and the navigation bar.

namespace {

/// Hides its bell while `Other` is visible, which shows a bell in the same place.
class SpareBell : public Behaviour {
 public:
  // Only the image is switched, so the object around it stays active and keeps its place.
  Ref<Image> Bell;
  // Both references are used unchecked on every update, so they must be set before the first one.
  Ref<GameObject> Other;
  FIELDS(Behaviour, Bell, Other)
  void Update() override { Bell->SetEnabled(!Other->ActiveSelf()); }
};

/// Opens and closes the settings. Ignores the second half of a double click, which would close them again.
class SettingsToggle : public Behaviour {
 public:
  Ref<ScreenStateManager> Menu;
  FIELDS(Behaviour, Menu)

  void Toggle() {
    // The question comes before the recording, so an ignored click is not recorded and only
    // accepted clicks count as the first of a pair.
    if (click.MayBeDoubled()) return;
    click.Happened();
    Menu->ToggleStateMinus5Entry();
  }

 private:
  // Each toggle has its own record, so a click here does not block the buttons of other screens.
  FirstClick click;
};

/// Opens and closes a screen by sending `E`. Ignores the second half of a double click, which would close it again.
template <class E>
class ScreenToggle : public EntityEventTrigger<E> {
 public:
  Ref<GameObject> Sign;  // optional; hidden by a click
  FIELDS(EntityEventTrigger<E>, Sign)

  void Toggle() {
    // Runs before the double click check, so even an ignored click hides the sign.
    if (Sign) Sign->SetActive(false);
    if (click.MayBeDoubled()) return;
    click.Happened();
    // The explicit this is required because Send comes from a base class that depends on E.
    this->Send();
  }

 private:
  FirstClick click;
};

/// Adds a button that opens a screen, and leads home at the second click.
template <class E>
Ref<Button> AddToggle(GameObject& bar, std::string_view name, std::string_view key) {
  // The toggle sits on the bar, not on the button. Later code can therefore find it with
  // GetComponent on the bar, as AddInvitedSign does.
  const auto toggle = bar.AddComponent<ScreenToggle<E>>();
  return Ui::Action(bar, name, key, toggle, &ScreenToggle<E>::Toggle);
}

/// Adds a sign that tells the user about an invitation of another player.
void AddInvitedSign(GameObject& bar, const Ref<Button>& players) {
  const Ref<GameObject> sign =
      WidgetTree::Sign(*players->GetGameObject(), "Invited", "plus", UiSurface::Main)->GetGameObject();
  // Takes the sign out of any layout group of the button, which would otherwise override the
  // position set next.
  sign->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Place(*sign, {1, 1}, {-8, -10}, {16, 16});
  sign->SetActive(false);
  bar.AddComponent<ShowOnEvent>()->Target = sign;
  // Needs the toggle that AddToggle put on this same bar, so the players button must be built
  // first. The click that opens the players then also clears the sign.
  bar.GetComponent<ScreenToggle<StateMinus4ToggleEvent>>()->Sign = sign;
}

/// Adds the button that shows the rewards of the next level.
void BuildWayToProfile(GameObject& card, ServiceTextLabel& user, const UiArea& place) {
  const Ref<Button> open = EntityEvents::AddButton<LevelRewardShowPopupEvent>(card, "Profile", "friendsProfile");
  // The label component keeps the finished button as its interactive object, and the same
  // reference is used to place it.
  user.InteractiveObject = ButtonLook::IconOnly(open, "next")->GetGameObject();
  place.Place(*user.InteractiveObject);
}

/// Adds the sign and the name of the side for which the user fights in the competition.
void BuildSide(GameObject& card, UiArea place) {
  GameObject& side = place.Add(card, "Side");
  Ui::OwnEntity(side);
  const auto owner = side.AddComponent<OwnerPanel>();
  owner->Kind = OwnerPanel::OfUser;
  owner->Group = side.AddComponent<CanvasGroup>();
  owner->Icon = Ui::Icon(side, "Sign");
  owner->NameText = Ui::Label(side, "Name");
  UiArea rest;
  // CutLeft takes a strip 24 wide plus a gap out of the area, and the name gets what remains.
  rest.CutLeft(24, Gap::Small).Place(*owner->Icon->GetGameObject());
  rest.Place(*owner->NameText->GetGameObject());
  const auto colours = side.AddComponent<ColourTargets>();
  // Only the sign is listed here; the name is not among the coloured graphics.
  colours->Graphics = {owner->Icon->GetComponent<Image>()};
  colours->DefaultColour = UiSurface::QuietText;
}

/// Builds the card with the user's name, level and progress.
void BuildUserCard(GameObject& home) {
  Ui::Child(home, "Level", [](GameObject& card) {
    HomeAreas().User.Place(card);
    UiSurface::Window(card);
    UiArea rest = UiArea().Inset(Gap::Inside);
    // The strip is thrown away on purpose: it is a margin below the progress bar.
    rest.CutBottom(Gap::Small);
    // Each cut shrinks the remaining area, so the order decides the layout. The bar is cut before
    // the badge and so spans the full width, while the later rows lie to the right of the badge.
    // Those rows take 40 + 4 + 24 + 24 = 92 units: name, gap, level and side.
    const UiArea barArea = rest.CutBottom(8), badgeArea = rest.CutLeft(64, Gap::Inside).CutTop(64);
    UiArea nameArea = rest.CutTop(40, 4);
    const UiArea profileArea = nameArea.CutRight(40, Gap::Inside), levelArea = rest.CutTop(24);
    const Ref<SpriteByKeyImage> badge = WidgetTree::Sign(card, "Badge", "rank", UiSurface::QuietText);
    badgeArea.Inset(4).Place(*badge->GetGameObject());

    const auto user = card.AddComponent<ServiceTextLabel>();
    user->NameText = Ui::Title(card, "Name");
    user->NameText->SetLineBreaks(false);
    nameArea.Place(*user->NameText->GetGameObject());
    BuildWayToProfile(card, *user, profileArea);

    const Ref<Text> level = Ui::Label(card, "Number"), points = Ui::Label(card, "Points");
    level->GetGameObject()->AddComponent<LevelTextView>()->Label = level;
    points->GetGameObject()->AddComponent<ProgressTextView>()->Label = points;
    // Level and points are placed in the same area below, so the points go to the right end to
    // keep the two apart.
    points->SetAlignment(TextAnchor::MiddleRight);
    for (const Ref<Text>& text : {level, points}) {
      text->SetColor(UiSurface::QuietText);
      levelArea.Place(*text->GetGameObject());
    }
    // Takes the next 24 units under the level row, so it must follow the cut that made levelArea.
    BuildSide(card, rest.CutTop(24));
    const auto bar = barArea.Add(card, "Bar").AddComponent<FillBar>();
    bar->Image = FillBar::AddThinBar(*bar->GetGameObject(), "Line");
    bar->GetGameObject()->AddComponent<ProgressFillView>()->Bar = bar;
  });
}

// The user card and the columns take their places from HomeAreas, so a change there moves them
// together. The columns are only created here; the play button sends an EntrySelectionEvent.
void BuildHome(MenuScene& scene) {
  GameObject& home = scene.Screen(ScreenState::Home);
  BuildUserCard(home);
  const HomeAreas areas;
  HomeScreen::AddColumn(home, "Activities", areas.Activities);
  HomeScreen::AddColumn(home, "Offers", areas.Offers);
  const Ref<Button> play = Ui::MakeMain(EntityEvents::AddButton<EntrySelectionEvent>(home, "Play", "navPlay"));
  // The argument true also finds a text on an inactive child.
  play->GetComponentInChildren<Text>(true)->SetFontSize(TextSize::Title);
  areas.Play.Place(*play->GetGameObject());
}
MENU_PART(100, BuildHome);

void BuildWayIntoBattle(MenuScene& scene) {
  BuildModeScreen(scene.Screen(ScreenState::BattleModes));
  GameObject& message = scene.Screen(ScreenState::Message);
  message.AddComponent<MessageScreen>();
  scene.Menu->MessageText->SetRichText(false);  // other players write some of the messages
  const Ref<Text> search = Ui::HiddenLabel(message, "Search", "navSearching");
  search->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Place(*search->GetGameObject(), {0.5f, 0.5f}, {0, 48}, {900, 32});
  // Sits on the message screen rather than on the label, because a behaviour on a hidden object
  // would not be updated and could not show it again.
  const auto presence = message.AddComponent<SearchPresenceView>();
  presence->Shown = search->GetGameObject();
  presence->UntilFound = true;
  const Ref<Text> tip = Ui::Label(message, "Tip");
  tip->SetAlignment(TextAnchor::MiddleCenter);
  tip->SetColor(UiSurface::QuietText);
  Ui::Place(*tip->GetGameObject(), {0.5f, 0.5f}, {0, -80}, {900, 72});
  tip->GetGameObject()->AddComponent<RotatingTipLabel>();
  Ui::Title(scene.Screen(ScreenState::EnteringBattle), "Text", "navEntering")->SetAlignment(TextAnchor::MiddleCenter);
  // The play panel is a child of the shared panels and not of one screen, though it is built here
  // with the battle screens.
  FooterAreas().Play.Place(*BuildPlayPanel(*scene.Panels)->GetGameObject());
  scene.Popups->AddComponent<PopupRoot>()->Prefab = SubjectPopupPrefab();
}
MENU_PART(100, BuildWayIntoBattle);

/// Adds the counter of waiting notices to the footer, next to the chat.
void BuildCounters(MenuScene& scene) {
  constexpr float iconSize = 24;
  const auto addBell = [](GameObject& parent) {
    const Ref<SpriteByKeyImage> bell = Ui::Icon(parent, "Bell");
    bell->Key = "bell";
    return bell->GetComponent<Image>();
  };
  ScreenStateManager& menu = *scene.Menu;
  // The menu moves the counter to one of two heights below its holder. These offsets keep both heights in the footer.
  constexpr Vector2 lift{0, 170}, lowered{0, -187};
  // Places a part in its area first and then shifts it, so the size and anchors from the area stay
  // as they are.
  const auto place = [](GameObject& part, const UiArea& area, Vector2 way) {
    area.Place(part);
    const auto rectangle = part.GetComponent<RectTransform>();
    rectangle->SetAnchoredPosition(rectangle->AnchoredPosition() + way);
  };
  const UiArea area = FooterAreas().Waiting;
  const Ref<GameObject> holder = Ui::Child(*scene.Panels, "WaitingHolder");
  place(*holder, area, lift);
  menu.CounterBadge = Ui::Add<InfoLineView>(*holder, "Waiting");
  GameObject& badge = *menu.CounterBadge->GetGameObject();
  // Read only after the holder has been placed, since placing gives it its size.
  const float width = holder->GetComponent<RectTransform>()->SizeDelta().X;
  Ui::Place(badge, {0.5f, 0.5f}, {}, {width, 0});
  const Ref<Image> bell = addBell(badge);
  bell->SetColor(UiSurface::QuietText);
  // The centre lies at 24 / 2 = 12, so the bell covers the leftmost 24 units, the same strip that
  // is cut for the mark below.
  Ui::Place(*bell->GetGameObject(), {0, 0.5f}, {iconSize / 2, 0}, {iconSize, iconSize});
  const Ref<Text> words = Ui::Label(badge, "Text");
  words->SetLineBreaks(false);
  Ui::Inset(*words->GetGameObject(), iconSize + Gap::Inside, 0);
  badge.SetActive(false);
  menu.CounterNotice = Ui::Hidden(*scene.Panels, "WaitingMark", [&](GameObject& mark) {
    // The copy keeps the original area uncut. The shift is 170 - 187 = -17, which is where the
    // badge ends up when it is 187 below its lifted holder, so both bells coincide. The vertical
    // inset halves the height left over by the icon.
    place(mark, UiArea(area).CutLeft(iconSize).Inset(0, (MenuScene::FooterHeight - iconSize) / 2), lift + lowered);
    const Ref<Image> picture = addBell(mark);
    picture->SetColor(UiSurface::Main);
    // An image that is no raycast target gets no pointer events, and the tooltip would not appear.
    picture->RaycastTarget = true;
    mark.AddComponent<TooltipSource>()->Key = {"navWaiting"};
  });
  const auto spare = badge.AddComponent<SpareBell>();
  spare->Bell = bell;
  // Copies the reference, so the mark must already be stored in the menu.
  spare->Other = menu.CounterNotice;
  menu.CounterBadgeKey = {"navWaiting"};
  menu.PluralKeyOne = {"navNotice"};
  menu.PluralKeyFew = menu.PluralKeyMany = {"navNotices"};
}
MENU_PART(100, BuildCounters);

// Ties a button to the pages of one or more screens. Battle, for example, stands for BattleModes,
// RoomList and RoomForm at once. The icon is added to the button that Tab returns.
void AddTab(MenuScene& scene, const Ref<Button>& button, std::string_view icon,
            std::initializer_list<ScreenState> screens) {
  std::vector<Ref<GameObject>> pages;
  for (const ScreenState screen : screens) pages.emplace_back(&scene.Screen(screen));
  ButtonLook::WithIcon(ButtonLook::Tab(button, pages), icon);
}

// Adds one amount with its icon. View must have a Counter field; it is given the counter only
// after the counter has its text and format.
template <class View>
void AddBalance(GameObject& bar, std::string_view name, std::string_view icon, const Color& color) {
  Ui::Row(bar, name, [&](GameObject& row) {
    const auto layout = row.GetComponent<HorizontalLayoutGroup>();
    layout->SetPadding({static_cast<int>(Gap::Small), static_cast<int>(Gap::Inside), 0, 0});
    layout->SetChildForceExpandWidth(false);
    const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(row, "Icon", icon, color);
    sign->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(24);
    const auto counter = row.AddComponent<AnimatedCounterText>();
    counter->Text = Ui::Heading(row, "Amount");
    counter->Text->SetLineBreaks(false);
    // Whole numbers with group separators, so 12500 reads as 12,500 in English.
    counter->Format = "{0:N0}";
    row.AddComponent<View>()->Counter = counter;
  });
}

// The order of the calls is the order in the bar, with the flexible space dividing the tabs from
// the balances.
void BuildBar(MenuScene& scene) {
  GameObject& bar = *scene.Bar;
  using enum ScreenState;
  // The name serves twice: as the object's name and, after "nav", as the text key. "Garage" gives
  // "navGarage", so renaming a tab also changes its key.
  const auto add = [&](std::string_view name, std::string_view icon, void (ScreenStateManager::*open)(),
                       std::initializer_list<ScreenState> screens) {
    AddTab(scene, Ui::Action(bar, name, FormatText("nav{0}", name), scene.Menu, open), icon, screens);
  };
  add("Home", "home", &ScreenStateManager::ClearHistoryAndGoHome, {Home});
  add("Battle", "target", &ScreenStateManager::GoToStateMinus20, {BattleModes, RoomList, RoomForm});
  add("Garage", "garage", &ScreenStateManager::OpenAlternate, {VehicleOverview, ItemCarousel, ItemTabs});
  add("Store", "store", &ScreenStateManager::OpenStateThreeEntry, {Store});
  // Players and Search send events through a ScreenToggle, whereas the tabs above call the menu
  // directly.
  const Ref<Button> players = AddToggle<StateMinus4ToggleEvent>(bar, "Players", "navPlayers");
  AddTab(scene, players, "players", {OtherPlayers});
  AddInvitedSign(bar, players);
  const Ref<Button> toSearch = AddToggle<MessageToggleEvent>(bar, "Search", "navSearch");
  const Ref<GameObject> search = ButtonLook::Tab(toSearch, {Ref(&scene.Screen(Message))})->GetGameObject();
  search->SetActive(false);
  // On the bar and not on the tab, since the tab starts hidden and could not update itself.
  bar.AddComponent<SearchPresenceView>()->Shown = search;
  // Pushes the balances and the settings to the right edge.
  Ui::Child(bar, "Space")->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
  AddBalance<PrimaryCounterView>(bar, "Coins", "coin", UiSurface::Coins);
  AddBalance<SecondaryCounterView>(bar, "Gems", "gem", UiSurface::Gems);
  const auto toggle = bar.AddComponent<SettingsToggle>();
  toggle->Menu = scene.Menu;
  const Ref<Button> settings = Ui::Action(bar, "Settings", "navSettings", toggle, &SettingsToggle::Toggle);
  ButtonLook::IconOnly(ButtonLook::Tab(settings, {Ref(&scene.Screen(Settings))}), "settings");
}
MENU_PART(100, BuildBar);

}  // namespace

}  // namespace game
