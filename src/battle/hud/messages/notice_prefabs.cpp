#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/notification_queue.h"
#include "battle/hud/messages/number_label.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/timers/countdown_warnings.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/hud/toggled_overlay.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

Ref<Animator> Animate(GameObject& object, const Controller& clips) {
  object.AddComponent<CanvasGroup>()->Alpha = 0;
  auto animator = object.AddComponent<Animator>();
  animator->Controller = clips;
  return animator;
}

Controller FadeClips(std::string_view in, std::string_view out) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).On(in).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).On(out).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

Controller FlashClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Flash", 1).On(ShowTrigger).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

Ref<SpriteByKeyImage> AddKeyedIcon(GameObject& parent) {
  return Ui::Add<SpriteByKeyImage>(parent, "Icon",
                                   [](SpriteByKeyImage& icon) { icon.GetGameObject()->AddComponent<Image>(); });
}

Ref<NotificationItem> NotificationPrefab(const std::vector<std::string>& icons) {
  Controller clips;
  clips.State("Shown", 2).Write(&CanvasGroup::Alpha, 1, 1).AtEnd(&NotificationItem::Finish);
  Ref<GameObject> prefab = GameObject::Prefab("Notification", [&](GameObject& object) {
    object.SetActive(false);  // until it is its turn
    Ui::Fill(object);
    Animate(object, clips);
    auto item = object.AddComponent<NotificationItem>();
    item->Graphic = object.AddComponent<Image>();
    item->Icon = AddKeyedIcon(object);
    item->Icon->Keys = icons;
    for (std::size_t code = 0; code < icons.size(); ++code) item->Icon->Names.push_back(ToText(code));
    item->Label = Ui::Label(object, "Label");
  });
  return prefab->GetComponent<NotificationItem>();
}

void BuildNotifications(GameObject& object, const Ref<CanvasGroup>& yielding) {
  Ui::Place(object, {0, 1}, {200, -60}, {400, 60});
  auto queue = object.AddComponent<NotificationQueue>();
  queue->ItemPrefab = NotificationPrefab({"repair", "shield", "boost"});
  queue->Group = yielding;
  auto texts = object.AddComponent<NotificationTextComponent>();
  texts->Template = {"hudPickedUp"};
  texts->Names = {{"hudRepair"}, {"hudShield"}, {"hudBoost"}};
}

template <class View>
void AddActionFlash(GameObject& parent, std::string_view name, const Color& colour) {
  Ui::Child(parent, name, [&](GameObject& object) {
    object.AddComponent<Image>()->SetColor(colour);
    object.AddComponent<View>()->Target = Animate(object, FlashClips());
    Ui::OwnEntity(object);
  });
}

void BuildTeamBanner(GameObject& object) {
  Ui::Place(object, {0.5f, 1}, {0, -130}, {500, 48});
  AddActionFlash<OwnActionView>(object, "Own", {0.25f, 0.55f, 1, 0.5f});
  AddActionFlash<EnemyActionView>(object, "Enemy", {1, 0.35f, 0.25f, 0.5f});
  auto banner = object.AddComponent<TeamEventBanner>();
  banner->Animator = Animate(object, FadeClips(ShowTrigger, HideTrigger));
  Ui::Column(object, "Lines", [&](GameObject& lines) {
    banner->Text = Ui::Label(lines, "Text");
    banner->Timer = Ui::Add<HudTimerView>(lines, "Timer");
  });
  HudPrefabs::CentreTexts(object);
  banner->OwnTeam1 = {"hudOwnActionTeam1"};
  banner->OwnTeam2 = {"hudOwnActionTeam2"};
  banner->EnemyTeam1 = {"hudEnemyActionTeam1"};
  banner->EnemyTeam2 = {"hudEnemyActionTeam2"};
}

Ref<ColorPalette> SidePalette() {
  Ref<ColorPalette> palette = New<ColorPalette>();
  palette->Entries = {{.Color = {0.25f, 0.55f, 1}, .Id = 1, .OverrideRgb = true},
                      {.Color = {1, 0.35f, 0.25f}, .Id = 2, .OverrideRgb = true}};
  palette->Rebuild();
  return palette;
}

