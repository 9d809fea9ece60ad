/*
 * Keeps a ready list of invocations for each registered kind of frame event. Start links the
 * handlers to their lists and adds the entities that already match; after that, node changes add
 * and remove single invocations. Each invocation stores its place in the list, so removal needs no
 * search.
 */
#include "framework/engine/kind_invocation_lists.h"

#include "framework/engine/framework_factory.h"

namespace game {

void KindInvocationList::Add(Invocation& invocation) {
  invocation.Place = static_cast<unsigned>(places.size());
  places.push_back(&invocation);
}

// Leaves a null so that the other places stay valid, and drops nulls at the end. From a, b, c,
// removing b gives a, null, c; removing c then leaves only a.
void KindInvocationList::Remove(Invocation& invocation) {
  places[invocation.Place] = nullptr;
  ++holes;
  while (!places.empty() && !places.back()) {
    places.pop_back();
    --holes;
  }
  // With 250 places, 124 holes are kept, but 125 trigger the compaction, after which all places
  // are renumbered.
  if (holes < 100 || holes * 2 < places.size()) return;
  std::erase(places, nullptr);
  holes = 0;
  for (std::size_t i = 0; i < places.size(); ++i) places[i]->Place = static_cast<unsigned>(i);
}

KindInvocationLists::~KindInvocationLists() {
  for (auto& [kind, list] : lists) {
    for (Invocation* invocation : list->Invocations()) delete invocation;
  }
}

void KindInvocationLists::RegisterKind(const ClassInfo& kind) { lists[&kind] = std::make_unique<KindInvocationList>(); }

KindInvocationList& KindInvocationLists::GetList(const ClassInfo& kind) { return *lists.At(&kind); }

void KindInvocationLists::Start(std::span<IEntityInternal* const> entities) {
  // Must come before the entities, because OnNodeAdded skips handlers without a FrameList.
  for (auto& handler : registry.AllHandlers()) {
    if (auto* list = lists.Find(&ClassOf(*handler))) handler->FrameList = list->get();
  }
  for (IEntityInternal* entity : entities) {
    for (const NodeDescription* description : entity->NodeSet().Matched()) OnNodeAdded(*entity, *description);
  }
}

void KindInvocationLists::OnNodeAdded(IEntityInternal& entity, const NodeDescription& description) {
  for (Handler* handler : registry.HandlersForNode(description)) {
    // Only the handler's target node creates a call; its other nodes do not.
    if (!handler->FrameList || handler->TargetNode != &description) continue;
    Invocation& invocation = factory.TakeInvocation(*handler);
    invocation.First = &entity;
    invocation.IsKept = true;
    handler->FrameList->Add(invocation);
    entity.FrameInvocations.push_back(&invocation);
  }
}

void KindInvocationLists::OnNodeRemoved(IEntityInternal& entity, const NodeDescription& description) {
  std::erase_if(entity.FrameInvocations, [&](Invocation* invocation) {
    if (invocation->Handler().TargetNode != &description) return false;
    invocation->Handler().FrameList->Remove(*invocation);
    factory.ReleaseInvocation(*invocation);
    return true;
  });
}

}  // namespace game
