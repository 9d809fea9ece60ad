/*
 * Holds small behaviours that adjust a camera, a light or an animator once at start, and two
 * systems for dialogs and panels. A query travels by reference: the handler adds the number of
 * open dialogs to its counter, and the sender reads the counter after the send. The focus system
 * remembers the id of the panel focused last and compares later events with it.
 */
#include "menus/navigation/scene_behaviours.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/light.h"
#include "platform/machine/quality.h"
#include "platform/ui/canvas_group.h"
#include "services/boot/engine_access.h"
#include "ui/animation/animator_switches.h"
#include "ui/animation/random_animator_float.h"
#include "ui/popups/popup_events.h"

namespace game {

void CameraDepthTexture::Start() {
  const Ref<Camera> camera = GetComponent<Camera>();
  if (camera->DepthTextures() == 0) camera->DepthTextureMode = 1;
}

void QualityLight::Start() {
  const int level = QualitySettings::GetQualityLevel();
  // Both limits are inclusive. With the default of -1, no level from 0 upwards switches the light
  // off.
  if (level <= DisableUpToLevel) GetGameObject()->SetActive(false);
  // With the default limit of 1, levels 0 and 1 take the values below, while level 2 keeps what
  // the light was built with.
  if (level > OverrideUpToLevel) return;
  const Ref<Light> light = GetComponent<Light>();
  light->Intensity = Intensity;
  light->Color = Colour;
}

void RandomAnimatorFloat::Start() { GetComponent<Animator>()->SetFloat(Parameter, Random::Range(Minimum, Maximum)); }

bool EngineQuery::Ask() {
  QueryEvent query;
  EngineAccess::SendEvent(query, Engine->SharedTarget());
  return query.Counter <= 0;
}

namespace {

class OpenDialogQuerySystem : public EntityLookup {
 public:
  OpenDialogQuerySystem() { On<&OpenDialogQuerySystem::Claim>(); }

  void Claim(QueryEvent& event, Node&, All<NodeList<NodeWith<PopupOpenMarker>>> dialogs) {
    event.Counter += std::ssize(dialogs);
  }
};
INSTALL("MenuFolderInstaller.Install", 8, OpenDialogQuerySystem);

/// Lets one panel at a time hold the focus.
class PanelFocusSystem : public EntityLookup {
 public:
  PanelFocusSystem() {
    On<&PanelFocusSystem::Focus>();
    On<&PanelFocusSystem::Release>();
    On<&PanelFocusSystem::ReleaseOther>();
  }

  void Focus(ComponentAddedEvent&, NodeWith<FocusPanel>& panel) {
    FocusedEntityId = panel.Entity->Id();
    panel.Its->Group->BlocksRaycasts = false;
    panel.Its->View->Replay();
  }
  // If another panel has taken the focus since, the ids differ and the removal changes nothing.
  void Release(ComponentRemovedEvent&, NodeWith<FocusPanel>& panel) {
    if (panel.Entity->Id() == FocusedEntityId) GiveBack(*panel.Its);
  }
  // Works on the targets of the panel that was just added, not on those of the focused one.
  void ReleaseOther(ComponentAddedEvent&, NodeWith<ReleasingPanel>& panel) {
    if (panel.Entity->Id() != FocusedEntityId) GiveBack(*panel.Its);
  }

 private:
  static void GiveBack(const PanelFocusTargets& targets) {
    if (!targets.Group) return;  // it has gone with its scene
    targets.Group->BlocksRaycasts = true;
    targets.View->FireTrigger();
  }

  EntityId FocusedEntityId = 0;
};
INSTALL("MenuFolderInstaller.Install", 4, PanelFocusSystem);

}  // namespace

}  // namespace game
