#include "extras/menus/play/badge_texts.h"

#include "framework/system.h"

namespace game {

REGISTER(TextPairChangedEvent);
REGISTER(BadgeTextsComponent);

namespace {

/// Keeps the texts of a badge equal to the latest ones from the server.
class BadgeTextSystem : public EntityLookup {
 public:
  BadgeTextSystem() { On<&BadgeTextSystem::OnCopyPair>(); }

  void OnCopyPair(TextPairChangedEvent& event, NodeWith<BadgeTextsComponent>& badge) {
    badge.Its->First = event.First;
    badge.Its->Second = event.Second;
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, BadgeTextSystem);

}  // namespace

}  // namespace game
