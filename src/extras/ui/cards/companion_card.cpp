/*
 * Gives an entity with a CompanionCard a second entity, in two steps. Adding the card schedules a
 * request with the entity's id; handling the request creates the companion, stores that id on it
 * and schedules a holder bound to it.
 */
#include "extras/ui/cards/companion_card.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {
namespace {

class CompanionEntitySystem : public EntityLookup {
 public:
  CompanionEntitySystem() {
    On<&CompanionEntitySystem::RequestCompanion>();
    On<&CompanionEntitySystem::CreateCompanion>();
  }

  void RequestCompanion(ComponentAddedEvent&, NodeWith<CompanionCard>& card) {
    CompanionEntityRequestEvent request(card.Entity->Id());
    EventDispatch::Schedule(request);
  }

  void CreateCompanion(CompanionEntityRequestEvent& request, Node&) {
    // A request with id 42 creates an entity named Companion42.
    IEntity& companion = CreateEntity(FormatText("Companion{0}", request.Id));
    companion.AddComponentOf<CompanionIdComponent>([&](auto& component) { component.Id = request.Id; });
    TypedEntityRefHolder holder(ClassOf<CompanionCard>(), 0);
    holder.Bind(companion.Share(), true);
    EventDispatch::Schedule(holder);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CompanionEntitySystem);

}  // namespace

}  // namespace game
