/*
 * Puts a view's questions to the shared target as event objects and reads the answers from the
 * same objects after the send. A handler must therefore fill in its answer before SendEvent
 * returns.
 */
#include "ui/menu/view_queries.h"

#include "services/boot/engine_access.h"

namespace game {

static void Ask(EcsEvent& query) { EngineAccess::SendEvent(query, Injected<IEngineInternal>()->SharedTarget()); }

// Query needs the fields Id, Context and Count, so one body serves both count queries.
template <class Query>
static int AskForCount(EntityId id, const std::shared_ptr<IEntity>& context) {
  Query query;
  query.Id = id;
  query.Context = context;
  Ask(query);
  return query.Count;
}

bool BusQueries::HasSeveral(const std::shared_ptr<IEntity>& object) const {
  MenuPairMessage query(object, nullptr);
  Ask(query);
  return query.Count > 1;
}
bool BusQueries::IsCurrent(const std::shared_ptr<IEntity>& object) const {
  MenuPairMessage query(object, nullptr);
  Ask(query);
  // Count starts at 0, so without an answer this is true exactly when Value is 0.
  return query.Count == Value;
}
bool BusQueries::IsAvailable(const std::shared_ptr<IEntity>& object) const {
  MenuPairMessage query(object, Context);
  Ask(query);
  // Both conditions must hold: a Count of 3 with IsTaken set gives false.
  return query.Count > 0 && !query.IsTaken;
}
int BusQueries::CountFor(EntityId id) const { return AskForCount<CountQuery>(id, Context); }
int BusQueries::CountForAlt(EntityId id) const { return AskForCount<AlternateCountQuery>(id, Context); }

bool BusQueries::Allows(EntityId id) const {
  AllowQuery query;
  query.Id = id;
  query.First = Value;
  query.Second = SecondValue;
  Ask(query);
  // Without an answer this stays false, so the default is to refuse.
  return query.IsAllowed;
}

}  // namespace game