void BuildElement(GameObject& object) {
  Ui::Fill(object);
  Animate(object, FadeClips(ShowTrigger, HideTrigger));
  auto icon = object.AddComponent<TeamColouredIcon>();
  auto countdown = object.AddComponent<ElementCountdownBar>();
  icon->FirstGraphic = Ui::Add<Image>(object, "Frame");
  icon->SecondGraphic = countdown->Bar = Ui::Add<Image>(object, "Bar");
  icon->Icon = AddKeyedIcon(object);
  icon->OwnColour = {SidePalette(), 1};
  icon->OtherColour = {icon->OwnColour.Palette, 2};
  countdown->Text = Ui::Label(object, "Seconds");
  object.AddComponent<EntityBehaviour>();
}

/// All kinds of elements share one row.
void BuildElementRow(GameObject& row) {
  Ui::Place(row, {0.5f, 0}, {0, 100}, {420, 40});
  auto spawner = row.AddComponent<EntityViewSpawner>();
  spawner->FirstParent = row.GetTransform();
  spawner->View = GameObject::Prefab("Element", &BuildElement)->GetComponent<EntityBehaviour>();
  auto places = row.AddComponent<HudElementSpawner>();
  for (int kind = 0; kind <= static_cast<int>(HudElementKind::Strike); ++kind) {
    places->Spawners.Add(static_cast<HudElementKind>(kind), spawner);
  }
}

/// Shows for some seconds whenever the server gives its number.
void BuildNumberLabel(GameObject& object) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Changed", 4).On(AnimatorTriggerRelay::Trigger).Write(&CanvasGroup::Alpha, 1, 0);
  Ui::Place(object, {0.5f, 1}, {0, -298}, {400, 24});
  object.AddComponent<AnimatorTriggerRelay>()->Animator = Animate(object, clips);
  auto label = object.AddComponent<HudNumberLabel>();
  label->Text = Ui::Label(object, "Text");
  label->Key = {"hudRound"};
  HudPrefabs::CentreTexts(object);
  Ui::OwnEntity(object);
}

void BuildKeyList(GameObject& object) {
  Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {500, 200});
  Animate(object, FadeClips(ToggledHudOverlay::OpenTrigger, ToggledHudOverlay::CloseTrigger));
  Ui::Column(object, "Lines", [](GameObject& lines) {
    for (const char* key : {"hudKeysDrive", "hudKeysWeapon", "hudKeysDisplay"}) Ui::Label(lines, key, key);
  });
}

}  // namespace

void HudPrefabs::BuildWarnings(GameObject& object) {
  Controller clips;
  clips.State("Shown", 4).Write(&CanvasGroup::Alpha, 1, 0);
  Ui::Place(object, {0.5f, 1}, {0, -250}, {400, 24});
  auto warnings = object.AddComponent<CountdownWarnings>();
  warnings->Root = Ui::Hidden(object, "Frame");
  object.AddComponent<HudTagSource>()->Tag = "Warnings";
  object.AddComponent<WarningSeenComponent>();
  object.AddComponent<WarningEffectComponent>()->Prefab = GameObject::Prefab("WarningFlash", [](GameObject& flash) {
    Controller fading;
    fading.State("Flash", 1).Write(&CanvasGroup::Alpha, 0.4f, 0);
    flash.AddComponent<Canvas>();
    Animate(flash, fading);
    Ui::Add<Image>(flash, "Colour")->SetColor({1, 0.35f, 0.25f});
  });
  for (auto [seconds, key] : {std::pair(60.0f, "hudMinuteLeft"), {30.0f, "hudHalfMinuteLeft"}}) {
    auto warning = object.AddComponent<CountdownWarning>();
    warning->Threshold = seconds;
    warning->Object = Ui::Hidden(object, key, [&](GameObject& line) {
      Animate(line, clips);
      Ui::Label(line, "Text", key);
    });
    warnings->Entries.push_back(warning);
  }
  CentreTexts(object);
}

void HudPrefabs::AddNotices(GameObject& canvas, const Ref<CanvasGroup>& yielding) {
  canvas.Child("Notifications", [&](GameObject& object) { BuildNotifications(object, yielding); });
  canvas.Child("TeamBanner", &BuildTeamBanner);
  canvas.Child("Round", &BuildNumberLabel);
  Ui::Row(canvas, "Elements", &BuildElementRow);
  canvas.AddComponent<ObjectiveReachedView>()->Object = Ui::Hidden(canvas, "Reached", [](GameObject& object) {
    Ui::Place(object, {0.5f, 1}, {0, -274}, {400, 24});
    Ui::Label(object, "Text", "hudObjectiveReached");
    CentreTexts(object);
  });
  Ui::Add<ToggledHudOverlay>(canvas, "Keys")->Prefab = GameObject::Prefab("KeyList", &BuildKeyList);
}

}  // namespace game
