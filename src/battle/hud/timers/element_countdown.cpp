/*
 * Gives entities with a HudElementComponent an element on the battle display and runs its
 * countdown. SpawnFor picks the spawner by the entity's kind. Once the entity also has the
 * element's components, the other handlers start the bar, set the icon and link the bar to the
 * entity. The bar then counts down by itself in Update, until ReleaseEntity discards it.
 */
#include "battle/hud/timers/element_countdown.h"

#include "battle/hud/hud_canvases.h"
#include "framework/system.h"
#include "platform/ui/rect_transform.h"
#include "ui/animation/clips.h"

namespace game {

REGISTER(ElementDurationComponent);
REGISTER(ElementStartComponent);
REGISTER(ElementIconComponent);
REGISTER(HudElementComponent);

void ElementCountdownBar::SetVerticalFill(const Ref<Graphic>& graphic, float share) {
  graphic->GetRectTransform()->SetAnchorMax({1, share});
}

// The bar starts full for the time that is left, not for the whole duration: with 3 of 5 seconds
// left, it goes from 1 to 0 in those 3 seconds. A value of -1 in last never equals elapsed, so the
// first Update of a running countdown redraws.
void ElementCountdownBar::StartCountdown(float seconds, bool isHeld) {
  SetVerticalFill(Bar, 1);
  total = seconds;
  elapsed = 0;
  last = -1;
  // Update divides by total, so a countdown of 0 seconds must not run.
  Running = seconds != 0 && !isHeld;
  if (isHeld)
    ShowHeldText();
  else
    UpdateText();
}

void ElementCountdownBar::Update() {
  if (!Running) return;
  // Capped at total, so that the share ends at exactly 0 and the text does not go below 0. After
  // 2.5 of 10 seconds, left is 0.75.
  elapsed = std::min(elapsed + Time::DeltaTime(), total);
  if (elapsed == last) return;
  last = elapsed;
  float left = 1 - elapsed / total;
  SetVerticalFill(Bar, left);
  if (left <= 0) Running = false;
  UpdateText();
}

void ElementCountdownBar::TriggerShow() { GetComponent<Animator>()->SetTrigger(ShowTrigger); }

void ElementCountdownBar::DestroySelf() {
  // The marker goes while Entity is still set, because OnDestroy clears the pointer. Entity is
  // null if TriggerShow of the system never linked the bar.
  if (Entity && Entity->IsAlive()) Entity->RemoveComponentIfPresent<HudElementMarker>();
  HudCanvases::Discard(*this);
}

void ElementCountdownBar::RefreshGraphics() {
  for (auto& graphic : GetComponentsInChildren<Graphic>(true)) graphic->SetAllDirty();
}

void TeamColouredIcon::SetIcon(const PaletteColorRef& colour, std::string_view key) {
  Color tint = colour.Color();
  // The alpha of the palette colour is replaced, so both graphics are opaque.
  tint.A = 1;
  FirstGraphic->SetColor(tint);
  SecondGraphic->SetColor(tint);
  Icon->SetKey(key);
}

void RandomQuarterTurn::Start() {
  GetTransform()->SetRotation(Quaternion::Euler(0, 0, 90 * static_cast<float>(Random::Range(0, 4))));
}

namespace {

/// Shows a countdown on the screen for entities that exist only for a limited time.
class HudElementSpawnSystem : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<HudElementComponent> Element;
  };
  struct DisplayNode : Node {
    Has<HudElementSpawner> Places;
  };
  struct CountdownNode : Node {
    Has<ElementCountdownBar> Bar;
    Has<ElementDurationComponent> Duration;
    Has<ElementStartComponent> Start;
  };
  struct IconNode : Node {
    Has<TeamColouredIcon> View;
    Has<ElementIconComponent> Icon;
  };
  struct ElementNode : SourceNode {
    Has<ElementCountdownBar> Bar;
  };

  HudElementSpawnSystem() {
    OnArrival<&HudElementSpawnSystem::SpawnFor>(*this);
    On<&HudElementSpawnSystem::StartCountdown>();
    On<&HudElementSpawnSystem::SetOwnIcon>();
    On<&HudElementSpawnSystem::TriggerShow>();
    On<&HudElementSpawnSystem::ReleaseEntity>();
  }

  void SpawnFor(EcsEvent&, SourceNode& source, All<DisplayNode> display) {
    if (auto* spawner = display->Places->Spawners.Find(source.Element->Kind)) {
      (*spawner)->AddToFirst(*source.Entity);
    } else {
      Logger->Warn(
          FormatText("The display has no place for elements of kind {0}", static_cast<int>(source.Element->Kind)));
    }
  }
  void StartCountdown(ComponentAddedEvent&, CountdownNode& source) {
    float passed = GameTime::Now() - source.Start->Start;
    // A duration of 5000 ms that started 2 seconds ago leaves 3 seconds. One that is already over
    // gives 0, not a negative time.
    float remaining = std::max(static_cast<float>(source.Duration->Duration) / 1000 - passed, 0.0f);
    source.Bar->StartCountdown(remaining, source.Start->Held != 0);
  }
  void SetOwnIcon(ComponentAddedEvent&, IconNode& source) { source.View->SetOwnIcon(source.Icon->Key); }
  void TriggerShow(ComponentAddedEvent&, ElementNode& source) {
    // DestroySelf needs this pointer to take the marker off the entity again.
    source.Bar->Entity = source.Entity->Share();
    source.Entity->AddComponentIfAbsent<HudElementMarker>();
    source.Bar->TriggerShow();
  }
  void ReleaseEntity(ComponentRemovedEvent&, SourceNode&, Self<ElementNode> element) { element->Bar->DestroySelf(); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudElementSpawnSystem);

}  // namespace game
