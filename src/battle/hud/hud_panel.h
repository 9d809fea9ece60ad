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
  Ref<GameObject> ExtraObject;   // shown and hidden together with the gauges
  FIELDS(Behaviour, MainGauge, MainGaugeMirror, SegmentGauge, SegmentGaugeMirror, StatusLabel, StatusObject,
         ExtraObject)
  bool Shown = false;
  std::map<int, std::string> Statuses;  // by priority; the text with the highest priority is visible
  bool StatusActive = false;            // while false, texts are stored but not shown

  void SetMainValue(float value);
  void SetMainMax(float value);
  float SegmentValue() const { return SegmentGauge->Value(); }
  void SetSegmentValue(float value);
  float SegmentMax() const { return SegmentGauge->Max(); }
  void SetSegmentMax(float value);
  void SetSegmentSize(float value);
  void SetGaugesActive(bool on);
  void SetSegmentGaugesActive(bool on);
  void StartSegment(float max);  // shows an empty gauge with segments of size 1
  void SetMainIcon(std::int64_t number) { MainGauge->SetIcon(number); }
  void SetSegmentIcon(std::int64_t number) { SegmentGauge->SetIcon(number); }
  void ShowSegmentState(bool isReady);
  void PulseSegment(bool isReady);
  void StopSegmentBlink();

  void PlaceStatusUpper() { PlaceStatus(-12); }
  void PlaceStatusLower() { PlaceStatus(-51.5f); }
  void PostStatus(std::string_view text, int priority);
  // The status line changes at the next `PostStatus`.
  bool ClearStatus(int priority) { return Statuses.erase(priority) > 0; }
  void ShowTopStatus();

  void Show();
  void Hide();
  void BeginStatus();  // called when the panel has faded in
  void ResetStatus();  // called when the panel has faded out
  void RevealStatusObject() { StatusObject->SetActive(true); }
  void HideGauges();
  void ShowGauges();
  void Update() override;  // Alt and Slash show and hide the display

 private:
  void PlaceStatus(float height);
};

/// On the objects below the panel and on their entities: a link to the panel.
struct HudParentLink : Behaviour, IComponent {
  Ref<EntityBehaviour> Root;
  FIELDS(Behaviour, Root)
};

/// On the player's vehicle: numbers of the sprites that the gauges show.
struct VehicleIconsComponent : PlainComponent, SharedMarker {
  std::int64_t Weapon = 0, Vehicle = 0;
  FIELDS(PlainComponent, Weapon, Vehicle)
};
/// On the player's vehicle, once the display shows its data.
struct HudShownMarker : PlainComponent {};

}  // namespace game
