#pragma once

#include "battle/hud/battle_status.h"
#include "battle/hud/gauges/delta_gauge.h"
#include "framework/component.h"
#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The root of the battle display: health, the weapon's gauge and the status line.
class BattleHudPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view CameraName = "HudCamera";

  Ref<AnchorDeltaGauge> MainGauge;
  Ref<HudGauge> MainGaugeMirror;
  Ref<IconHudGauge> SegmentGauge;
  Ref<LinkedHudGauge> SegmentGaugeMirror;
  Ref<HudStatusLabel> StatusLabel;
  Ref<GameObject> StatusObject;  // appears a second after the status line
  Ref<GameObject> ExtraObject;   // comes and goes with the gauges
  FIELDS(Behaviour, MainGauge, MainGaugeMirror, SegmentGauge, SegmentGaugeMirror, StatusLabel, StatusObject,
         ExtraObject)
  bool Shown = false;
  std::map<int, std::string> Statuses;  // by priority; the highest one shows
  bool StatusActive = false;            // until then they are only kept

  void SetMainValue(float value);
  void SetMainMax(float value);
  float SegmentValue() const { return SegmentGauge->Value(); }
  void SetSegmentValue(float value);
  float SegmentMax() const { return SegmentGauge->Max(); }
  void SetSegmentMax(float value);
  void SetSegmentSize(float value);
  void SetGaugesActive(bool on);
  void SetSegmentGaugesActive(bool on);
  void StartSegment(float max);  // shown, empty, in steps of 1
  void SetMainIcon(std::int64_t number) { MainGauge->SetIcon(number); }
  void SetSegmentIcon(std::int64_t number) { SegmentGauge->SetIcon(number); }
  void ShowSegmentState(bool isReady);
  void PulseSegment(bool isReady);
  void StopSegmentBlink();

  void PlaceStatusUpper() { PlaceStatus(-12); }
  void PlaceStatusLower() { PlaceStatus(-51.5f); }
  void PostStatus(std::string_view text, int priority);
  bool ClearStatus(int priority) { return Statuses.erase(priority) > 0; }  // the next post shows what is left
  void ShowTopStatus();

  void Show();
  void Hide();
  void BeginStatus();  // when the panel has opened
  void ResetStatus();  // when it has closed
  void RevealStatusObject() { StatusObject->SetActive(true); }
  void HideGauges();
  void ShowGauges();
  void Update() override;  // Alt and Slash switch the display off and on

 private:
  void PlaceStatus(float height);
};

/// On what stands below the panel, and on its entity: leads to the panel.
struct HudParentLink : Behaviour, IComponent {
  Ref<EntityBehaviour> Root;
  FIELDS(Behaviour, Root)
};

// On the player's vehicle.

/// Numbers of the sprites that the gauges show.
struct VehicleIconsComponent : PlainComponent, SharedMarker {
  std::int64_t Weapon = 0, Vehicle = 0;
  FIELDS(PlainComponent, Weapon, Vehicle)
};
/// The player's vehicle has its display.
struct HudShownMarker : PlainComponent {};

}  // namespace game
