#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/slider.h"

namespace game {

// On the player's weapon: data for its gauge. A weapon has the settings of only one of the following kinds.

// Weapons with a magazine.

struct MagazineSettings : PlainComponent, SharedMarker {
  float ReloadTime = 0;       // seconds for all shells
  std::int32_t Capacity = 0;  // shells
  FIELDS(PlainComponent, ReloadTime, Capacity)
};
struct ShellCount : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct ReloadElapsed : PlainComponent {
  float Seconds = 0;  // since the reload began
  FIELDS(PlainComponent, Seconds)
};
struct ReloadCounter : PlainComponent {
  std::int32_t Count = 0;  // shells loaded since the reload began
  FIELDS(PlainComponent, Count)
};
struct ReloadMarker : PlainComponent {};
struct ShotBlockedMarker : PlainComponent, SharedMarker {};
struct ReloadStartedEvent : EcsEvent, SharedMarker {};
struct MagazineFullEvent : EcsEvent, SharedMarker {};

// Weapons whose gauge drains over time.

struct DrainDuration : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
struct DrainElapsed : PlainComponent {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
struct DrainActiveMarker : PlainComponent {};
struct DrainStartedEvent : EcsEvent, SharedMarker {};
struct DrainEndedEvent : EcsEvent, SharedMarker {};
struct DrainValueEvent : EcsEvent, SharedMarker {
  float Value = 0;  // value of the gauge, 0 to 1
  FIELDS(EcsEvent, Value)
};

// Weapons that need a minimum charge to fire.

struct WeaponReadyMarker : PlainComponent {};

// Amounts that a weapon accumulates.

struct AccumulatedAmount : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct AmountIncrementEvent : EcsEvent, SharedMarker {
  float Value = 0;
  FIELDS(EcsEvent, Value)
};

// A ratio, shown as a bar.

struct RatioSliderView : Behaviour, IComponent {
  Ref<Slider> Bar;
  FIELDS(Behaviour, Bar)
};
struct RatioComponent : PlainComponent, SharedMarker {
  float Value = 0, Full = 1;
  FIELDS(PlainComponent, Value, Full)
};
struct RatioChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
