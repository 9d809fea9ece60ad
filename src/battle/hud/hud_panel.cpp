#include "battle/hud/hud_panel.h"

#include "battle/hud/layout_switch.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "ui/animation/clips.h"

namespace game {

void BattleHudPanel::SetMainValue(float value) {
  MainGauge->SetValue(value);
  MainGaugeMirror->SetValue(value);
}
void BattleHudPanel::SetMainMax(float value) {
  MainGauge->SetMax(value);
  MainGaugeMirror->SetMax(value);
}
void BattleHudPanel::SetSegmentValue(float value) {
  SegmentGauge->SetValue(value);
  SegmentGaugeMirror->SetValue(value);
}
void BattleHudPanel::SetSegmentMax(float value) {
  SegmentGauge->SetMax(value);
  SegmentGaugeMirror->SetMax(value);
}
void BattleHudPanel::SetSegmentSize(float value) {
  SegmentGauge->SetSegmentSize(value);
  SegmentGaugeMirror->SetSegmentSize(value);
}
void BattleHudPanel::SetSegmentGaugesActive(bool on) {
  SegmentGauge->GetGameObject()->SetActive(on);
  SegmentGaugeMirror->GetGameObject()->SetActive(on);
}
void BattleHudPanel::StartSegment(float max) {
  SetSegmentGaugesActive(true);
  SetSegmentMax(max);
  SetSegmentSize(1);
  SetSegmentValue(0);
}
void BattleHudPanel::ShowSegmentState(bool isReady) {
  HudGauge::ShowState(*SegmentGauge, isReady);
  HudGauge::ShowState(*SegmentGaugeMirror, isReady);
}
void BattleHudPanel::PulseSegment(bool isReady) {
  HudGauge::Pulse(*SegmentGauge, isReady);
  HudGauge::Pulse(*SegmentGaugeMirror, isReady);
}
void BattleHudPanel::StopSegmentBlink() {
  SegmentGauge->StopBlink();
  SegmentGaugeMirror->StopBlink();
}

void BattleHudPanel::SetGaugesActive(bool on) {
  MainGauge->GetGameObject()->SetActive(on);
  MainGaugeMirror->GetGameObject()->SetActive(on);
  SetSegmentGaugesActive(on);
  ExtraObject->SetActive(on);
}
void BattleHudPanel::HideGauges() {
  SetGaugesActive(false);
  GetComponent<HudLayoutSwitch>()->Lock();
}
void BattleHudPanel::ShowGauges() {
  SetGaugesActive(true);
  GetComponent<HudLayoutSwitch>()->Unlock();
}

void BattleHudPanel::PlaceStatus(float height) {
  StatusLabel->GetComponent<RectTransform>()->SetAnchoredPosition({0, height});
}

void BattleHudPanel::PostStatus(std::string_view text, int priority) {
  Statuses[priority] = text;
  if (StatusActive) ShowTopStatus();
}

void BattleHudPanel::ShowTopStatus() {
  if (!Statuses.empty()) StatusLabel->SetText(Statuses.rbegin()->second);
}

void BattleHudPanel::BeginStatus() {
  Shown = true;
  StatusActive = true;
  ShowTopStatus();
  InvokeAfter(1, &BattleHudPanel::RevealStatusObject);
}

void BattleHudPanel::ResetStatus() {
  CancelInvoke();
  Statuses.clear();
  StatusActive = false;
  StatusObject->SetActive(false);
}

void BattleHudPanel::Show() {
  auto camera = GameObject::Find(CameraName)->GetComponent<Camera>();
  auto canvas = GetComponent<Canvas>();
  canvas->WorldCamera = camera;
  canvas->PlaneDistance = 10;
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

void BattleHudPanel::Hide() {
  GetComponent<Animator>()->SetTrigger(HideTrigger);
  Shown = false;
}

void BattleHudPanel::Update() {
  bool isAltHeld = Input::GetKey(KeyCode::RightAlt) || Input::GetKey(KeyCode::LeftAlt);
  if (!isAltHeld || !Input::GetKeyDown(KeyCode::Slash)) return;
  if (Shown)
    Hide();
  else
    Show();
}

}  // namespace game
