/*
 * Builds the parts of the battle display that tell the player about events: notifications, the
 * team banner, the round number, time warnings, the row of elements and the list of keys. The
 * public functions create or receive the objects, and the local ones fill them with graphics,
 * texts and view components. Visibility comes from small animation controllers made here, which
 * write the alpha of a CanvasGroup; the views get references to the finished parts. Things that
 * appear repeatedly or on demand are made as prefabs.
 */
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/messages/gun_keys.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/notification_queue.h"
#include "battle/hud/messages/number_label.h"
#include "battle/hud/messages/own_keys_text.h"
#include "battle/hud/messages/spectator_keys.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/timers/countdown_warnings.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/hud/toggled_overlay.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Starts the object invisible; from then on the clips decide its alpha. It adds a CanvasGroup and
// an Animator itself, so call it once for an object and do not add these two separately.
Ref<Animator> Animate(GameObject& object, const Controller& clips) {
  object.AddComponent<CanvasGroup>()->Alpha = 0;
  auto animator = object.AddComponent<Animator>();
  animator->Controller = clips;
  return animator;
}

// Hidden writes nothing, so the alpha of 0 from Animate holds until the trigger `in` arrives. The
// two triggers are parameters because the banner and the key list are driven by different views.
Controller FadeClips(std::string_view in, std::string_view out) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).On(in).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).On(out).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

// Starts at full alpha and fades out within a second, so the flash is there at once and needs no
// trigger to end.
Controller FlashClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Flash", 1).On(ShowTrigger).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

/// Adds an icon at the left edge of a box.
Ref<SpriteByKeyImage> AddKeyedIcon(GameObject& parent) {
  auto icon = Ui::Icon(parent, "Icon");
  Ui::Place(*icon->GetGameObject(), {0, 0.5f}, {28, 0}, {24, 24});
  return icon;
}

Ref<NotificationItem> NotificationPrefab(const std::vector<std::string>& icons) {
  Controller clips;
  // Writing 1 to 1 looks idle but is needed: it lifts the alpha of 0 that Animate sets. After 2
  // seconds the state calls Finish on the item.
  clips.State("Shown", 2).Write(&CanvasGroup::Alpha, 1, 1).AtEnd(&NotificationItem::Finish);
  Ref<GameObject> prefab = GameObject::Prefab("Notification", [&](GameObject& object) {
    object.SetActive(false);  // inactive until the queue shows it
    Ui::Fill(object)->SetPivot({0, 1});
    Animate(object, clips);
    auto item = object.AddComponent<NotificationItem>();
    item->Graphic = HudPrefabs::MakePanel(object);
    item->Icon = AddKeyedIcon(object);
    item->Icon->GetComponent<Image>()->SetColor(UiSurface::Own);
    item->Icon->Keys = icons;
    // The name of an icon is its position in the list as text, so {"repair", "shield", "boost"}
    // gets the names "0", "1" and "2". Keys and Names must stay equally long and in the same
    // order.
    for (std::size_t code = 0; code < icons.size(); ++code) item->Icon->Names.push_back(ToText(code));
    item->Label = Ui::Label(object, "Label");
    item->Label->SetLineBreaks(false);  // makes long texts smaller
    Ui::Inset(*item->Label->GetGameObject(), 52, Gap::Inside);
  });
  return prefab->GetComponent<NotificationItem>();
}

void BuildNotifications(GameObject& object, const Ref<CanvasGroup>& yielding) {
  Ui::Fill(object)->SetPivot({0, 1});  // the notifications have the same pivot
  HudAreas().Notification.Place(object);
  auto queue = object.AddComponent<NotificationQueue>();
  // The order of these icons has to match texts->Names below: position 1 is the shield in both
  // lists.
  queue->ItemPrefab = NotificationPrefab({"repair", "shield", "boost"});
  queue->Group = yielding;
  auto texts = object.AddComponent<NotificationTextComponent>();
  texts->Template = {"hudPickedUp"};
  texts->Names = {{"hudRepair"}, {"hudShield"}, {"hudBoost"}};
}

// View is the component that triggers the flash through its Target. Own and enemy actions differ
// just in this type and the colour, and each flash is a child with its own animator, so they can
// run independently of the banner's fade.
template <class View>
void AddActionFlash(GameObject& parent, std::string_view name, const Color& colour) {
  Ui::Child(parent, name, [&](GameObject& object) {
    object.AddComponent<Image>()->SetColor(colour);
    object.AddComponent<View>()->Target = Animate(object, FlashClips());
    Ui::OwnEntity(object);
  });
}

