/*
 * Turns a method of a system into a handler, or returns null so that the next factory can be
 * asked. TryCreate works on a copy of the method, builds the signature from it, validates both and
 * passes them to the maker of the kind. For component events the signature also demands the groups
 * of joined parameters, and MarkerHandlerFactory insists on exactly one parameter from the
 * targets.
 */
#include "framework/handlers/handler_factory.h"

#include "framework/engine/thread_settings.h"
#include "framework/exceptions.h"

namespace game {
namespace {

void AddOnce(std::vector<const ClassInfo*>& types, const NodeDescription::Types& more) {
  for (const ClassInfo* type : more) {
    if (std::find(types.begin(), types.end(), type) == types.end()) types.push_back(type);
  }
}

bool IsComponentEvent(const ClassInfo& type) {
  return &type == &ClassOf<ComponentAddedEvent>() || &type == &ClassOf<ComponentRemovedEvent>();
}

/// Adds the groups of the first node and of the next parameter to the required components. A component event is only
/// handled when they exist.
const NodeDescription& WithGroups(const HandlerArgument& argument, const HandlerArgument* next) {
  // Extends a copy, because the description of the node itself has to stay as it is. For a node
  // that requires C, followed by a parameter joined by G, the result requires C and G.
  NodeDescription::Types required = argument.NodeInfo->Description->RequiredTypes;
  if (argument.GroupType) AddOnce(required, {argument.GroupType});
  if (next && next->GroupType) AddOnce(required, {next->GroupType});
  return NodeDescription::Of(required, argument.NodeInfo->Description->ExcludedTypes);
}

HandlerSignature BuildSignature(const HandlerMethod& method) {
  HandlerSignature signature{method.Arguments, {method.EventType}, {}};
  auto& arguments = signature.Arguments;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    HandlerArgument& argument = arguments[i];
    bool waits = IsComponentEvent(*method.EventType) && argument.FromTargets();
    argument.Description = waits ? &WithGroups(argument, i + 1 < arguments.size() ? &arguments[i + 1] : nullptr)
                                 : argument.NodeInfo->Description;
    // Reads the description chosen above, so that added groups are among the component types as
    // well.
    AddOnce(signature.ComponentTypes, argument.Description->RequiredTypes);
    AddOnce(signature.ComponentTypes, argument.Description->ExcludedTypes);
  }
  // Both sources start from the parameter before them, which the first one does not have.
  if (!arguments.empty() && (arguments[0].Source == NodeSource::Group || arguments[0].Source == NodeSource::Self)) {
    throw JoinedFirstArgumentException(method.Text(), arguments[0]);
  }
  return signature;
}

}  // namespace

std::unique_ptr<Handler> HandlerFactory::TryCreate(const HandlerMethod& method, EcsSystem& system) {
  if (!IsMatch(method)) return nullptr;
  HandlerMethod published = method;
  // With this key on the current thread, a missing node no longer throws. Both the method and its
  // parameters can be pinned, so both are cleared, and before BuildSignature copies the
  // parameters. The system's own method keeps its options.
  if (ThreadSettings::HasCurrent() && ThreadSettings::Contains(ClassOf<ThreadSettings::PinOverrideKey>())) {
    published.Options.Pinned = false;
    for (HandlerArgument& argument : published.Arguments) argument.Pinned = false;
  }
  HandlerSignature signature = BuildSignature(published);
  Validate(published, signature);
  return make(late, std::move(published), system, std::move(signature));
}

// Compares the exact event class, so a class derived from it is left to other factories.
bool MarkerHandlerFactory::IsMatch(const HandlerMethod& method) const {
  return HandlerFactory::IsMatch(method) && method.EventType == &eventType;
}

void MarkerHandlerFactory::Validate(const HandlerMethod& method, const HandlerSignature& signature) const {
  const HandlerArgument* target = nullptr;
  for (const HandlerArgument& argument : signature.Arguments) {
    // Parameters from other sources are allowed in any number, but do not count as the target.
    if (!argument.FromTargets()) continue;
    if (target) throw MultipleTargetArgumentsException(method.Text());
    target = &argument;
  }
  if (!target || target->Description->IsEmpty) {
    throw HandlerSignatureException(method.Text(),
                                    "would never be called: it takes no node with components from the targets");
  }
}

}  // namespace game
