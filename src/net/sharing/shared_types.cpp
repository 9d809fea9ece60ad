/*
 * Selects the classes that the protocol must know, either from the whole class list or from the
 * signature of one handler.
 */
#include "net/sharing/shared_types.h"

#include "framework/group.h"
#include "net/protocol/protocol.h"
#include "net/protocol/shared_marker.h"

namespace game {

bool SharedTypeRegistrar::IsShareable(const ClassInfo& type) { return type.Is(ClassOf<SharedMarker>()); }

void SharedTypeRegistrar::RegisterIfShareable(const ClassInfo& type) {
  if (IsShareable(type) && type.Make) protocol.Register(type);
}

void SharedTypeRegistrar::RegisterAll() {
  for (unsigned i = 0; i < ClassCount(); ++i) {
    const ClassInfo& type = ClassAt(i);
    RegisterIfShareable(type);
    // Groups are made from a key, so they are recognised by MakeKeyed and need neither Make nor
    // the marker.
    if (type.MakeKeyed && type.Is(ClassOf<GroupComponent>())) protocol.Register(type);
  }
}

void SharedTypeRegistrar::Process(Handler& handler) {
  for (const ClassInfo* type : handler.Signature.EventTypes) RegisterIfShareable(*type);
  for (const ClassInfo* type : handler.Signature.ComponentTypes) RegisterIfShareable(*type);
}

}  // namespace game