void BuildTeamBanner(GameObject& object) {
  HudAreas().Banner.Place(object);
  HudPrefabs::MakePanel(object);
  AddActionFlash<OwnActionView>(object, "Own", UiSurface::Friend);
  AddActionFlash<EnemyActionView>(object, "Enemy", UiSurface::Foe);
  auto banner = object.AddComponent<TeamEventBanner>();
  banner->Animator = Animate(object, FadeClips(ShowTrigger, HideTrigger));
  banner->Text = Ui::Label(object, "Text");
  banner->Text->SetLineBreaks(false);
  UiArea line = UiArea().Inset(Gap::Inside, 0);
  // CutRight takes the 48 units for the clock and a gap off the line, so it must come before the
  // text is placed; the text then gets what is left and does not run under the clock.
  const UiArea clock = line.CutRight(48, Gap::Small);
  line.Place(*banner->Text->GetGameObject());
  banner->Timer = HudPrefabs::AddClock(object, "Timer", TextSize::Plain);
  banner->Timer->GetComponent<Text>()->SetAlignment(TextAnchor::MiddleRight);
  clock.Place(*banner->Timer->GetGameObject());
  banner->OwnTeam1 = {"hudOwnActionTeam1"};
  banner->OwnTeam2 = {"hudOwnActionTeam2"};
  banner->EnemyTeam1 = {"hudEnemyActionTeam1"};
  banner->EnemyTeam2 = {"hudEnemyActionTeam2"};
}

// The numbers 1 and 2 are the ids that BuildElement uses for the own and the other side; change
// them in both places. Rebuild comes after the entries are set, so that it works on the full list.
Ref<ColorPalette> SidePalette() {
  Ref<ColorPalette> palette = New<ColorPalette>();
  palette->Entries = {{.Color = UiSurface::Own, .Id = 1, .OverrideRgb = true},
                      {.Color = UiSurface::Foe, .Id = 2, .OverrideRgb = true}};
  palette->Rebuild();
  return palette;
}

void BuildElement(GameObject& object) {
  Ui::Fill(object);
  object.AddComponent<LayoutElement>()->SetPreferredWidth(92);  // with more than five elements, they get narrower
  HudPrefabs::MakeBox(object);
  Animate(object, FadeClips(ShowTrigger, HideTrigger));
  auto icon = object.AddComponent<TeamColouredIcon>();
  auto countdown = object.AddComponent<ElementCountdownBar>();
  icon->FirstGraphic = Ui::Picture(object, "Side");
  HudPrefabs::Place(*icon->FirstGraphic->GetGameObject(), {0, 0}, {0, 0}, {4, 32});
  icon->Icon = AddKeyedIcon(object);
  // Overrides the place from AddKeyedIcon, whose icon of 24 units is too large for an element that
  // is just 92 wide.
  Ui::Place(*icon->Icon->GetGameObject(), {0, 0.5f}, {14, 0}, {16, 16});
  Ui::Child(object, "Track", [&](GameObject& track) {
    HudPrefabs::Place(track, {1, 0}, {0, 0}, {4, 32});
    Ui::Picture(track, "Empty")->SetColor(UiSurface::Ground);
    // Both views share one picture: the icon view has it as its second graphic for the side's
    // colour, and the countdown has it as its bar. The picture "Empty" is created first and is not
    // handed to either view.
    icon->SecondGraphic = countdown->Bar = Ui::Picture(track, "Bar");
  });
  icon->OwnColour = {SidePalette(), 1};
  // Takes the palette from the line above, so that both colours of an element refer to one palette
  // object; the order of these two lines matters.
  icon->OtherColour = {icon->OwnColour.Palette, 2};
  countdown->Text = Ui::Label(object, "Seconds");
  countdown->Text->SetAlignment(TextAnchor::MiddleRight);
  countdown->Text->SetLineBreaks(false);
  Ui::Inset(*countdown->Text->GetGameObject(), 23, 6);
  object.AddComponent<EntityBehaviour>();
}

/// Shows a text with a number for some seconds after the server has sent the number.
void BuildNumberLabel(GameObject& object) {
  Controller clips;
  clips.State("Hidden");
  // Each trigger from the relay shows the label at full alpha and lets it fade over 4 seconds, so
  // no second trigger is needed to hide it.
  clips.State("Changed", 4).On(AnimatorTriggerRelay::Trigger).Write(&CanvasGroup::Alpha, 1, 0);
  HudAreas().Round.Place(object);
  HudPrefabs::MakePanel(object);
  object.AddComponent<AnimatorTriggerRelay>()->Animator = Animate(object, clips);
  auto label = object.AddComponent<HudNumberLabel>();
  label->Text = Ui::Label(object, "Text");
  label->Key = {"hudRound"};
  HudPrefabs::CentreTexts(object);
  Ui::OwnEntity(object);
}

