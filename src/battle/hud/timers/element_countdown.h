#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/lists/entity_view_spawner.h"
#include "ui/looks/color_palette.h"

namespace game {

/// A bar that shows the remaining time of an entity.
class ElementCountdownBar : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view SecondsFormat = "{0:0}", HeldText = "||";

  Ref<Graphic> Bar;
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Bar, Text)
  bool Running = false;

  void StartCountdown(float seconds, bool isHeld);
  void UpdateText() { Text->SetContent(FormatText(SecondsFormat, total - elapsed)); }
  void ShowHeldText() { Text->SetContent(HeldText); }
  void TriggerShow();
  void Hide() { GetGameObject()->SetActive(false); }
  void DestroySelf();  // also removes the HudElementMarker from the entity
  void RefreshGraphics();
  void Update() override;
  void OnDestroy() override { Entity = nullptr; }

  std::shared_ptr<IEntity> Entity;  // the entity whose time the bar shows

 private:
  static void SetVerticalFill(const Ref<Graphic>& graphic, float share);
  float total = 0, elapsed = 0, last = -1;  // seconds
};

/// An icon in the colour of the player's own side or of the other side.
class TeamColouredIcon : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Graphic> FirstGraphic, SecondGraphic;
  PaletteColorRef OwnColour, OtherColour;
  FIELDS(Behaviour, Icon, FirstGraphic, SecondGraphic, OwnColour, OtherColour)

  void SetIcon(const PaletteColorRef& colour, std::string_view key);
  void SetOwnIcon(std::string_view key) { SetIcon(OwnColour, key); }
  void SetOtherIcon(std::string_view key) { SetIcon(OtherColour, key); }
};

class RandomQuarterTurn : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

// On entities with an element on the battle display.

struct ElementDurationComponent : PlainComponent, SharedMarker {
  int Duration = 0;  // ms
  FIELDS(PlainComponent, Duration)
};
struct ElementStartComponent : PlainComponent, SharedMarker {
  GameTime Start;
  std::uint8_t Held = 0;  // 1 if the countdown is paused
  FIELDS(PlainComponent, Start, Held)
};
struct ElementIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct HudElementMarker : PlainComponent {};  // the display has an element for the entity

/// The place of an entity's element on the display, by the kind of the entity.
enum class HudElementKind : std::uint8_t {
  Effect,
  Boost,
  Repair,
  Shield,
  Mine,
  Beacon,
  Companion,
  Box,
  Objective,
  Zone,
  Strike
};
NAMES(HudElementKind, Effect, Boost, Repair, Shield, Mine, Beacon, Companion, Box, Objective, Zone, Strike)

struct HudElementComponent : PlainComponent, SharedMarker {
  HudElementKind Kind = HudElementKind::Effect;
  FIELDS(PlainComponent, Kind)
};
struct HudElementSpawner : Behaviour, IComponent {
  OrderedMap<HudElementKind, Ref<EntityViewSpawner>> Spawners;
  FIELDS(Behaviour, Spawners)
};

}  // namespace game
