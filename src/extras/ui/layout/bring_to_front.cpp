/*
 * Answers `BringToFrontEvent` by making the view's parent the last sibling, since later siblings
 * on a canvas are drawn over earlier ones.
 */
#include "extras/ui/layout/bring_to_front.h"

#include "framework/system.h"
#include "ui/entities/popup_builder.h"

namespace game {
namespace {

class FrontViewSystem : public EntityLookup {
 public:
  struct ViewNode : Node {
    Has<FrontView> View;
  };
  FrontViewSystem() { On<&FrontViewSystem::BringParentToFront>(); }
  void BringParentToFront(BringToFrontEvent&, ViewNode& view) {
    // Other children of the same parent come to the front together with the view.
    view.View->GetTransform()->Parent()->SetAsLastSibling();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, FrontViewSystem);

}  // namespace

}  // namespace game