/// Builds the list of keys. Its height fits its lines and grows upwards.
void BuildKeyList(GameObject& object) {
  Ui::Fill(object)->SetPivot({1, 0});
  HudAreas().Keys.Place(object);
  BoxLayout::Stack(object, 0);
  object.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  HudPrefabs::MakePanel(object);
  // The triggers come from ToggledHudOverlay because that view opens and closes this list;
  // AddNotices gives it the prefab.
  Animate(object, FadeClips(ToggledHudOverlay::OpenTrigger, ToggledHudOverlay::CloseTrigger));
  const Ref<GunKeys> keys = object.AddComponent<GunKeys>();
  const Ref<SpectatorKeys> lists = object.AddComponent<SpectatorKeys>();
  Ui::OwnEntity(object);
  // Inside the lambda, `keys` is the list of text keys and hides the GunKeys component of the same
  // name.
  const auto addList = [&](const char* name, const std::vector<const char*>& keys) {
    return Ui::Child(object, name, [&](GameObject& lines) {
      BoxLayout::Stack(lines)->SetSpacing(0);
      // Each line's object is named after its text key, and the calls of Find below rely on that.
      for (const char* key : keys) Ui::Label(lines, key, key)->GetGameObject()->AddComponent<OwnKeysText>();
    });
  };
  lists->ForDrivers =
      addList("Lines", {"hudKeysDrive", "hudKeysTilt", "hudKeysSight", "hudKeysWeapon", "hudKeysDisplay"});
  lists->ForSpectators = addList("SpectatorLines", {"hudKeysSpectator"});
  // The names must match entries of the list for drivers exactly. The result of Find is used at
  // once, so a key renamed above has to be renamed here too.
  keys->Tilt = lists->ForDrivers->GetTransform()->Find("hudKeysTilt")->GetGameObject();
  keys->Sight = lists->ForDrivers->GetTransform()->Find("hudKeysSight")->GetGameObject();
  // Both lines start hidden. GunKeys holds the references to them, so it can show them without
  // searching.
  for (const auto& line : {keys->Tilt, keys->Sight}) line->SetActive(false);
}

}  // namespace

void HudPrefabs::BuildWarnings(GameObject& object) {
  Controller clips;
  // The line fades for 4 seconds and then deactivates its object, which puts it back into the
  // hidden state that it was created in.
  clips.State("Shown", 4).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  HudAreas().Warning.Place(object);
  auto warnings = object.AddComponent<CountdownWarnings>();
  warnings->Root = Ui::Hidden(object, "Frame");
  object.AddComponent<HudTagSource>()->Tag = "Warnings";
  object.AddComponent<WarningSeenComponent>();
  // The flash brings its own Canvas and scaler, as it is a separate prefab and not a child of this
  // object. It covers the area of the clock and fades from an alpha of 0.6.
  object.AddComponent<WarningEffectComponent>()->Prefab = GameObject::Prefab("WarningFlash", [](GameObject& flash) {
    Controller fading;
    fading.State("Flash", 1).Write(&CanvasGroup::Alpha, 0.6f, 0);
    flash.AddComponent<Canvas>();
    flash.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
    Animate(flash, fading);
    const Ref<Image> colour = Ui::Picture(flash, "Colour");
    colour->SetColor(UiSurface::Warning);
    HudAreas().Clock.Place(*colour->GetGameObject());
  });
  // Each pair gives the seconds left and the key of the text, which also names the object. A
  // further warning needs just another pair here.
  for (auto [seconds, key] : {std::pair(60.0f, "hudMinuteLeft"), {30.0f, "hudHalfMinuteLeft"}}) {
    auto warning = object.AddComponent<CountdownWarning>();
    warning->Threshold = seconds;
    warning->Object = Ui::Hidden(object, key, [&](GameObject& line) {
      Animate(line, clips);
      MakePanel(line);
      Ui::Label(line, "Text", key)->SetColor(UiSurface::Warning);
    });
    warnings->Entries.push_back(warning);
  }
  CentreTexts(object);
}

/// Builds one row for all kinds of elements.
void HudPrefabs::BuildElementRow(GameObject& row) {
  HudAreas().Elements.Place(row);
  row.AddComponent<MarkerBarrier>();
  auto layout = row.AddComponent<HorizontalLayoutGroup>();
  layout->SetSpacing(Gap::Small);
  layout->SetChildForceExpandWidth(false);
  layout->SetChildAlignment(TextAnchor::MiddleCenter);
  // One spawner serves all kinds, so their elements share a parent and line up in a single row.
  auto spawner = row.AddComponent<EntityViewSpawner>();
  spawner->FirstParent = row.GetTransform();
  spawner->View = GameObject::Prefab("Element", &BuildElement)->GetComponent<EntityBehaviour>();
  auto places = row.AddComponent<HudElementSpawner>();
  // Strike is included and has to be the last kind of the enumeration: a kind added after it would
  // get no spawner here.
  for (int kind = 0; kind <= static_cast<int>(HudElementKind::Strike); ++kind) {
    places->Spawners.Add(static_cast<HudElementKind>(kind), spawner);
  }
}

void HudPrefabs::AddNotices(GameObject& canvas, const Ref<CanvasGroup>& yielding) {
  canvas.Child("Notifications", [&](GameObject& object) { BuildNotifications(object, yielding); });
  canvas.Child("TeamBanner", &BuildTeamBanner);
  canvas.Child("Round", &BuildNumberLabel);
  // The view sits on the canvas and not on the object that it shows, because that object starts
  // hidden.
  canvas.AddComponent<ObjectiveReachedView>()->Object = Ui::Hidden(canvas, "Reached", [](GameObject& object) {
    HudAreas().ObjectiveReached.Place(object);
    MakePanel(object);
    Ui::Label(object, "Text", "hudObjectiveReached");
    CentreTexts(object);
  });
  Ui::Add<ToggledHudOverlay>(canvas, "Keys")->Prefab = GameObject::Prefab("KeyList", &BuildKeyList);
}

}  // namespace game
