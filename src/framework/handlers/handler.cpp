/*
 * Prepares what the engine needs to know about a handler before calls, and produces the texts by
 * which handlers are sorted, logged and named in errors. The constructor derives the target nodes
 * and flags from the signature once. Invoke comes here only for measured calls and for errors that
 * pass through it.
 */
#include "framework/handlers/handler.h"

#include "framework/system.h"

namespace game {

Handler::Handler(bool late, const ClassInfo& eventType, HandlerMethod method, EcsSystem& system,
                 HandlerSignature signature)
    : Late(late),
      Method(std::move(method)),
      System(system),
      EventType(eventType),
      Signature(std::move(signature)),
      Name(std::string(Method.DeclaringClass->Name) + "." + std::string(Method.Name)),
      text(Method.Text()) {
  ReportsMissing = Method.Options.Pinned || Method.Options.LogMismatches;
  for (const HandlerArgument& argument : Signature.Arguments) {
    ReportsMissing |= argument.Pinned;
    if (!argument.FromTargets()) continue;
    // An optional parameter or a list can set TargetNode but not RequiredTarget. With Optional<A>
    // and then B, both from the targets, TargetNode is A and RequiredTarget is B.
    if (!TargetNode) TargetNode = argument.Description;
    bool isRequired = argument.Source == NodeSource::Targets && !argument.IsOptional && !argument.IsCollection;
    if (isRequired && !RequiredTarget) RequiredTarget = argument.Description;
  }
  TakesOneTarget = RequiredTarget && Signature.Arguments.size() == 1;
}

void Handler::InvokeMeasured(EcsEvent& event, void* const* values) const {
  Profiler::Sample sample(Name);
  Method.Call(System, event, values);
}

void Handler::NamePlace(Error& error, void* const* values) const {
  static std::string last;  // a handler that sent the event of the failed handler gets the same error again
  // The error thrown on by an inner handler still carries the text stored last, so the outer
  // handler adds no second place.
  if (error.Message() == last) return;
  last = error.Message() + ", in " + Name;
  const auto& arguments = Signature.Arguments;
  // Only a single, mandatory first parameter is sure to have a Node in values[0].
  const bool hasNode = !arguments.empty() && !arguments[0].IsCollection && !arguments[0].IsOptional;
  if (hasNode) last += " for " + static_cast<Node*>(values[0])->ToText();
  error = Error(last, error.Inner());  // the error keeps its class
}

int Handler::CompareTo(const Handler& other) const { return text.compare(other.text); }

std::string Handler::ToText() const {
  return std::string(ClassOf(*this).Name) + " " + std::string(Method.DeclaringClass->Name) + "." + text;
}

// Leaves out wrappers such as Optional or All. Handlers are sorted by this text, so changing its
// format changes the order in which they run.
std::string HandlerMethod::Text() const {
  std::string text = std::string(Name) + "(" + std::string(EventType->Name);
  for (const HandlerArgument& argument : Arguments) text += ", " + std::string(argument.NodeInfo->NodeType->Name);
  return text + ")";
}

std::string HandlerArgument::ToText() const {
  std::string text(NodeInfo->NodeType->Name);
  // Wraps from the inside out: a list of N joined by G becomes "Joined<G, NodeList<N>>".
  if (IsCollection) text = "NodeList<" + text + ">";
  if (IsOptional) text = "Optional<" + text + ">";
  switch (Source) {
    case NodeSource::Targets:
      return text;
    case NodeSource::All:
      return "All<" + text + ">";
    case NodeSource::Self:
      return "Self<" + text + ">";
    case NodeSource::Group:
      return "Joined<" + std::string(GroupType->Name) + ", " + text + ">";
  }
  return text;
}

HandlerMethod& AddMethod(EcsSystem& system, HandlerMethod&& method, std::initializer_list<HandlerArgument> arguments) {
  method.Arguments = arguments;
  // The reference lasts until the next method is added, which may move the vector. PublishHandler
  // counts back from the last one, so the methods of one AnyOf have to be appended in a row.
  return system.methods.emplace_back(std::move(method));
}

}  // namespace game
