/*
 * Opens web addresses on two paths: LinkOpener handles clicks on entities with a LinkComponent,
 * LinkButton those on its own Button.
 */
#include "ui/buttons/link_opener.h"

#include "framework/system.h"
#include "platform/machine/application.h"
#include "platform/ui/button.h"
#include "ui/input/pointer_events.h"

namespace game {
namespace {

class LinkOpener : public EntityLookup {
 public:
  LinkOpener() { On<&LinkOpener::Open>(); }

  void Open(PointerClickEvent&, NodeWith<LinkComponent>& link) { Application::OpenURL(link.Its->Url); }
};
INSTALL("MenuScreensInstaller.Install", 500, LinkOpener);

}  // namespace

REGISTER(LinkComponent);

void LinkButton::Awake() {
  // Overwrites an earlier Url; a value set after Awake is used from the next click on.
  Url = DefaultUrl;
  GetComponent<Button>()->OnClick.AddListener(this, &LinkButton::Open);
}

void LinkButton::Open() { Application::OpenURL(Url); }

}  // namespace game
